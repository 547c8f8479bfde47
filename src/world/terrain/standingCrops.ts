import type { Crop } from "../records";

export interface StandingCrop {
  /** Layer in the texture of stalks. */
  picture: number;
  /** Colour of its stalks. */
  stalks: number;
  tallM: number;
  /**
   * Share of its colour that sun and dust have taken, 0 to 1. Without it, ripe grain would look like mustard in bloom.
   */
  faded?: number;
}

/** Crops that stand high. Whoever rides looks over all of them. */
export const standingCrops: Partial<Record<Crop["kind"], StandingCrop>> = {
  wheat: { picture: 0, stalks: 0xb8a274, tallM: 0.8, faded: 0.4 },
  corn: { picture: 1, stalks: 0x7c9a42, tallM: 0.95 },
  rapeseed: { picture: 2, stalks: 0x8c9a48, tallM: 0.85 },
  green: { picture: 3, stalks: 0x86a650, tallM: 0.4 },
};

/** Distance from the road's middle at which fields begin, behind the walls and fences along it. */
export const fieldsFromM = 10.15;

/** Share of a field's margin that is covered with grass. */
export const grassyMargin = 0.775;

/** Factors on a crop's colour, for its ripest and its greenest plot. */
export const plotTint = [
  [1.1, 1.02, 0.88],
  [0.95, 0.98, 1.1],
] as const;

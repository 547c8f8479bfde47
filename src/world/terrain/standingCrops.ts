import type { Crop } from "../records";

export interface StandingCrop {
  /** Its place among all pictures of stalks. */
  picture: number;
  /** Colour of its stalks. */
  stalks: number;
  tallM: number;
  /** How much sun and dust have taken of its colour, 0 to 1. Ripe grain would look like mustard in bloom. */
  faded?: number;
}

/** Crops that stand high. Whoever rides looks over all of them. */
export const standingCrops: Partial<Record<Crop["kind"], StandingCrop>> = {
  wheat: { picture: 0, stalks: 0xb8a274, tallM: 0.8, faded: 0.4 },
  corn: { picture: 1, stalks: 0x7c9a42, tallM: 0.95 },
  rapeseed: { picture: 2, stalks: 0x8c9a48, tallM: 0.85 },
  green: { picture: 3, stalks: 0x86a650, tallM: 0.4 },
};

/** From the middle of the road: fields end at the walls and fences along it. */
export const fieldsFromM = 10.15;

/** Of a field's margin, so much is grass. */
export const grassyMargin = 0.775;

/** Of two fields with the same crop, the ripest one and the greenest one: what their colour is multiplied with. */
export const plotTint = [
  [1.1, 1.02, 0.88],
  [0.95, 0.98, 1.1],
] as const;

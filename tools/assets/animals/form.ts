import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

/** Height above the ground, and how far in front of the body's middle. */
export type Place = readonly [y: number, z: number];

/** A leg of the left side. Hooves stand below the lowest joint. */
export interface LegForm {
  /** Distance from the middle. */
  x: number;
  /** Where it leaves the body, its bent joint, and the joint above the hoof. */
  top: Place;
  knee: Place;
  ankle: Place;
  /** Half its thickness at these three. */
  radii: readonly [top: number, knee: number, ankle: number];
}

/** Measures of an animal on four legs, in metres, as it stands with its head up. Take them from a photo of its side. */
export interface QuadrupedForm {
  /** Lines of back and belly, from the tail forwards. */
  trunk: readonly (readonly [z: number, back: number, belly: number, halfWidth: number])[];
  neck: { from: Place; to: Place; radii: readonly [number, number]; /** How much deeper than wide. */ deep: number };
  /** `pitch` in radians below level. */
  head: { length: number; pitch: number; radii: readonly [forehead: number, muzzle: number]; deep: number };
  /** Its length, how far it stands up, and its width. */
  ears: { length: number; up: number; width: number };
  /** Points of the left one, counted from the poll, and its thickness. */
  horns?: { points: readonly Point[]; radius: number };
  tail: { from: Place; length: number; radius: number; tuft: number };
  fore: LegForm;
  hind: LegForm;
  hoof: number;
  udder?: boolean;
  /** How far hip bones stand out. */
  hipsM?: number;
  /** Hair along the crest of the neck. */
  mane?: { from: Place; to: Place; radius: number };
  /** How far a beard hangs from the chin. */
  beardM?: number;
  /** Thickness of a fleece on trunk, neck and thighs. */
  woolM?: number;
  coat: Coat;
}

export interface Coat {
  main: Ramp;
  /** Patches of another colour, and where they lie: above 0. Their border is smooth where the numbers change smoothly. */
  patches?: { ramp: Ramp; at: (place: Point) => number };
  muzzle: Ramp;
  horn: Ramp;
}

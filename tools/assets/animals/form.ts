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
  neck: {
    from: Place;
    to: Place;
    radii: readonly [number, number];
    /** How much deeper than wide. */
    deep: number;
    /** Share of its bend at the shoulder while it grazes: a long one bends there most. */
    bends?: number;
  };
  /** `pitch` in radians below level. */
  head: { length: number; pitch: number; radii: readonly [forehead: number, muzzle: number]; deep: number };
  /** Its length, the radians by which it stands up, its width, and how far it points backwards. */
  ears: { length: number; up: number; width: number; back?: number };
  /** Points of the left horn, measured from the poll, and its radius at the root. */
  horns?: {
    points: readonly Point[];
    radius: number;
    /** Tines of antlers. Each leaves one of the horn's points, given by its number, and ends at a place of its own. */
    tines?: readonly (readonly [from: number, to: Point])[];
  };
  tail: {
    from: Place;
    length: number;
    radius: number;
    tuft: number;
    /** Radians by which the tail is carried backwards; without them, it hangs. */
    lift?: number;
    /** Half the thickness of a bushy tail. */
    brush?: number;
  };
  fore: LegForm;
  hind: LegForm;
  hoof: number;
  udder?: boolean;
  /** How far hip bones stand out. */
  hipsM?: number;
  /** Hair along the crest of the neck. */
  mane?: {
    from: Place;
    to: Place;
    radius: number;
    /** How far strands of it hang down on both sides; a short one stands up. */
    fallM?: number;
  };
  /** A muzzle that ends in a flat disc with two nostrils; pigs in a sty have a curled tail, too. */
  snout?: "curled tail" | "straight tail";
  /** How far loose skin hangs below the throat. */
  dewlapM?: number;
  /** How far a beard hangs from the chin. */
  beardM?: number;
  /** Thickness of a fleece on trunk, neck and thighs. */
  woolM?: number;
  coat: Coat;
  /**
   * How many times too large the measures of a small animal are given. At its true size, its shapes would flow into
   * each other.
   */
  enlarged?: number;
}

interface Patch {
  ramp: Ramp;
  at: (place: Point) => number;
  /** Whether the patch is too small for the simple form. */
  isFine?: boolean;
}

export interface Coat {
  main: Ramp;
  /** How much spine, belly, legs and face differ; 1 without. */
  contrast?: number;
  /** Patches of another colour, where `at` is above 0. Their border is smooth where its numbers change smoothly. */
  patches?: Patch;
  /** Further patches. Each only covers what those before it left. */
  more?: readonly Patch[];
  muzzle: Ramp;
  horn: Ramp;
  /** Colours of ears that differ from what is around them. */
  ears?: Ramp;
  /** Colours of a mane that hangs. */
  mane?: Ramp;
}

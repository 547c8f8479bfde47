import type { RideTarget } from "../../core/records";
import type { TextKey } from "../../i18n/translate";

/** What the rider has set on the test card, one value for each mode. */
export interface TestValues {
  watts: number;
  pct: number;
  level: number;
  /** Grade of the road in the mode with gears. */
  gradePct: number;
}

export const firstTestValues: Readonly<TestValues> = { watts: 150, pct: 2, level: 20, gradePct: 0 };

export const testModes: readonly { value: RideTarget["kind"]; label: TextKey }[] = [
  { value: "free", label: "Frei" },
  { value: "erg", label: "ERG" },
  { value: "grade", label: "Steigung" },
  { value: "resistance", label: "Stufe" },
  { value: "ride", label: "Gänge" },
];

export function testTarget(kind: RideTarget["kind"], { watts, pct, level, gradePct }: TestValues): RideTarget {
  switch (kind) {
    case "free":
      return { kind };
    case "erg":
      return { kind, watts };
    case "grade":
      return { kind, pct };
    case "resistance":
      return { kind, level };
    case "ride":
      return { kind, gradePct };
  }
}

/** Watts for measuring how fast the trainer reacts: a step that is large enough, within the rider's limit. */
export const probeWatts = (powerW: number, maxWatt: number): number =>
  Math.min(maxWatt, Math.round((powerW || 100) + 100));

import type { ThemePreset } from "../../../records";
import { loopDistance } from "../../../routes/loopDistance";
import { mountainRingAt } from "../../backdrop/mountainRings";

/** The distant mountains of a theme. */
export interface Skyline {
  peaks: ThemePreset["mountains"]["height"];
  /** Whether they have snow. */
  alpine?: boolean;
}

export interface CloudPeak {
  angle: number;
  heightM: number;
  distanceM: number;
}

const steps = 360;

/** The highest peaks of the distant mountains, none near a higher one, the highest first. */
export function cloudPeaks({ peaks, alpine = true }: Skyline, wanted: number): CloudPeak[] {
  const all = [1, 2].flatMap((ring) => {
    const crest = Array.from({ length: steps }, (_, k): CloudPeak => {
      const angle = (k / steps) * 2 * Math.PI;
      const { y, r } = mountainRingAt(peaks, alpine, ring, angle);
      return { angle, heightM: y, distanceM: r };
    });
    return crest.filter(({ heightM }, k) =>
      [-3, -2, -1, 1, 2, 3].every((away) => crest[(k + away + steps) % steps].heightM <= heightM),
    );
  });
  const taken: CloudPeak[] = [];
  for (const peak of all.toSorted((a, b) => b.heightM - a.heightM)) {
    if (taken.length >= wanted) break;
    if (taken.every(({ angle }) => loopDistance(angle, peak.angle, 2 * Math.PI) > 0.2)) taken.push(peak);
  }
  return taken;
}

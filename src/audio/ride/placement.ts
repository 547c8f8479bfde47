import { clamp, finiteOr } from "../../core/numbers";
import type { CitySite, WorldLayout } from "../../world/records";

/** The places of the `n` largest values above `floor`; of equal ones, the first. */
export function topLevels(values: readonly number[], n: number, floor = 0.003): ReadonlySet<number> {
  const heard: number[] = [];
  for (let i = 0; i < values.length; i++) if (Number.isFinite(values[i]) && values[i] > floor) heard.push(i);
  return new Set(heard.length <= n ? heard : heard.sort((a, b) => values[b] - values[a] || a - b).slice(0, Math.max(0, Math.floor(n))));
}

/** Positive to the right of somebody who looks along (dirX, dirZ); the sound is at (dx, dz) from them. */
export function headingPan(dirX: number, dirZ: number, dx: number, dz: number): number {
  const [ax, az, bx, bz] = [dirX, dirZ, dx, dz].map((value) => finiteOr(value, 0));
  return 0.8 * clamp((bz * ax - bx * az) / Math.max(1, Math.hypot(bx, bz)), -1, 1);
}

export const cathedralPosition = ({ scenery }: Pick<WorldLayout, "scenery">): CitySite | undefined => scenery.citySites().find(({ kind }) => kind === "dom");

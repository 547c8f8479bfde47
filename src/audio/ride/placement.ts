import { clamp, finiteOr } from "../../core/numbers";
import type { CitySite, WorldLayout } from "../../world/records";

/** Indices of the `n` largest values above `floor`; of equal ones, the first. */
export function topLevels(values: readonly number[], n: number, floor = 0.003): ReadonlySet<number> {
  const heard: number[] = [];
  for (let i = 0; i < values.length; i++) if (Number.isFinite(values[i]) && values[i] > floor) heard.push(i);
  return new Set(
    heard.length <= n
      ? heard
      : heard.sort((a, b) => values[b] - values[a] || a - b).slice(0, Math.max(0, Math.floor(n))),
  );
}

/** Stereo position of a sound at (dx, dz) from somebody who looks along (dirX, dirZ). Positive is to the right. */
export function headingPan(dirX: number, dirZ: number, dx: number, dz: number): number {
  const besideX = finiteOr(dx, 0);
  const besideZ = finiteOr(dz, 0);
  const lateral = besideZ * finiteOr(dirX, 0) - besideX * finiteOr(dirZ, 0);
  return 0.8 * clamp(lateral / Math.max(1, Math.sqrt(besideX * besideX + besideZ * besideZ)), -1, 1);
}

export const cathedralPosition = ({ scenery }: Pick<WorldLayout, "scenery">): CitySite | undefined =>
  scenery.citySites().find(({ kind }) => kind === "dom");

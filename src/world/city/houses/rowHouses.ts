import { clamp } from "../../../core/numbers";
import { type HouseBuilders, plotOf } from "./houseParts";
import type { CityHouse } from "./houseReach";
import { buildPeriodHouse } from "./periodHouse";
import { buildPostwarHouse } from "./postwarHouse";

/** Builds several houses wall to wall, no two alike. */
export function buildRowHouses(
  to: HouseBuilders,
  block: CityHouse,
  y0: number,
  base: number,
  random: () => number,
): void {
  const { w, h, isFree } = block;
  const plots = Math.max(1, Math.round(w / (7.5 + 5 * random())));
  const bounds = Array.from({ length: plots + 1 }, (_, i) =>
    i === 0 || i === plots ? -w / 2 + (w * i) / plots : -w / 2 + (w * (i + 0.3 * (random() - 0.5))) / plots,
  );
  for (let i = 0; i < plots; i++) {
    const build = random() < 0.5 ? buildPeriodHouse : buildPostwarHouse;
    const height = clamp(h + 5 * (random() - 0.5), 9.5, 24);
    build(
      to,
      {
        ...plotOf(block, y0, base),
        x0: bounds[i],
        x1: bounds[i + 1],
        height,
        isFree: [i === 0 && isFree[0], i === plots - 1 && isFree[1]],
      },
      random,
    );
  }
}

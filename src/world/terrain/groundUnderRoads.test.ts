import { beforeAll, describe, expect, it } from "vitest";
import type { WorldLayout } from "../records";
import { routeCatalog } from "../routes/catalog";
import { roadHalfWidthM, roadProfileHeight } from "../routes/roadProfile";
import { terrainLevelSteps } from "./tiles/tileLevel";
import { buildWorldLayout } from "../landscape/worldLayout";

describe.each(routeCatalog)("$id", (entry) => {
  let world: WorldLayout;
  beforeAll(() => {
    world = buildWorldLayout(entry);
  });

  it.each(terrainLevelSteps)("no ground comes through a road, drawn every %d m", (step) => {
    const { field, route, links } = world;
    /** Height of the ground at a place, whichever way the cell is cut into triangles. */
    const highest = (x: number, z: number) => {
      const [i, j] = [Math.floor(x / step), Math.floor(z / step)];
      const [u, v] = [x / step - i, z / step - j];
      const [h00, h10, h01, h11] = [
        [i, j],
        [i + 1, j],
        [i, j + 1],
        [i + 1, j + 1],
      ].map(([a, b]) => field.sample(a * step, b * step, step).h);
      const forwards = u >= v ? h00 + (h10 - h00) * u + (h11 - h10) * v : h00 + (h11 - h01) * u + (h01 - h00) * v;
      const across =
        u + v <= 1 ? h00 + (h10 - h00) * u + (h01 - h00) * v : h11 + (h01 - h11) * (1 - u) + (h10 - h11) * (1 - v);
      return Math.max(forwards, across);
    };
    const through: string[] = [];
    for (const road of [route, ...links.map((link) => link.route)]) {
      for (let at = 0; at < road.length; at += 97) {
        if (road.inTunnel(at)) continue;
        const { x, z, dirX, dirZ, alt } = road.pointAt(at);
        for (const beside of [-1, 0, 1].map((side) => side * roadHalfWidthM)) {
          const aboveM = highest(x - dirZ * beside, z + dirX * beside) - alt - roadProfileHeight(beside);
          if (aboveM > 0) through.push(`${road.id} at ${at} m: ${aboveM.toFixed(2)} m`);
        }
      }
    }
    expect(through).toEqual([]);
  });
});

import type { HeightAt } from "../../../landscape/buildSite";
import { hash3 } from "../../../space/random";
import { itemSize } from "../layer/vegetationLayer";

/** How far below the water's level the land puts its reeds. It gives only one for a wide piece of shore. */
const sunkM = 0.2;
const stand = { count: 14, reachM: 6.5, fromM: -0.12, toM: 0.65 };
const stones = { count: 3, reachM: 9, fromM: -0.3, toM: 0.15 };

/** Reeds stand close together in shallow water, with gaps between their groups, and stones lie along the edge. */
export function furnishShores(
  reeds: Float32Array,
  rocks: Float32Array,
  heightAt: HeightAt,
): { reed: Float32Array; rock: Float32Array } {
  if (reeds.length === 0) return { reed: reeds, rock: rocks };
  const around = ({ count, reachM, fromM, toM }: typeof stand, scale: number, seed: number, lowerM: number) => {
    const found: number[] = [];
    for (let at = 0; at < reeds.length; at += itemSize) {
      const [x, y, z] = [reeds[at], reeds[at + 1] + sunkM, reeds[at + 2]];
      for (let k = 0; k < count; k++) {
        const draw = (n: number) => hash3(Math.floor(7 * x) + 31 * k, Math.floor(7 * z), seed + n);
        const [out, turn] = [reachM * Math.sqrt(draw(0)), 2 * Math.PI * draw(1)];
        const [px, pz] = [x + out * Math.cos(turn), z + out * Math.sin(turn)];
        const bed = heightAt(px, pz);
        const depthM = y - bed;
        if (depthM > fromM && depthM < toM)
          found.push(px, bed - lowerM, pz, 2 * Math.PI * draw(2), scale * (0.75 + 0.6 * draw(3)), draw(4));
      }
    }
    return found;
  };
  return {
    reed: Float32Array.from(around(stand, 0.75, 601, 0.05)),
    rock: Float32Array.from([...rocks, ...around(stones, 0.26, 611, 0.03)]),
  };
}

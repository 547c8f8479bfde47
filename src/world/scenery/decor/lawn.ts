import type { BufferGeometry, Vector3 } from "three";
import { linearColour, mixColours, scaleColour } from "../../../core/colour";
import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import { hash3 } from "../../space/random";
import { fbmNoise } from "../../space/valueNoise";
import { cropPlotAt } from "../../terrain/cropLattice";
import { type HousePlot, placeBeside } from "../placement/housePlot";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { groundGrain, groundPatch, type GroundSpot } from "./groundPatch";

const sectors = 15;
const fromRoadM = 8;
const stepM = 0.5;
/** Rings from inside the walls outwards: shares of the way to the lawn's edge, and how much of the field they cover. */
const rings = [
  [-0.1, 0.85],
  [0.25, 0.85],
  [0.5, 0.8],
  [0.74, 0.5],
  [1, 0],
] as const;
/**
 * Tufts and worn spots: shares by which a corner is lighter or darker at most, and lets through more of the ground's
 * own grain.
 */
const [spotLight, spotCover] = [0.22, 0.3];
/**
 * Factor on the grass's colours. The ground beside a lawn is as dark: its grain leaves only this share of the light.
 */
const shade = 0.78;

/** Grass around a house that would otherwise stand in the middle of a field. It belongs below all other decals. */
export function* lawn(
  { world, world: { grid }, groundAt }: SectionPlacer,
  plot: HousePlot,
  origin: Readonly<Vector3>,
): Steps<BufferGeometry> {
  const {
    def: { seed },
    theme: { ground, fields },
  } = world;
  const isField = (x: number, z: number) =>
    fields !== undefined && fields.crops[cropPlotAt(fields, seed, x, z).crop].kind !== "pasture";
  const [grass, meadow] = [ground.grass, ground.meadow].map((hex) => scaleColour(linearColour(hex), shade));
  const sides = Array.from({ length: sectors }, (_, k) => {
    const angle = (2 * Math.PI * k) / sectors;
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    const wallM = 1 / Math.max(Math.abs(cos) / (plot.w / 2), Math.abs(sin) / (plot.d / 2));
    const wideM = 9 + 5 * hash3(Math.round(plot.x), Math.round(plot.z), k);
    // The lawn ends behind a street's walls: further out it would lie over their feet, as the ground falls away there.
    const isBehindWalls = (reachM: number) =>
      grid.dRoadAt(...placeBeside(plot, cos * reachM, sin * reachM)) > fromRoadM;
    let mostM = wallM + wideM;
    while (mostM > wallM && !isBehindWalls(mostM)) mostM -= stepM;
    return { cos, sin, wallM, wideM, mostM: Math.max(wallM, mostM) };
  });
  yield;
  const rows: GroundSpot[][] = [];
  for (const [share, cover] of rings) {
    const row: GroundSpot[] = [];
    for (let k = 0; k <= sectors; k++) {
      const { cos, sin, wallM, wideM, mostM } = sides[k % sectors];
      const reachM = Math.min(mostM, wallM + share * wideM);
      const [x, z] = placeBeside(plot, cos * reachM, sin * reachM);
      const spot = hash3(Math.round(x), Math.round(z), seed) - 0.5;
      const colour = scaleColour(
        mixColours(grass, meadow, clamp(0.35 + fbmNoise(x / 9, z / 9, seed, 2), 0, 1)),
        1 + 2 * spotLight * spot,
      );
      row.push({
        x,
        y: groundAt(x, z),
        z,
        colour,
        cover: reachM < mostM && isField(x, z) ? cover * (1 - spotCover * (0.5 + spot)) : 0,
      });
      // A pause: heights that nobody has asked for yet take their time.
      if (k % 5 === 4) yield;
    }
    rows.push(row);
  }
  return groundPatch(rows, origin, groundGrain.grass);
}

import { smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { WorldLayout } from "../../records";
import { shoulderWidthM, roadHalfWidthM } from "../../routes/roadProfile";
import { fbmNoise } from "../../space/valueNoise";
import { vinesToM } from "../cropLattice";
import { woodsAt } from "../woods";

/**
 * What covers the ground, for each vertex: weights of rock, shore, forest floor and snow, a tint, the height above the
 * nearest water, the distance to the nearest road, how much of the sky higher land hides, and how much light trees,
 * bushes and rocks take.
 */
export interface GroundMix {
  aMix: Float32Array;
  aTint: Float32Array;
  aWl: Float32Array;
  aRoad: Float32Array;
  aShade: Float32Array;
  aWood: Float32Array;
}

/** Height above the water that stands for "no water near". Greater heights are cut to it. */
export const dryM = 50;
/** Distance between vertices from which woods are told by their density, not by single trees. */
export const farStepM = 16;

export function groundMix(vertices: number): GroundMix {
  const one = () => new Float32Array(vertices);
  return { aMix: new Float32Array(4 * vertices), aTint: one(), aWl: one(), aRoad: one(), aShade: one(), aWood: one() };
}

/**
 * Works out one vertex at height `h`; `normalY` is 1 on flat ground, `widthM` the way to its neighbours, `toRoad` that
 * to the nearest road.
 */
export function sampleGroundMix(
  world: WorldLayout,
  x: number,
  z: number,
  h: number,
  normalY: number,
  vertex: number,
  out: GroundMix,
  widthM = 4,
  toRoad = world.grid.dRoadAt(x, z),
): void {
  const {
    def: { seed },
    theme: { ground, shape },
    route,
    grid,
    field,
    scenery,
  } = world;
  const steepness = 1 - normalY;
  const aboveRoute = h - route.minAlt;
  const rules = scenery.rulesAt(x, z, Math.round(x / 4), Math.round(z / 4));
  const { treeLine, forestCover } = rules;

  let rock = smoothStep(0.2, 0.42, steepness) + 0.6 * smoothStep(treeLine + 40, treeLine + 200, aboveRoute);
  if (shape.ridgeAmp > 0) rock += 0.35 * smoothStep(0.12, 0.3, steepness);

  const water = field.waterAt(x, z);
  let shore = water === undefined ? 0 : 1 - smoothStep(water + 0.375 * ground.beach, water + ground.beach, h);
  const river = field.riverAt(x, z);
  if (river && river.d < 14) shore = Math.max(shore, 1 - smoothStep(6, 14, river.d));

  const woods = woodsAt(rules, x, z, seed);
  const bare = 0.55 * (1 - smoothStep(roadHalfWidthM + 1.2, roadHalfWidthM + shoulderWidthM + 1.5, toRoad));
  const floor = Math.max(0.75 * smoothStep(1 - forestCover + 0.02, 1 - forestCover + 0.12, woods), bare);

  // Most land lies too low for snow, and needs no noise for it.
  const snowLine =
    aboveRoute < ground.snowLine - 80 ? Infinity : ground.snowLine + 60 * fbmNoise(x / 120, z / 120, seed + 5, 2);
  const snow = smoothStep(snowLine - 20, snowLine + 20, aboveRoute) * (1 - smoothStep(0.55, 0.8, steepness));

  out.aMix[4 * vertex] = Math.min(1, rock);
  out.aMix[4 * vertex + 1] = shore;
  out.aMix[4 * vertex + 2] = aboveRoute > treeLine ? 0.3 * floor : floor;
  out.aMix[4 * vertex + 3] = snow;
  out.aTint[vertex] = 0.5 + 0.9 * fbmNoise(x / 260, z / 260, seed + 9, 3) + (toRoad < 40 ? 0.1 : 0);
  out.aWl[vertex] = water === undefined ? dryM : clamp(h - water, -dryM, dryM);
  out.aRoad[vertex] = Math.min(scenery.sownFromRoadM(x, z, toRoad), vinesToM);
  // Roads and verges lie in full light: the shade begins softly beside them.
  const beside = smoothStep(11, 90, toRoad);
  out.aShade[vertex] = beside > 0 ? beside * grid.skyShadeAt(x, z) : 0;
  // Far away nobody can tell single trees, and to ask for them takes long.
  out.aWood[vertex] =
    widthM < farStepM
      ? scenery.canopyAt(x, z, widthM)
      : aboveRoute > treeLine
        ? 0
        : Math.min(0.8, rules.forestDensity) * smoothStep(1 - forestCover, 1 - forestCover + 0.08, woods);
}

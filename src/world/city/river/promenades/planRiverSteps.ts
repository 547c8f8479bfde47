import { seededRandom } from "../../../../core/random";
import type { Tier } from "../../../quality/tiers";
import type { WorldLayout } from "../../../records";
import { besideRoute } from "../../../routes/besideRoute";
import type { InstancePlacement } from "../../placements";
import { riverSteps } from "../../sites/riverSteps";
import { quayM } from "../bank/findBankEdges";
import { clothesColours } from "../clothesColours";

/** One step, straight along the bank. */
export interface RiverStep {
  /** Metres beside the road: its edge at the land, and the one at the water. */
  inner: number;
  outer: number;
  top: number;
}

export interface RiverStepsPlan {
  /** All steps, from the square down to the water. */
  steps: RiverStep[];
  /** People who sit on the steps, also from the square down. */
  seated: InstancePlacement[];
  /** Altitude of the steps' foundations. */
  base: number;
  /** Metres beside the road at which the square ends. */
  squareTo: number;
}

export const { from: stepsFrom, to: stepsTo } = riverSteps;
/** Metres by which the square is longer than its steps, at each end. */
export const squareBeyondM = 20;
const middleM = (stepsFrom + stepsTo) / 2;
const riseM = 0.45;
const treadM = 0.9;
/** Depth of the upper steps, which are narrower, as the bank is steeper there. */
const steepTreadM = 0.6;
const seatChance: Readonly<Record<Tier, number>> = { low: 0.25, medium: 0.5, high: 0.8, ultra: 0.8 };
const [nearestM, farthestM, searchM] = [40, 160, 0.25];
/** Distance from the water at which the bank begins to fall. */
const slopeM = 11.5;
/** Metres from the edge of a step to the middle of whoever sits on it. */
const seatM = 0.12;

/** Plans wide steps down to the river, and who sits on them. Undefined where the river isn't beside the road. */
export function planRiverSteps(world: WorldLayout, tier: Tier): RiverStepsPlan | undefined {
  const bank = bankBeside(world);
  if (!bank) return undefined;
  const { lateralM, water } = bank;
  const heightBeside = (beside: number) => {
    const { x, z } = besideRoute(world.route, middleM, -beside);
    return world.grid.heightAt(x, z);
  };
  const middleTop = heightBeside(lateralM - 2) + 0.06;
  const stepAt = (j: number): RiverStep => {
    const depthM = j < 0 ? steepTreadM : treadM;
    const inner = lateralM - 0.3 + depthM * j;
    return { inner, outer: inner + depthM, top: middleTop - riseM * (j + 1) };
  };
  const down = Math.max(2, Math.ceil((middleTop - water - 0.35) / riseM));
  const up = Math.max(0, Math.ceil((heightBeside(lateralM - slopeM) - middleTop) / riseM));
  const lower = Array.from({ length: down }, (_, j) => stepAt(j));
  const upper = Array.from({ length: up }, (_, j) => stepAt(j - up));
  const seats = seatsOf(world, seatChance[tier]);
  return {
    steps: [...upper, ...lower],
    seated: [...seats(upper, up, world.def.seed + 8586), ...seats(lower, down - 1, world.def.seed + 8585)],
    base: water - 1.5,
    squareTo: lateralM - slopeM,
  };
}

/** Where the ground comes down to the water. */
function bankBeside({ route, field, grid }: WorldLayout): { lateralM: number; water: number } | undefined {
  for (let lateralM = nearestM; lateralM < farthestM; lateralM += searchM) {
    const { x, z } = besideRoute(route, middleM, -lateralM);
    const river = field.riverAt(x, z);
    if (river && grid.heightAt(x, z) <= river.alt + quayM) return { lateralM, water: river.alt };
  }
  return undefined;
}

/**
 * Finds seats on the steps. Everybody looks at the cathedral, or else at the river. Only the first `dry` steps are for
 * sitting.
 */
function seatsOf(
  { route, scenery }: WorldLayout,
  chance: number,
): (steps: readonly RiverStep[], dry: number, seed: number) => InstancePlacement[] {
  const sight = scenery.citySites().find(({ kind }) => kind === "dom");
  return (steps, dry, seed) => {
    const random = seededRandom(seed);
    const clothes = () => clothesColours[Math.floor(random() * clothesColours.length)];
    const people: InstancePlacement[] = [];
    steps.forEach(({ outer, top }, j) => {
      for (let along = 2 + 3 * random(); along < stepsTo - stepsFrom - 2; along += 3 + 6 * random()) {
        if (random() > (j < dry ? chance : 0)) continue;
        const { x, z, dirX, dirZ } = besideRoute(route, stepsFrom + along, seatM - outer);
        const yaw = (sight ? Math.atan2(sight.x - x, sight.z - z) : Math.atan2(dirZ, -dirX)) + (random() - 0.5) * 0.5;
        people.push({ x, y: top - riseM, z, yaw, s: 1, c: clothes() });
        if (random() < 0.4)
          people.push({ x: x + 0.6 * dirX, y: top - riseM, z: z + 0.6 * dirZ, yaw, s: 1, c: clothes() });
      }
    });
    return people;
  };
}

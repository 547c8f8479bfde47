import { lerp } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import type { CityBlock, Side } from "../../records";
import { loweredKerbM, type StreetMouth, streetMouths } from "../../city/sites/houseGaps";
import { ensureTramLines, onTramLine, tramLinesNear } from "../../city/sites/tramLines";
import { sectionIndexAt } from "../../landscape/worldSections";
import type { StripVertex } from "./extrude";
import { kerbProfile } from "./profiles";
import type { RoadSection } from "./roadSection";

/**
 * How far kerb and walkway rise to meet the floors of the houses beside them. On a slope, floors are steps: kerbs run
 * evenly between them, as nobody lays them in steps.
 */
export type CityLift = (distanceM: number, side: Side) => number;

/** Steps to each side over which the lift is averaged, and their length in metres: about two houses. */
const [evenSteps, evenStepM] = [8, 4];

interface Floor {
  d0: number;
  d1: number;
  top: number;
}

/** Works out the lift for one section. Houses beside a tram line don't count: its kerb has a height of its own. */
export function* cityLift(section: RoadSection): Steps<CityLift> {
  const { world, route, from, to } = section;
  const { length } = route;
  const here = sectionIndexAt(world, from);
  for (const i of [here - 1, here, here + 1]) if (world.sections[i]) yield* ensureTramLines(world, i);
  const trams = tramLinesNear(world, (from + to) / 2);
  yield* world.scenery.cityBlockSteps();
  yield;

  const shifted = (blocks: readonly CityBlock[], byM: number) =>
    blocks.map((block) => ({ ...block, at: block.at + byM }));
  const blocks = [...world.scenery.cityBlocksIn(Math.max(0, from - 60), Math.min(length, to + 60))];
  if (route.loop && from < 60) blocks.push(...shifted(world.scenery.cityBlocksIn(length + from - 60, length), -length));
  if (route.loop && to + 60 > length) blocks.push(...shifted(world.scenery.cityBlocksIn(0, to + 60 - length), length));
  const floorsOn = (side: Side): Floor[] =>
    blocks
      .filter((block) => block.side === side && !onTramLine(trams, block.at, side, 2))
      .map(({ at, w }) => ({ d0: at - w / 2 - 0.3, d1: at + w / 2 + 0.3, top: route.altAt(at) + 0.12 }))
      .sort((a, b) => a.d0 - b.d0);
  const floors = { left: floorsOn(-1), right: floorsOn(1) };
  const evenLift = (side: Side) => {
    const own = side < 0 ? floors.left : floors.right;
    let [lastD, last] = [NaN, 0];
    return (d: number) => {
      if (d === lastD) return last;
      lastD = d;
      if (own.length === 0) return (last = 0);
      let sum = 0;
      for (let k = 1 - evenSteps; k < evenSteps; k++) {
        const at = d + k * evenStepM;
        sum +=
          (evenSteps - Math.abs(k)) * liftAt(own, at, route.altAt(route.loop ? route.wrap(at) : clamp(at, 0, length)));
      }
      return (last = sum / evenSteps ** 2);
    };
  };
  const [left, right] = [evenLift(-1), evenLift(1)];
  yield;
  const mouths = [here - 1, here, here + 1].flatMap((i) => (world.sections[i] ? streetMouths(world, i) : []));
  return (d, side) => {
    const lift = side < 0 ? left(d) : right(d);
    return lerp(lift, loweredKerbM - kerbProfile.top, mouthShare(mouths, d, side));
  };
}

/** Metres over which a kerb comes down on each side of a side street, along whose whole roadway it is low. */
const rampM = 1.5;

function mouthShare(mouths: readonly StreetMouth[], d: number, side: Side): number {
  let share = 0;
  for (const mouth of mouths)
    if (mouth.side === side) share = Math.max(share, 1 - Math.max(0, mouth.from - d, d - mouth.to) / rampM);
  return share;
}

function liftAt(floors: readonly Floor[], d: number, alt: number): number {
  const lift = (top: number) => clamp(top - 0.02 - 0.1 - alt, -0.05, 0.2);
  const inside = floors.find(({ d0, d1 }) => d0 <= d && d <= d1);
  if (inside) return lift(inside.top);
  const before = floors.findLast(({ d1 }) => d1 < d);
  const after = floors.find(({ d0 }) => d0 > d);
  const toBefore = before ? d - before.d1 : Infinity;
  const toAfter = after ? after.d0 - d : Infinity;
  if (before && after && toBefore + toAfter < 12)
    return lift(before.top + ((after.top - before.top) * toBefore) / (toBefore + toAfter));
  const nearest = toBefore <= toAfter ? before : after;
  return nearest ? lift(nearest.top) * Math.max(0, 1 - Math.min(toBefore, toAfter) / 6) : 0;
}

/** Lifts the upper points of a strip; those in the gutter stay. */
export function lifted(lift: CityLift, side: Side): (vertex: StripVertex) => void {
  return (vertex) => {
    if (vertex.h > -0.02) vertex.y += lift(vertex.distanceM, side);
  };
}

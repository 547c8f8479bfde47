import type { Matrix4 } from "three";
import type { Steps } from "../../../../core/steps";
import type { Side, Span } from "../../../records";
import { villageWall } from "../../../road/section/profiles";
import { postHalfM } from "../../../road/section/stoneWall";
import { countedOn } from "../../../routes/loopDistance";
import { subtractSpans } from "../../../routes/spans";
import { hash3 } from "../../../space/random";
import { localFrame } from "../../eggs/eggShapes";
import { fencePieceM, putFence } from "../../placement/fence";
import { footprintOf, overlapM } from "../../placement/footprint";
import type { HousePlot } from "../../placement/housePlot";
import { isLamp } from "../../placement/isLamp";
import type { Placed } from "../../placement/placed";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import { villageHomes } from "../../villages/homes";
import { gateHalfM } from "../../villages/streetYards";
import type { DecorKit } from "../decorKit";
import type { EggSink } from "../eggSink";
import { endFence } from "../fenceEnd";
import { addGateLeaves } from "../gateLeaves";
import { yardFence } from "./gardens";

/** Width below which a gap needs no fence. */
const narrowestM = 0.5;
/** Share of gates that stand open for a car, and the angle of their leaves. All others are shut. */
const gates = { openShare: 0.25, openRad: 1.45 };
/** Thickness of fences and gates, and the distance from which other things can still reach into them. */
const [deepM, nearM] = [0.12, 12];
const wallM = (villageWall[0][0] + villageWall.at(-1)![0]) / 2;

/**
 * Closes what a village's walls leave open before a yard: by gates where somebody drives in, and by the fence of its
 * gardens.
 */
export function* placeVillageGates(placer: SectionPlacer, sink: EggSink, kit: DecorKit): Steps {
  const {
    world,
    world: { route },
    section: { villages },
    ground: { road },
  } = placer;
  // Plain machines have the walls only.
  if (placer.isLow) return;
  for (const village of villages) {
    const { yards, lanes } = villageHomes(world, village);
    const fence = yardFence(placer, village)?.name;
    // Gates alone would enclose nothing.
    if (!fence) continue;
    const leaves: Matrix4[] = [];
    for (const { a, b, side } of yards) {
      // Gates and fences begin at their posts, not in them.
      const walls = road.things
        .filter(({ isVillageWall, left }) => isVillageWall && left * side > 0)
        .map((wall): Span => [
          countedOn(route, wall.a, a) - postHalfM,
          countedOn(route, wall.a, a) + wall.b - wall.a + postHalfM,
        ]);
      const drives = lanes
        .filter((lane) => lane.side === side)
        .map(({ atM }) => countedOn(route, atM, a))
        .filter((atM) => a < atM && atM < b);
      leaves.push(...drives.flatMap((atM) => gateAt(placer, atM, side, fence)));
      yield;
      const gaps = subtractSpans(
        a,
        b,
        [...walls, ...drives.map((atM): Span => [atM - gateHalfM, atM + gateHalfM])],
        narrowestM,
      );
      for (const [from, to] of gaps) closeGap(placer, sink, from, to, side, fence);
      yield;
    }
    yield* addGateLeaves(sink, kit, leaves, fence);
  }
}

/** Returns the places of a gate's two leaves, if there is room. */
function gateAt(placer: SectionPlacer, atM: number, side: Side, fence: string): Matrix4[] {
  const { ground, groundAt } = placer;
  const [middleX, middleZ] = ground.side(atM, side * wallM);
  if (!isFree(placer, atM, { x: middleX, z: middleZ, yaw: ground.roadYaw(atM), w: deepM, d: 2 * gateHalfM }, fence))
    return [];
  const openRad = hash3(Math.round(atM), side, 33) < gates.openShare ? gates.openRad : 0;
  const hinges = [-1, 1].map((way) => ground.side(atM + way * gateHalfM, side * wallM));
  // Both leaves stand at the same height, so that they meet.
  const y = Math.max(...hinges.map(([x, z]) => groundAt(x, z)));
  return [-1, 1].map((way, i) => {
    const [x, z] = hinges[i];
    const [endX, endZ] = ground.side(atM + way * (gateHalfM - Math.cos(openRad)), side * (wallM + Math.sin(openRad)));
    return localFrame(x, y, z, Math.atan2(endX - x, endZ - z)).place;
  });
}

function closeGap(placer: SectionPlacer, sink: EggSink, from: number, to: number, side: Side, name: string): void {
  const pieceM = fencePieceM(placer, name);
  if (!pieceM) return;
  const pieces = Math.max(1, Math.round((to - from) / pieceM));
  const lengthM = (to - from) / pieces;
  let last = false;
  // The right end of a piece, which has no post, is towards the route's start: the first of a row needs another post
  // there.
  for (let k = 0; k < pieces; k++) {
    const atM = from + (k + 0.5) * lengthM;
    const [x, z] = placer.ground.side(atM, side * wallM);
    const yaw = placer.ground.roadYaw(atM) + Math.PI / 2;
    const isPut =
      isFree(placer, atM, { x, z, yaw, w: lengthM, d: deepM }, name) && putFence(placer, name, x, z, yaw, lengthM);
    if (isPut && !last) endFence(placer, sink, name, x, z, yaw, lengthM);
    last = isPut;
  }
}

/**
 * Whether a gate or a piece of a fence has room. Lamps, benches and bins don't count, as they stand before the wall,
 * nor do fences of the same yard, which meet there.
 */
function isFree(placer: SectionPlacer, atM: number, plot: HousePlot, fence: string): boolean {
  const { ground, placed, shelf } = placer;
  const isInWay = (other: Placed) =>
    other.name !== fence &&
    !isLamp(other.name) &&
    !/bench|bank_|_bin/.test(other.name) &&
    Math.hypot(other.x - plot.x, other.z - plot.z) < nearM &&
    overlapM(plot, footprintOf(other, shelf.size(other.name)!)) > 0;
  return ground.isFreeAtRoad(atM, plot.x, plot.z, plot.w / 2 - 0.1) && !placed.some(isInWay);
}

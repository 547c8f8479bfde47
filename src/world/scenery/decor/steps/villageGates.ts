import { BoxGeometry, type BufferGeometry } from "three";
import type { Steps } from "../../../../core/steps";
import { surfaceKinds } from "../../../files/models/surfaceKinds";
import type { RoutePath, Side, Span } from "../../../records";
import { villageWall } from "../../../road/section/profiles";
import type { RoadsideThing } from "../../../road/section/roadsideThings";
import { postHalfM } from "../../../road/section/stoneWall";
import { subtractSpans } from "../../../routes/spans";
import { hash3 } from "../../../space/random";
import { addStill, composeMatrix, localFrame, paintGeometry } from "../../eggs/eggShapes";
import { withSurface } from "../../eggs/route/withSurface";
import { putFence } from "../../placement/fence";
import { isLamp } from "../../placement/isLamp";
import type { Placed } from "../../placement/placed";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import { villageHomes } from "../../villages/homes";
import { isOpenRoadside } from "../../villages/openRoadside";
import type { StreetYard } from "../../villages/streetYards";
import type { EggSink } from "../eggSink";
import { endFence } from "../fenceEnd";
import { yardFence } from "./gardens";

/** Between two pieces of a wall, or beside one. */
const narrowestM = 1.7;
const driveHalfM = 1.9;
/** What two leaves of a gate can close. */
const widestGateM = 4.6;
const leafM = 1.5;
/** Of its leaves, one stands open for a car, and the other one is ajar. */
const [wideOpenRad, ajarRad] = [1.35, 0.3];
const highM = 1.05;
const slatM = 0.12;
const wood = 0x7A6A55;

const wallM = (villageWall[0][0] + villageWall.at(-1)![0]) / 2;

/** Where no wall stands between a village's yards and its street. */
interface Opening { from: number; to: number; side: Side; isBetweenWalls: boolean }

/** Gates stand open where drives lead through a village's walls; what these leave open before a yard is closed by the fence of its gardens. */
export function* placeVillageGates(placer: SectionPlacer, sink: EggSink): Steps {
  const { world, world: { def, route }, section } = placer;
  // Plain machines have the walls only.
  if (placer.isLow) return;
  const villages = def.villages.flatMap((_, village) => world.sections.some((other) => Math.abs(other.i - section.i) < 2 && other.villages.includes(village)) ? [village] : []);
  for (const village of villages) {
    const { yards, lanes } = villageHomes(world, village);
    const fence = yardFence(placer, village)?.name;
    for (const opening of yards.flatMap((yard) => openingsOf(yard, placer.ground.road.things, route))) {
      const { from, to, side, isBetweenWalls } = opening;
      const middleM = route.wrap((from + to) / 2);
      if (middleM < section.a || middleM >= section.b || !isOpenRoadside(world, middleM, side)) continue;
      const drives = lanes.filter((lane) => lane.side === side).map(({ atM }): Span => [near(atM, from, route) - driveHalfM, near(atM, from, route) + driveHalfM]);
      if (isBetweenWalls && to - from <= widestGateM && drives.some(([a, b]) => from < b && a < to)) hangGate(placer, sink, opening);
      else for (const [a, b] of subtractSpans(from, to, drives, narrowestM)) closeGap(placer, sink, a, b, side, fence);
      yield;
    }
  }
}

/** On a loop, the same place counted on from somewhere else. */
const near = (atM: number, fromM: number, { loop, length }: RoutePath): number => loop ? atM + Math.round((fromM - atM) / length) * length : atM;

function openingsOf({ a, b, side, fronts }: StreetYard, things: readonly RoadsideThing[], route: RoutePath): Opening[] {
  const walls = things.filter(({ isVillageWall, left }) => isVillageWall && left * side > 0).map((wall): Span => {
    // Gates and fences begin at its posts, not in them.
    const from = near(wall.a, a, route) - postHalfM;
    return [from, from + wall.b - wall.a + 2 * postHalfM];
  });
  const ends = walls.flat();
  const lawns = fronts.filter(({ border }) => border === "none").map((front): Span => [front.a, front.b]);
  return subtractSpans(a, b, [...walls, ...lawns], narrowestM).map(([from, to]) => ({ from, to, side, isBetweenWalls: ends.includes(from) && ends.includes(to) }));
}

function hangGate(placer: SectionPlacer, sink: EggSink, { from, to, side }: Opening): void {
  const isFirstOpen = hash3(Math.round((from + to) / 2), side, 33) < 0.5;
  for (const [hingeM, way] of [[from, 1], [to, -1]] as const) {
    const openRad = way > 0 === isFirstOpen ? wideOpenRad : ajarRad;
    const [hingeX, hingeZ] = placer.ground.side(hingeM, side * wallM);
    const [x, z] = placer.ground.side(hingeM + way * Math.cos(openRad) * leafM / 2, side * (wallM + Math.sin(openRad) * leafM / 2));
    if (placer.isRoadsideFree(hingeM, x, z, 0.1, isBeforeWall)) addStill({ sink }, gateLeaf(), localFrame(x, placer.groundAt(x, z), z, Math.atan2(x - hingeX, z - hingeZ)));
  }
}

/** They stand before the wall. */
const isBeforeWall = ({ name }: Placed): boolean => isLamp(name) || /bench|bank_|_bin/.test(name);

function closeGap(placer: SectionPlacer, sink: EggSink, from: number, to: number, side: Side, name: string | undefined): void {
  const span = name === undefined ? undefined : placer.shelf.span(name);
  if (!name || !span) return;
  const pieces = Math.max(1, Math.round((to - from) / span.len));
  const lengthM = (to - from) / pieces;
  const places = Array.from({ length: pieces }, (_, k) => {
    const atM = from + (k + 0.5) * lengthM;
    const place = placer.ground.side(atM, side * wallM);
    return { place, yaw: placer.ground.roadYaw(atM) + Math.PI / 2, isFree: placer.isRoadsideFree(atM, ...place, lengthM / 2 - 0.1, isBeforeWall) };
  });
  // Between two things that stand there, a single piece would fence nothing.
  const isFenced = (k: number) => places[k]?.isFree && (pieces === 1 || places[k - 1]?.isFree || places[k + 1]?.isFree);
  // Their right ends are towards the route's start.
  for (const [k, { place, yaw }] of places.entries()) {
    if (isFenced(k) && putFence(placer, name, ...place, yaw, lengthM) && !isFenced(k - 1)) endFence(placer, sink, name, ...place, yaw, lengthM);
  }
}

function gateLeaf(): BufferGeometry[] {
  const box = (w: number, h: number, d: number, y: number, z: number) => withSurface(paintGeometry(new BoxGeometry(w, h, d), wood, composeMatrix(0, y, z)), surfaceKinds.holz);
  const slats = [0.25, 0.57, 0.89].map((y) => box(0.03, slatM, leafM, y, 0));
  return [...slats, ...[-1, 1].map((end) => box(0.06, highM, 0.07, highM / 2 + 0.06, end * (leafM / 2 - 0.04)))];
}

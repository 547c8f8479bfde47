import type { Steps } from "../../../../core/steps";
import type { Circle, Place } from "../../../records";
import { type EventSpot, eventsNear } from "../../../routes/eventSpots";
import { placementGroups } from "../../catalog/placementGroups";
import { eventSpotPeople } from "../../people/eventSpotPeople";
import { fillGrandstand } from "../../people/grandstandPeople";
import { putFence } from "../../placement/fence";
import { type HousePlot, placeBeside } from "../../placement/housePlot";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import type { EggSink } from "../eggSink";
import { lawn } from "../lawn";
import { standHouse } from "../standHouse";
import { crowdGround, troddenEarth } from "../troddenEarth";

const barrierLateralM = 6.3;
/** Distance from the road's middle to just behind the posts along the road. */
const behindPostsM = 6.12;
/** Metres along the road from an arch's line to where its foot ends. */
const archFootM = 0.7;
/** Distance from the road's middle to that of the ground on which spectators stand, and half its width. */
const [crowdLateralM, crowdHalfM] = [8, 2];
/** Longest gap between two barriers behind which the spectators' ground goes on, as around an arch's posts. */
const mostGapM = 6;
const flagLateralM = 7.2;
/** Radius around a flag in which nobody stands, as its foot is there. */
const flagRoomM = 0.45;
const tentLateralM = 10.3;
const tents = [
  [-24, -1],
  [-20, 1],
  [22, -1],
  [28, 1],
] as const;
/** Where a grandstand may go, the best place first: from the line, and from the road's middle. */
const standPlaces = [13.3, 17.3, 21.3].flatMap((lateralM) =>
  [1, -1].flatMap((side) => [12, -12, 24, -24, -38].map((atM) => ({ atM, lateralM: side * lateralM }))),
);
const besideM = 0.6;
/** Least distance along the road from a grandstand's middle to that of a tent. */
const besideStandM = 8;
/** Metres from a grandstand's middle to that of a tent behind it: as far as its last row and half a tent. */
const behindStandM = 5;

interface StandPlace {
  atM: number;
  lateralM: number;
}

type Sink = Pick<EggSink, "still" | "decal" | "group">;

/**
 * What belongs to starts, finishes, sprints and climbs: barriers, flags, tents, a grandstand, and all who cheer there.
 */
export function* placeRaces(placer: SectionPlacer, sink: Sink): Steps {
  const {
    world,
    world: { theme },
    section,
  } = placer;
  const people = yield* eventSpotPeople(placer);
  const taken: Circle[] = [];
  if (
    placementGroups(theme.id)
      .get("event")
      ?.some(({ name }) => placer.shelf.has(name))
  ) {
    for (const spot of eventsNear(world, section)) {
      yield* placeBarriers(placer, sink, spot);
      yield* placeFlags(placer, spot, taken);
      if (spot.kind !== "finish" && spot.kind !== "start") continue;
      const stand = yield* placeGrandstand(placer, sink, spot, taken);
      placeTents(placer, spot, taken, stand);
      yield;
    }
  }
  for (const person of people)
    if (!taken.some(({ x, z, r }) => Math.hypot(x - person.x, z - person.z) < r)) placer.person(person);
}

/** Puts barriers along the road up to the line's arch, and on behind it. */
function* placeBarriers(placer: SectionPlacer, { decal, group }: Sink, { lo, hi, line }: EventSpot): Steps {
  const { shelf } = placer;
  const name = ["pr_barrier_crowd", "pr_barrier_stripe"].find((one) => shelf.has(one));
  if (!name) return;
  const lengthM = shelf.size(name)!.x;
  const fromArchM = archFootM + lengthM / 2;
  const aheadM = Array.from(
    { length: Math.floor((hi - line - fromArchM) / lengthM) + 1 },
    (_, k) => fromArchM + k * lengthM,
  );
  const beforeM = Array.from(
    { length: Math.floor((line - lo - fromArchM) / lengthM) + 1 },
    (_, k) => -fromArchM - k * lengthM,
  );
  const behind = [-1, 1].map((side) => ({ side, runs: [] as { toM: number; path: Place[] }[] }));
  for (const atM of [...beforeM.reverse(), ...aheadM].map((fromLineM) => line + fromLineM)) {
    for (const { side, runs } of behind) {
      const place = placer.ground.ownSide(atM, side * barrierLateralM);
      if (!place || !placer.ground.isFreeAtRace(...place, 0.3, behindPostsM)) continue;
      putFence(placer, name, ...place, placer.ground.roadYaw(atM) + (side * Math.PI) / 2, lengthM, -0.03);
      const last = runs.at(-1);
      const run = last && atM - last.toM < mostGapM ? last : { toM: atM, path: [] };
      if (run !== last) runs.push(run);
      run.toM = atM;
      run.path.push(placer.ground.side(atM, side * crowdLateralM));
      yield;
    }
  }
  for (const { path } of behind.flatMap(({ runs }) => runs)) {
    if (path.length > 2) decal.push(crowdGround(placer, path, crowdHalfM, group.position, lengthM));
    yield;
  }
}

function* placeFlags(placer: SectionPlacer, { kind, line }: EventSpot, taken: Circle[]): Steps {
  for (const atM of kind === "finish" || kind === "start" ? [-14, -6, 6, 14] : [-10, 4]) {
    for (const side of [-1, 1]) {
      const place = placer.ground.ownSide(line + atM, side * flagLateralM);
      if (
        !place ||
        !placer.ground.isFreeAtRace(...place, 0.3, 6.3) ||
        !placer.put("pr_flag_feather", ...place, placer.ground.roadYaw(line + atM))
      )
        continue;
      taken.push({ x: place[0], z: place[1], r: flagRoomM });
      yield;
    }
  }
}

/**
 * Puts tents beside the grandstand, and never between its rows and those who arrive: there, tents step back from the
 * road.
 */
function placeTents(placer: SectionPlacer, { line }: EventSpot, taken: Circle[], stand: StandPlace | undefined): void {
  for (const [atM, side] of tents) {
    const own = stand && stand.lateralM * side > 0 ? stand : undefined;
    const place = placer.ground.ownSide(
      line + atM,
      side * (own && atM < own.atM ? Math.abs(own.lateralM) + behindStandM : tentLateralM),
    );
    if (
      !place ||
      (own && Math.abs(own.atM - atM) < besideStandM) ||
      !placer.ground.isFreeAtRace(...place, 2, 8.3) ||
      !placer.put("pr_tent_canopy", ...place, placer.ground.faceRoad(...place))
    )
      continue;
    taken.push(roomOf(placer, "pr_tent_canopy", place));
  }
}

function* placeGrandstand(
  placer: SectionPlacer,
  sink: Sink,
  { line }: EventSpot,
  taken: Circle[],
): Steps<StandPlace | undefined> {
  for (const { atM, lateralM } of standPlaces) {
    const place = placer.ground.ownSide(line + atM, lateralM);
    if (!place) continue;
    if (
      placer.ground.isFreeAtRace(...place, 6, Math.abs(lateralM) - 3) &&
      !taken.some(({ x, z, r }) => Math.hypot(x - place[0], z - place[1]) < r + 5)
    ) {
      const yaw = placer.ground.faceRoad(...place);
      if (!standHouse(placer, sink, "pr_grandstand", ...place, yaw)) return undefined;
      taken.push(roomOf(placer, "pr_grandstand", place));
      fillGrandstand(placer, placer.placed.at(-1)!, Math.round(line + atM));
      yield* treadBefore(placer, sink, "pr_grandstand", place, yaw);
      return { atM, lateralM };
    }
    yield;
  }
  return undefined;
}

/**
 * Treads the ground before a grandstand, where everybody passes who looks for a seat. Among fields, the whole ground is
 * mown.
 */
function* treadBefore(placer: SectionPlacer, { decal, group }: Sink, name: string, [x, z]: Place, yaw: number): Steps {
  const { x: w, z: d } = placer.shelf.size(name)!;
  const plot: HousePlot = { x, z, yaw, w, d };
  if (placer.world.theme.fields) decal.unshift(yield* lawn(placer, plot, group.position));
  decal.push(
    troddenEarth(
      placer,
      [-0.6, 0.6].map((share) => placeBeside(plot, share * w, d / 2 + 0.8)),
      1.8,
      group.position,
    ),
  );
}

function roomOf({ shelf }: SectionPlacer, name: string, [x, z]: Place): Circle {
  const size = shelf.size(name)!;
  return { x, z, r: Math.max(size.x, size.z) / 2 + besideM };
}

import type { Steps } from "../../../../core/steps";
import type { Place } from "../../../records";
import type { ClipName } from "../../../riders/crowd/records";
import { apartAlong } from "../../../routes/loopDistance";
import { hash3 } from "../../../space/random";
import { type Role, roleModelNames } from "../../people/personRoles";
import { pickSeeded } from "../../placement/draws";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import type { Lane } from "../../villages/lanes";
import { villageHomes } from "../../villages/homes";

interface Neighbour {
  role: Role;
  /** Distance from the middle of the drive, along the road. */
  alongM: number;
  /** Angle from facing the road, positive towards the route's end. */
  turn: number;
  /** Animation. Without one somebody stands still, as children do. */
  clip?: ClipName;
}

const isTalking: readonly Neighbour[] = [
  { role: "spectator", alongM: -0.5, turn: 1.2, clip: "Idle" },
  { role: "spectator", alongM: 0.5, turn: -1.2, clip: "Idle" },
];
const isWaving: readonly Neighbour[] = [
  { role: "spectator", alongM: 0.4, turn: -0.2, clip: "Wave" },
  { role: "child", alongM: -0.45, turn: 0.1 },
];
const isCheering: readonly Neighbour[] = [{ role: "spectator", alongM: 0, turn: -0.3, clip: "Clap" }];
const scenes = [isTalking, isWaving, isTalking, isCheering];

/** Who stands still on plain machines still seems to talk, wave or clap. */
const poses: Partial<Record<ClipName, RegExp>> = { Idle: /stand|clap_m/, Wave: /wave/, Clap: /clap|cheer/ };

const isBench = /bench|bank_/;

/** Distance from the road's middle to the end of a drive, behind all who walk there. */
const gateM = 7.1;
const elbowM = 0.35;
/** Least distance from a bench's middle: closer, people seem to stand in the bench. */
const fromBenchM = 2.2;
const apartM = 40;

/** Those who stand at the end of their drives: neighbours who talk, and others who cheer whoever rides past. */
export function* placeNeighbours(placer: SectionPlacer): Steps {
  const {
    world,
    world: { def, route },
    section: { villages },
    isLow,
  } = placer;
  for (const village of villages) {
    const { at, houses } = def.villages[village];
    const most = isLow ? 2 : Math.min(3, Math.ceil(houses / 3));
    const taken: Lane[] = [];
    // The outermost drives come first. People who walk keep to the village's middle, and whoever arrives should meet
    // somebody at the first houses, too.
    const outwardM = (lane: Lane) => apartAlong(route, lane.atM, at * route.length);
    for (const lane of villageHomes(world, village).lanes.toSorted((one, other) => outwardM(other) - outwardM(one))) {
      if (taken.length === most) break;
      if (
        taken.every(({ atM }) => apartAlong(route, atM, lane.atM) > apartM) &&
        standAtGate(placer, lane, scenes[(def.seed + village + taken.length) % scenes.length])
      )
        taken.push(lane);
      yield;
    }
  }
}

function standAtGate(placer: SectionPlacer, { atM, side }: Lane, scene: readonly Neighbour[]): boolean {
  const people = scene.map((neighbour) => ({
    ...neighbour,
    place: placer.ground.side(atM + neighbour.alongM, side * gateM),
  }));
  const benches = placer.placed.filter(({ name }) => isBench.test(name));
  if (
    !people.every(
      ({ place: [x, z] }) =>
        placer.isRoadsideFree(atM, x, z, elbowM) &&
        benches.every((bench) => Math.hypot(bench.x - x, bench.z - z) > fromBenchM),
    )
  )
    return false;
  for (const [i, { turn, place, ...who }] of people.entries()) {
    standThere(
      placer,
      who,
      place,
      placer.ground.faceRoad(...place) - side * turn,
      placer.world.def.seed * 31 + Math.round(atM) * 7 + i,
    );
  }
  return true;
}

/** Somebody whose pose says what they do. `key` decides who it is; without a floor they stand on the ground. */
export function standThere(
  placer: SectionPlacer,
  { role, clip }: Pick<Neighbour, "role" | "clip">,
  [x, z]: Place,
  yaw: number,
  key: number,
  floorY?: number,
): void {
  const name = pickSeeded(
    roleModelNames(role, placer.world.theme.id).filter((one) => !clip || poses[clip]?.test(one)),
    key,
    6,
    62,
  );
  if (name)
    placer.person(
      {
        name,
        x,
        z,
        yaw,
        scale: 0.94 + 0.12 * hash3(key, 8, 63),
        key,
        isBehind: false,
        ...(clip && !placer.isLow && { clip }),
      },
      floorY,
    );
}

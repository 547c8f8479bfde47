import type { Side, WorldLayout } from "../../records";
import { arcDistance } from "../../routes/loopDistance";
import { isAtRace } from "../../routes/eventSpots";
import { hasRoadside } from "../../routes/routePlace";
import { structureSpans } from "../landmarks/siting/roadStructures";

const forkRoomM = 6;

/** Whether somebody can leave the main road there: no bridge, fork, landmark or race is in the way. */
export function isOpenRoadside(world: WorldLayout, atM: number, side: Side): boolean {
  const { route, forks } = world;
  const isWithin = (a: number, b: number) => arcDistance(atM, route.wrap(a), route.wrap(b), route.length) === 0;
  return (
    hasRoadside(world, atM) &&
    !isAtRace(world, atM) &&
    !forks.some((fork) => fork.side === side && isWithin(fork.a - forkRoomM, fork.b + forkRoomM)) &&
    !structureSpans(world).some(([a, b]) => isWithin(a, b))
  );
}

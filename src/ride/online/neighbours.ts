import { translate } from "../../i18n/translate";
import { gapSpeed, nearbyRiders, type NearbyRider } from "../../online/groups/event/nearbyRiders";
import type { WorldLayout } from "../../world/records";
import type { BotRider } from "../riders/botRider";
import { wrapGap } from "../riders/loopGaps";
import type { RemoteRider } from "../riders/remoteRider";
import type { OwnRide } from "../session/ownRide";
import type { RideContext } from "../session/rideContext";
import type { RideCourse } from "../session/rideCourse";
import type { RideField } from "../session/rideField";
import type { SocialPeer } from "./greetingRules";
import type { OnlineRiders } from "./onlineRiders";

/** The parts of a ride that tell who is near the rider. */
interface Surroundings {
  field: Pick<RideField, "bots">;
  online: Pick<OnlineRiders, "visible" | "social">;
  course: Pick<RideCourse, "lapM" | "mainOverLaps" | "distM" | "totalM">;
  own: Pick<OwnRide, "speedMs" | "snapshot">;
  world: { layout: Pick<WorldLayout, "route"> };
  session: Pick<RideContext, "parts" | "rideS">;
}

/**
 * How many metres a friend is ahead on the main road, on a loop the shorter way round. While one of the two is on a
 * side road, only what they have ridden of the lap can be compared.
 */
function gapOf(
  {
    course,
    own,
    world: {
      layout: {
        route: { length, loop },
      },
    },
  }: Surroundings,
  { mainM, ridden }: RemoteRider,
): number {
  // After the finish, the course stops counting at the line, while the bike rolls on as that of a friend does.
  const ownM = course.distM >= course.totalM && !own.snapshot.path ? own.snapshot.distM : course.mainOverLaps();
  return ownM === null || mainM === null
    ? wrapGap(course.lapM, ridden.distM, length, loop)
    : wrapGap(ownM, mainM, length, loop);
}

/**
 * How far a companion is ahead. Once one of the two is over the line, what counts is the time between them there, not
 * where they roll out.
 */
function companionGap(
  { course: { distM, totalM }, own, session: { rideS } }: Surroundings,
  { snapshot, atLineS }: BotRider,
  mainM: number,
): number {
  if (!snapshot.finished && distM < totalM) return snapshot.distM - mainM;
  const speedMs = gapSpeed(own.speedMs);
  return (rideS - atLineS) * speedMs + totalM - distM;
}

/** Whom a greeting can reach. On a side road, computer riders are nobody's neighbours. */
export function socialPeers(stage: Surroundings): SocialPeer[] {
  const { field, online, course } = stage;
  const mainM = course.mainOverLaps();
  const bots =
    mainM === null
      ? []
      : field.bots
          .filter(({ snapshot }) => !snapshot.finished)
          .map(({ id, name, snapshot }) => ({ id, name, gapM: snapshot.distM - mainM, bot: true }));
  const people = online.social
    ? online.visible.map((rider) => ({ id: rider.id, name: rider.name, gapM: gapOf(stage, rider), bot: false }))
    : [];
  return [...bots, ...people];
}

/** The list of those around the rider; null for somebody who is alone. */
export function nearbyOf(stage: Surroundings): NearbyRider[] | null {
  const {
    field,
    online,
    course,
    own,
    session: {
      parts: {
        hub: { live, settings },
      },
    },
  } = stage;
  const mainM = course.mainOverLaps();
  const others = [
    ...(mainM === null
      ? []
      : field.bots.map((bot) => ({
          id: bot.id,
          name: bot.name,
          gapM: companionGap(stage, bot, mainM),
          powerW: bot.shownW,
          massKg: bot.spec.riderKg,
        }))),
    ...online.visible.map((rider) => ({
      id: rider.id,
      name: rider.name,
      gapM: gapOf(stage, rider),
      powerW: rider.snapshot.powerW,
      person: true,
    })),
  ];
  if (others.length === 0) return null;
  return nearbyRiders(
    {
      name: settings.riderName || translate("Du"),
      powerW: live.powerW,
      massKg: settings.riderKg,
      speedMs: own.speedMs,
    },
    others,
  );
}

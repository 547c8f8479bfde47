import { translate } from "../../i18n/translate";
import { findNextTurn } from "../../world/routes/turns";
import type { MapData, RideHudState } from "../hud/hudState";
import { nearbyOf } from "../online/neighbours";
import { ghostGap } from "../riders/ghostTimes";
import { placeOf } from "./riderPlace";
import type { RideStage } from "./rideStage";

/** Everything that the rider reads during a ride. */
export function hudState(stage: RideStage): RideHudState {
  const { session, own, course, score, field, segments, online } = stage;
  const {
    phase,
    rideS,
    countdown,
    clock,
    parts: { hub },
  } = session;
  const { live } = hub;
  const isRiding = phase === "ride";
  const { lapRoute, lapM } = course;
  const gradePct = lapRoute.gradeAt(lapM);
  const waitS = clock.waitS();
  // At the finish this is the time of the line itself: display and result show the same lead.
  const timeS = rideS - course.beyondS;
  const companions = field.bots.map(({ name }) => name);
  const isOnMain = course.mainOverLaps() !== null;
  return {
    powerW: live.powerW,
    cadenceRpm: live.cadenceRpm,
    hr: live.heartRateBpm,
    speedKmh: 3.6 * (isRiding ? live.speedMs : own.snapshot.speedMs),
    distM: course.distM,
    totalM: course.totalM,
    gradePct,
    trainerGradePct: stage.feel.feltPct(gradePct),
    gear: hub.gear + 1,
    gears: hub.drivetrain.gears.length,
    timeS,
    collect: score.collects,
    points: score.points,
    rings: score.rings,
    charges: score.boost.charges,
    boostLeft: score.boost.remaining(rideS),
    draft: field.draft.factor,
    ghost:
      field.ghost && !course.tookSideRoad && session.finish?.ghostDeltaS !== null
        ? ghostGap(field.ghost.samples, timeS, course.distM)
        : null,
    // Whoever stayed on the main road has no place on a side road's profile.
    ghostDistM: isOnMain ? (field.ghost?.snapshot.distM ?? null) : null,
    others: isOnMain ? field.bots.map(({ snapshot }) => snapshot.distM) : [],
    profM: course.profM,
    profTotalM: course.mainTotalM,
    fork: stage.forkHint(),
    ahead: course.aheadProfile(isRiding),
    lap: stage.lap,
    laps: stage.laps,
    online: online.state && { state: online.state, riders: online.count },
    nearby: nearbyOf(stage),
    event: session.opts.event
      ? {
          waitS: isRiding ? null : waitS,
          riders: online.state ? online.names : companions,
          companions,
          online: online.state === "online",
        }
      : null,
    countdown: phase === "countdown" ? countdown.shown(waitS) : 0,
    hasTrainer: hub.trainer?.state === "connected",
    safe: hub.safeLow ? hub.safeReason || translate("Widerstand niedrig") : null,
    view: session.camMode,
    steer: own.steer.view(),
    turn: isRiding ? findNextTurn(lapRoute, lapM) : null,
    map: hub.settings.miniMap ? mapData(stage) : null,
    erg: session.ergWatts,
    seg: isRiding ? segments.live(rideS) : null,
    jerseys: segments.jerseys,
  };
}

function mapData({
  own,
  field,
  online,
  course,
  session,
  sideRoads,
  world: {
    layout: { route, links },
  },
}: RideStage): MapData {
  const picked = session.phase === "ride" ? course.picked() : null;
  const { x, z, dirX, dirZ } = placeOf(own.snapshot, route);
  return {
    self: { x, z, hdg: Math.atan2(dirX, dirZ) },
    // Friends who are too far away for a figure in the world stand on the map all the same.
    others: [...field.riders, ...online.visible.filter(({ id }) => !field.snaps.has(id))].flatMap(
      ({ snapshot, kind }) => {
        if (kind === "self" || kind === "oncoming" || !snapshot.visible) return [];
        const place = placeOf(snapshot, route);
        return [{ x: place.x, z: place.z, kind: kind === "remote" ? "net" : kind }];
      },
    ),
    roads: sideRoads,
    lap: course.isOffMain ? course.lapRoute : null,
    pick: picked ? links[picked.id].route : null,
  };
}

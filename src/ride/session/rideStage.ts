import { roundTo } from "../../core/numbers";
import { defaultRiderModel, riderModel } from "../../core/riderModel";
import { translate, translateFormat, type TextKey } from "../../i18n/translate";
import { fastestMs, type GroupRow } from "../../online/groups/protocol/messages";
import type { RideRecord } from "../../training/records";
import { momentColours } from "../../world/effects/particles/palettes";
import type { ForkHint, JunctionGuide, RideFrame, RoutePath, WeatherFx, WorldLayout } from "../../world/records";
import type { QualityLevel } from "../../world/quality/tiers";
import { courseKey, lapCourseKey } from "../../world/routes/catalog";
import type { RideHudState } from "../hud/hudState";
import type { PackEvent } from "../pack/packDirector";
import { PackNews } from "../pack/packNews";
import { RideTraffic } from "../traffic/rideTraffic";
import { companions, ghostRiders } from "./companions";
import type { FinishRecord } from "./finishRecord";
import { EventRanking } from "../online/eventRanking";
import { socialPeers } from "../online/neighbours";
import { OnlineRiders } from "../online/onlineRiders";
import { RideTalk } from "../online/rideTalk";
import { OwnRide } from "./ownRide";
import { RideCourse } from "./rideCourse";
import { RideField } from "./rideField";
import type { RideEffects, RideSound, RideWorldView, SegmentRace } from "./ridePorts";
import { screenPlace } from "./riderPlace";
import { RideScore } from "./rideScore";
import type { RideContext } from "./rideContext";
import { trainerGrade } from "./trainerTarget";

interface World {
  layout: WorldLayout;
  view: RideWorldView;
  /** None in events. */
  guide: JunctionGuide | null;
  level: QualityLevel;
  ghostRide: RideRecord | null;
  prevBestS: number | null;
}

const lookAheadM = 3;
/** As often as the others are heard of. */
const togetherEveryS = 0.25;
/** What riders feel and see when they take something. */
const takenLooks = { ring: { vibMs: 90, colour: momentColours.pickup }, boost: { vibMs: 260, colour: momentColours.boost } } as const;

const packTexts: Readonly<Record<PackEvent["type"], TextKey>> = {
  overtake: "Du überholst {name}", overtaken: "{name} überholt dich", pull: "{name} macht Tempo", chase: "{name} setzt nach",
  attack: "{name} greift an", sprint: "{name} sprintet", caught: "{name} ist wieder dran",
};

/** Everybody in the world of one ride, moved on by the session frame by frame. */
export class RideStage {
  readonly own: OwnRide;
  readonly course: RideCourse;
  readonly score: RideScore;
  readonly field: RideField;
  readonly traffic: RideTraffic;
  readonly online: OnlineRiders;
  readonly talk: RideTalk;
  /** Of an event. */
  readonly ranking: EventRanking;
  readonly segments: SegmentRace;
  readonly prevBestS: number | null;
  readonly sideRoads: readonly RoutePath[];
  /** Behind the ghost, as last shown. */
  ghostS: number | null = null;
  readonly weather: WeatherFx | null;
  /** Lying on the ground, 0 to 1. */
  readonly snow: number;
  readonly #main: RoutePath;
  readonly #model = { ...defaultRiderModel };
  readonly #effects: RideEffects;
  readonly #sound: RideSound;
  readonly #news = new PackNews();
  /** The system was asked for less motion. */
  readonly #movesLess: boolean;
  /** In the step before. */
  #wasOnMain = true;
  /** How much faster than the legs a group that keeps together takes the rider along. */
  #together = 1;
  #sinceTogetherS = Infinity;
  #sinceRoomS = Infinity;

  constructor(readonly session: RideContext, readonly world: World) {
    const { opts, parts: { hub, recorder, page, ports }, vibrate } = session;
    const { layout, view, guide, level, ghostRide, prevBestS } = world;
    const route = this.#main = layout.route;
    this.prevBestS = prevBestS;
    this.#movesLess = page.prefersReducedMotion();
    this.sideRoads = layout.links.filter(({ junction }) => junction >= 0).map((link) => link.route);
    this.own = new OwnRide(hub, vibrate);
    this.course = new RideCourse({
      route, laps: opts.laps, guide,
      onFocus: (focus) => view.setFocusRoute(focus),
      onGuide: (lateralM) => this.own.steer.guideTo(lateralM),
      onSideRoad: () => { if (recorder.active) recorder.routeId = `${lapCourseKey(opts.def, opts.laps)}-kurz`; },
    });
    this.score = new RideScore(opts.collect, this.course.totalM, route.length);

    this.#effects = session.own(ports.createEffects({
      layout, scene: view.scene, camera: view.camera, quality: level, volume: hub.settings.fxVolume, movesLess: this.#movesLess, vibrate,
      onMoment: (moment) => session.onMoment(this.segments.enrich(moment)),
      onKick: (strength) => view.camKick(strength),
    }));
    this.segments = ports.createSegments(courseKey(opts.def), this.#effects.marks, route, !opts.event?.together);
    this.#sound = session.own(ports.createSound(layout));
    this.weather = view.weatherFx();
    this.snow = layout.theme.id === "winter" && this.weather?.precip !== "snow" ? 0.35 : 0;

    const { totalM } = this.course;
    this.field = new RideField(view, route, opts.def.seed);
    this.field.join({ rider: this.own.rider, look: ports.ownLook() });
    for (const rider of ghostRiders(ghostRide, totalM)) this.field.join(rider);
    for (const rider of companions(opts.bots, { entry: opts.def, route, totalM, settings: hub.settings, event: opts.event })) this.field.join(rider);
    this.traffic = session.own(new RideTraffic({ layout, view, level, vibrate, toast: session.toast }));
    for (const guest of this.traffic.guests) this.field.join(guest);
    const { settings } = hub;
    this.ranking = new EventRanking(session.onRanking);
    const hear = (id: string, said: { greet: 0 | 1 } | { say: number }) => session.tellNote({ dir: "in", name: this.online.nameOf(id), count: 1, peer: `net:${id}`, ...said });
    this.online = session.own(new OnlineRiders({
      layout, room: opts.event?.id ?? courseKey(opts.def), settings, joinRoom: settings.online ? ports.joinRoom : () => null, field: this.field, isEvent: opts.event !== undefined,
      news: {
        onResults: (rows) => this.ranking.set(rows),
        onRefused: () => session.toast(translate("Event ist nicht mehr offen")),
        onGreet: (id, greet) => hear(id, { greet }),
        onSay: (id, say) => hear(id, { say }),
      },
    }));
    this.talk = new RideTalk({ online: this.online, isEvent: opts.event !== undefined, peers: () => socialPeers(this), toast: session.toast, onNote: session.tellNote });
    recorder.gradeSource = () => this.course.lapRoute.gradeAt(this.course.lapM);
    recorder.positionSource = () => this.course.lapRoute.pointAt(this.course.lapM);
    recorder.marksSource = () => this.segments.ridden();
    recorder.riddenSource = () => ({ timeS: session.rideS, distanceM: this.own.riddenM, speedMs: hub.live.speedMs * this.#together });
  }

  /** Counts from 1. */
  get lap(): number { return this.#main.loop ? this.course.lapNo + 1 : 1; }
  get laps(): number { return this.#main.loop ? this.session.opts.laps : 1; }

  /** Above a rider's head, in shares of the picture. */
  screenOf(riderId: string): { x: number; y: number } | null {
    return screenPlace(this.field.snaps.get(riderId), this.#main, this.world.view.camera);
  }

  forkHint(): ForkHint | null {
    return this.session.phase === "ride" ? this.course.hint(this.own.lateralM) : null;
  }

  /** What the legs should feel on a climb of the road. */
  trainerGrade(gradePct: number): number {
    const { course, own, field, score: { boost }, session: { rideS, parts: { hub } } } = this;
    return trainerGrade(riderModel(hub.settings, this.#model), {
      gradePct,
      altM: course.lapRoute.altAt(course.lapM),
      lateralM: own.lateralM,
      speedMs: hub.live.speedMs,
      draftSaving: field.draft.saving,
      boostPct: gradePct - boost.apply(gradePct, rideS),
    });
  }

  sendGrade(force = false): void {
    const { course, session } = this;
    if (!force && !session.sender.isDue) return;
    const aheadM = Math.min(course.totalM, course.distM + lookAheadM) - course.distM;
    const gradePct = this.trainerGrade(course.lapRoute.gradeAt(course.lapM + aheadM));
    session.sender.send(session.erg.target(roundTo(gradePct, 0.1)), force);
  }

  /** One frame of a countdown: the trainer holds the first climb already, and the speed is that from before it, 0 at the start. */
  wait(): void {
    this.session.parts.hub.setSpeed(this.own.speedMs);
    this.sendGrade();
    this.own.snapshot.speedMs = 0;
    this.own.snapshot.cadenceRpm = this.session.parts.hub.live.cadenceRpm;
  }

  /** One frame in the saddle. Returns whether the distance is done. */
  ride(stepS: number): boolean {
    const { course, own, field, session: { rideS, wallS } } = this;
    const wasOffMain = course.mainOverLaps() === null;
    const together = this.#keepTogether(stepS);
    own.easeSpeed(stepS, together);
    const isDone = course.advance(own.speedMs * together, stepS);
    own.assist(course.mainOverLaps(), this.forkHint(), field.wheels(), field.oncoming(), this.online.isClose);
    own.ride(stepS, wallS);
    course.nextLap();
    course.checkFork(own.lateralM);
    const mainM = course.mainOverLaps();
    if (mainM !== null && wasOffMain) {
      course.profM = mainM;
      field.meetAgain(course.lapNo);
    }
    if (mainM !== null) this.#passPickups(mainM);
    this.#writeSelf(mainM);
    this.traffic.update(stepS, mainM, own.lateralM);

    this.talk.update(wallS);
    const events = field.ride(stepS, rideS, mainM);
    this.#watchFinishers(stepS, rideS);
    if (mainM !== null) for (const event of events) this.#tell(event);
    this.sendGrade();
    return isDone;
  }

  /** After the line: the others ride on to theirs. */
  rollOut(stepS: number, clockS: number): void {
    const { own, field } = this;
    const fromM = own.snapshot.distM;
    own.rollOut(stepS, this.#main.loop ? Infinity : this.course.totalM, field.freeAheadM(own.snapshot));
    this.traffic.rollOut(stepS, own.snapshot.distM - fromM, own.lateralM);
    field.rollOut(stepS, clockS, own.snapshot.path ? null : own.snapshot.distM);
    this.#watchFinishers(stepS, clockS);
  }

  #watchFinishers(stepS: number, clockS: number): void {
    const { opts: { event }, clock } = this.session;
    if (event) this.ranking.watch(this.field.bots, stepS, clock.timeS(clockS), clock.late, this.course.totalM);
  }

  /** In the lap, also where the bike rolls on beyond the line. */
  get #lapPosM(): number {
    const { own: { snapshot: { distM } }, course: { isOffMain, lapNo, lapRoute } } = this;
    return lapRoute.wrap(isOffMain ? distM : distM - lapNo * this.#main.length);
  }

  /** Once a frame: more would only be older. */
  tellOthers(passedS: number): void { this.online.tell(passedS, this.#ownRow); }

  /** As others get to know the rider, who stands still for them before the start and in a pause. */
  readonly #ownRow = (): GroupRow => {
    const { own: { snapshot }, session: { phase }, world: { guide } } = this;
    const moves = phase === "ride" || phase === "finish";
    // Down a pass, a group that pulls the rider along takes them beyond it.
    const speedMs = Math.min(fastestMs, snapshot.speedMs * (phase === "ride" ? this.#together : 1));
    return {
      d: this.#lapPosM, l: snapshot.lateralM, v: moves ? speedMs : 0, c: moves ? snapshot.cadenceRpm : 0, p: moves ? snapshot.powerW : 0, j: guide?.code ?? -1,
    };
  };

  /** After each step, in every phase: how the rider moves, and who passes a mark. */
  move(stepS: number): void {
    const { session: { phase, rideS }, own, course, field } = this;
    const isRiding = phase === "ride";
    own.animate(stepS, this.#main, isRiding);
    this.#sinceRoomS += stepS;
    if (this.#sinceRoomS >= togetherEveryS && !course.isOffMain) {
      this.#sinceRoomS = 0;
      this.online.makeRoom({ distM: this.#lapPosM, lateralM: own.lateralM, speedMs: own.snapshot.speedMs });
    }
    if (!isRiding) return;
    const mainM = course.mainOverLaps();
    // Whoever turns off has ridden as far as the exit, where a mark may end.
    this.segments.update(rideS, field.racers(mainM ?? (this.#wasOnMain ? course.exitOverLaps() : null)));
    this.segments.update(rideS, this.online.racers());
    this.#wasOnMain = mainM !== null;
  }

  /** After a step that nobody will see: the camera keeps up. */
  look(stepS: number): void {
    this.world.view.follow(this.#frame(stepS));
  }

  draw(stepS: number): void {
    const { view } = this.world;
    const frame = this.#frame(stepS);
    this.#effects.frame(frame);
    this.#sound.frame(frame);
    this.traffic.draw();
    view.frame(frame);
  }

  /** Name tags carry the jerseys, and the effects notice who leads. */
  showHud({ ghost, jerseys }: RideHudState): void {
    this.ghostS = ghost?.s ?? null;
    this.world.view.setNameMarks(jerseys);
  }

  #frame(stepS: number): RideFrame {
    const { session, own, course, score, field, weather } = this;
    const mainM = course.mainOverLaps();
    const { phase, wallS, rideS, camMode, finish, countdown, clock, parts: { hub: { live, gear, settings } } } = session;
    return {
      time: wallS,
      dt: stepS,
      phase,
      rideT: rideS,
      countdown: phase === "countdown" ? countdown.shown(clock.waitS()) : 0,

      selfId: "self",
      riders: field.snaps,
      motion: own.motion,
      standing: own.motion.standing,
      headingRad: own.steer.headingRad,
      powerW: live.powerW,
      cadenceRpm: live.cadenceRpm,
      gear,
      draft: field.draft.factor,
      brake: own.motion.cornerBrake,

      mainM: phase === "ride" ? mainM : null,
      exitM: course.exitOverLaps(),
      lap: this.lap,
      laps: this.laps,
      ghostS: this.ghostS,
      finish: finish && finishFx(finish),

      pickups: score.track.pickups,
      pickupCursor: score.track.cursor,
      ringsM: mainM,
      rings: score.rings,
      charges: score.boost.charges,
      boostActive: score.boost.active(rideS),

      mode: camMode,
      intro: this.#movesLess ? 1 : countdown.intro,
      orbit: phase === "paused" || phase === "finish",
      calm: this.#movesLess || settings.calmCamera,
      names: settings.riderNames,

      weather,
      wet: weather?.wet ?? 0,
      snow: this.snow,
      volume: settings.fxVolume,
    };
  }

  #keepTogether(stepS: number): number {
    const { course, online, session: { opts: { event } } } = this;
    this.#sinceTogetherS += stepS;
    if (this.#sinceTogetherS < togetherEveryS) return this.#together;
    this.#sinceTogetherS = 0;
    this.#together = event?.together && !course.isOffMain ? online.togetherFactor(course.lapM) : 1;
    return this.#together;
  }

  #writeSelf(mainM: number | null): void {
    const { own: { snapshot, speedMs, lateralM }, course, session: { parts: { hub } } } = this;
    snapshot.path = course.isOffMain ? course.lapRoute : undefined;
    snapshot.distM = course.isOffMain ? course.lapM : mainM ?? course.lapM;
    snapshot.speedMs = speedMs;
    snapshot.lateralM = lateralM;
    snapshot.cadenceRpm = hub.live.cadenceRpm;
    snapshot.powerW = hub.live.powerW;
  }

  #passPickups(toM: number): void {
    const { score, course, own, session, world: { view } } = this;
    const fromM = course.profM;
    course.profM = toM;
    for (const pickup of score.track.pass(fromM, toM, own.lateralM)) {
      const { vibMs, colour } = takenLooks[pickup.kind];
      session.vibrate(vibMs);
      view.burstAt(pickup.distM, pickup.latM, colour);
      score.collect(pickup, course.distM, session.rideS, session.wallS, session.toast);
    }
  }

  #tell({ type, id, name }: PackEvent): void {
    if (type === "overtake" && this.#effects.overtake(name)) return;
    if (type === "overtaken") this.#effects.overtaken(name);
    const { session } = this;
    if (this.#news.isWorthTelling(type, session.rideS, id.startsWith("net:"))) session.toast(translateFormat(packTexts[type], { name }));
  }
}

function finishFx({ newBest, early, timeS, award }: FinishRecord): RideFrame["finish"] {
  const levelUp = award !== null && award.after.level > award.before.level;
  return { newBest, early, timeS, levelUp, badges: award?.badges.length ?? 0, points: award?.points ?? 0 };
}

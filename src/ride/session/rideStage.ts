import { roundTo } from "../../core/numbers";
import { defaultRiderModel, type RiderModel } from "../../core/riderModel";
import { translateFormat, type TextKey } from "../../i18n/translate";
import type { SegmentRider } from "../../training/progress/segmentRace";
import type { RideRecord } from "../../training/records";
import type { ForkHint, JunctionGuide, RideFrame, RiderSnapshot, RoutePath, RoutePoint, WorldLayout } from "../../world/records";
import type { QualityLevel } from "../../world/quality/tiers";
import { courseKey, lapCourseKey } from "../../world/routes/catalog";
import type { RideHudState } from "../hud/hudState";
import type { PackEvent } from "../pack/packDirector";
import { emptySnapshot } from "../riders/selfRider";
import { OwnRide } from "./ownRide";
import { RideCourse } from "./rideCourse";
import { RideField } from "./rideField";
import type { RideEffects, RideSound, RideWorldView, SegmentRace } from "./ridePorts";
import { RideScore } from "./rideScore";
import type { RideContext } from "./rideContext";
import { trainerGrade, type TrainerRoad } from "./trainerTarget";

interface World {
  layout: WorldLayout;
  view: RideWorldView;
  /** None in events. */
  guide: JunctionGuide | null;
  level: QualityLevel;
  ghostRide: RideRecord | null;
  prevBestS: number | null;
}

/** Nobody is near a rider who is on a side road. */
const offMainM = -1e9;
const nobody: readonly never[] = [];
const lookAheadM = 3;
const ringGold = 0xffd23a;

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
  readonly segments: SegmentRace;
  readonly snaps = new Map<string, RiderSnapshot>();
  readonly prevBestS: number | null;
  readonly sideRoads: readonly RoutePath[];
  /** Behind the ghost, as last shown. */
  ghostS: number | null = null;
  readonly #main: RoutePath;
  readonly #effects: RideEffects;
  readonly #sound: RideSound;
  /** The rider as the others on the main route see them. */
  readonly #selfMain = emptySnapshot();
  readonly #wheels: RiderSnapshot[] = [];
  readonly #segmentRiders: SegmentRider[];
  /** Refilled in every frame. */
  readonly #frame: RideFrame;
  readonly #road: TrainerRoad = { gradePct: 0, altM: 0, lateralM: 0, speedMs: 0, draftSaving: 0, boostPct: 0 };
  readonly #model: RiderModel = { ...defaultRiderModel };
  readonly #place: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

  constructor(readonly session: RideContext, readonly world: World) {
    const { opts, parts: { hub, recorder, ports }, vibrate } = session;
    const { layout, view, guide, level, ghostRide, prevBestS } = world;
    const route = this.#main = layout.route;
    this.prevBestS = prevBestS;
    this.sideRoads = layout.links.filter(({ junction }) => junction >= 0).map((link) => link.route);
    this.own = new OwnRide(hub, vibrate);
    this.course = new RideCourse({
      route, laps: opts.laps, guide,
      onFocus: (focus) => view.setFocusRoute(focus),
      onGuide: (lateralM) => this.own.steer.guideTo(lateralM),
      onSideRoad: () => { if (recorder.active) recorder.routeId = `${lapCourseKey(opts.def, opts.laps)}-kurz`; },
    });
    this.score = new RideScore(opts.collect, this.course.totalM, route.length);
    this.field = new RideField({
      entry: opts.def, route, totalM: this.course.totalM, settings: hub.settings, bots: opts.bots, ghostRide, ...(opts.event && { event: opts.event }),
    });

    this.#effects = session.own(ports.createEffects({
      layout, quality: level, volume: hub.settings.fxVolume,
      onMoment: (moment) => session.onMoment(this.segments.enrich(moment)),
      onKick: (strength) => view.camKick(strength),
    }));
    this.segments = ports.createSegments(courseKey(opts.def), this.#effects.marks, route);
    this.#sound = session.own(ports.createSound(layout));
    const weather = view.weatherFx();

    view.addRider("self", "self", ports.ownLook());
    this.field.addTo(view);
    this.snaps.set("self", this.own.snapshot);
    for (const source of this.field.sources) this.snaps.set(source.id, source.update(0, 0));
    this.#segmentRiders = [this.own.rider, ...this.field.bots].map(({ id, name }) => ({ id, name, mainM: 0 }));
    recorder.gradeSource = () => this.course.lapRoute.gradeAt(this.course.lapM);
    recorder.positionSource = () => this.course.lapRoute.pointAt(this.course.lapM, this.#place);

    this.#frame = {
      time: 0, dt: 0, phase: "loading", rideT: 0, countdown: 0,
      selfId: "self", riders: this.snaps, motion: this.own.motion, standing: false, headingRad: 0, powerW: 0, cadenceRpm: 0, gear: 0, draft: 0, brake: 0,
      mainM: null, lap: 1, laps: 1, ghostS: null, finish: null,
      pickups: this.score.track.pickups, pickupCursor: 0, ringsM: null, rings: 0, charges: 0, boostActive: false,
      mode: session.camMode, intro: 0, orbit: false, calm: false, names: "always",
      weather, wet: weather?.wet ?? 0, snow: layout.theme.id === "winter" && weather?.precip !== "snow" ? 0.35 : 0, volume: 0,
    };
  }

  /** Counts from 1. */
  get lap(): number { return this.#main.loop ? this.course.lapNo + 1 : 1; }
  get laps(): number { return this.#main.loop ? this.session.opts.laps : 1; }

  forkHint(): ForkHint | null {
    return this.session.phase === "ride" ? this.course.hint(this.own.lateralM) : null;
  }

  /** What the legs should feel on a climb of the road. */
  trainerGrade(gradePct: number): number {
    const { course, own, score: { boost }, session: { rideS, parts: { hub } } } = this;
    const road = this.#road;
    road.gradePct = gradePct;
    road.altM = course.lapRoute.altAt(course.lapM);
    road.lateralM = own.lateralM;
    road.speedMs = hub.live.speedMs;
    road.draftSaving = own.draftSaving;
    road.boostPct = gradePct - boost.apply(gradePct, rideS);
    const { riderKg, bikeKg } = hub.settings;
    this.#model.massKg = riderKg + bikeKg;
    return trainerGrade(this.#model, road);
  }

  sendGrade(force = false): void {
    const { course, session } = this;
    if (!force && !session.sender.isDue) return;
    const aheadM = Math.min(course.totalM, course.distM + lookAheadM) - course.distM;
    const gradePct = this.trainerGrade(course.lapRoute.gradeAt(course.lapM + aheadM));
    session.sender.send(session.erg.target(roundTo(gradePct, 0.1)), force);
  }

  /** One frame of a countdown: the trainer holds the first climb already. */
  wait(): void {
    this.sendGrade();
    this.own.snapshot.speedMs = 0;
    this.own.snapshot.cadenceRpm = this.session.parts.hub.live.cadenceRpm;
  }

  /** One frame in the saddle. Returns whether the distance is done. */
  ride(stepS: number): boolean {
    const { course, own, field, session: { rideS, wallS } } = this;
    const wasOffMain = course.mainOverLaps() === null;
    own.easeSpeed(stepS);
    const isDone = course.advance(own.speedMs, stepS);
    const others = this.#others();
    own.assist(course.isOffMain ? null : course.mainOverLaps(), this.forkHint(), others, nobody);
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

    const events = field.plan(stepS, rideS, this.#selfMain, nobody);
    if (mainM !== null) for (const event of events) this.#tell(event);
    own.shelter(stepS, this.#selfMain, others);
    this.sendGrade();
    for (const source of field.sources) source.update(stepS, rideS);
    return isDone;
  }

  /** After the line: the others ride on to theirs. */
  rollOut(stepS: number, clockS: number): void {
    this.own.rollOut(stepS, this.#main.loop ? Infinity : this.course.totalM);
    for (const bot of this.field.bots) bot.update(stepS, clockS);
  }

  draw(stepS: number): void {
    const { session: { phase, rideS }, own, course, world: { view } } = this;
    const isRiding = phase === "ride";
    own.animate(stepS, this.#main, isRiding);
    const mainM = course.mainOverLaps();
    if (isRiding) this.#raceSegments(rideS, mainM);
    const frame = this.#fillFrame(stepS, mainM);
    this.#effects.frame(frame);
    this.#sound.frame(frame);
    view.frame(frame);
  }

  /** Name tags carry the jerseys, and the effects notice who leads. */
  showHud({ ghost, jerseys }: RideHudState): void {
    this.ghostS = ghost?.s ?? null;
    this.world.view.setNameMarks(jerseys);
  }

  /** Who has finished offers no wheel to follow. */
  #others(): readonly RiderSnapshot[] {
    const wheels = this.#wheels;
    let count = 0;
    for (const { snapshot } of this.field.bots) if (!snapshot.finished) wheels[count++] = snapshot;
    wheels.length = count;
    return wheels;
  }

  #writeSelf(mainM: number | null): void {
    const { own: { snapshot, speedMs, lateralM }, course, session: { parts: { hub } } } = this;
    snapshot.path = course.isOffMain ? course.lapRoute : undefined;
    snapshot.distM = course.isOffMain ? course.lapM : mainM ?? course.lapM;
    snapshot.speedMs = speedMs;
    snapshot.lateralM = lateralM;
    snapshot.cadenceRpm = hub.live.cadenceRpm;
    snapshot.powerW = hub.live.powerW;
    const onMain = this.#selfMain;
    onMain.distM = mainM ?? offMainM;
    onMain.speedMs = speedMs;
    onMain.lateralM = lateralM;
  }

  #passPickups(toM: number): void {
    const { score, course, own, session, world: { view } } = this;
    const fromM = course.profM;
    course.profM = toM;
    for (const pickup of score.track.pass(fromM, toM, own.lateralM)) {
      session.vibrate(90);
      view.burstAt(pickup.distM, pickup.latM, ringGold);
      score.collect(pickup, course.distM, session.rideS, session.wallS, session.toast);
    }
  }

  #tell({ type, name }: PackEvent): void {
    if (type === "overtake" && this.#effects.overtake(name)) return;
    if (type === "overtaken") this.#effects.overtaken(name);
    this.session.toast(translateFormat(packTexts[type], { name }));
  }

  #raceSegments(rideS: number, mainM: number | null): void {
    const riders = this.#segmentRiders;
    riders[0].mainM = mainM;
    for (let i = 1; i < riders.length; i++) riders[i].mainM = this.field.bots[i - 1].snapshot.distM;
    this.segments.update(rideS, riders);
  }

  #fillFrame(stepS: number, mainM: number | null): RideFrame {
    const { session, own, score, field } = this;
    const { phase, wallS, rideS, finish, countdown, clock, parts: { hub: { live, gear, settings } } } = session;
    const frame = this.#frame;
    frame.time = wallS;
    frame.dt = stepS;
    frame.phase = phase;
    frame.rideT = rideS;
    frame.countdown = phase === "countdown" ? countdown.shown(clock.waitS()) : 0;

    frame.standing = own.motion.standing;
    frame.headingRad = own.steer.headingRad;
    frame.powerW = live.powerW;
    frame.cadenceRpm = live.cadenceRpm;
    frame.gear = gear;
    frame.draft = field.selfDraft;
    frame.brake = own.motion.cornerBrake;

    frame.mainM = phase === "ride" ? mainM : null;
    frame.lap = this.lap;
    frame.laps = this.laps;
    frame.ghostS = this.ghostS;
    if (finish && !frame.finish) {
      const { award } = finish;
      frame.finish = {
        newBest: finish.newBest, early: finish.early, timeS: finish.timeS, levelUp: award ? award.after.level > award.before.level : false,
        badges: award?.badges.length ?? 0, points: award?.points ?? 0,
      };
    }

    frame.pickupCursor = score.track.cursor;
    frame.ringsM = mainM;
    frame.rings = score.rings;
    frame.charges = score.boost.charges;
    frame.boostActive = score.boost.active(rideS);

    frame.mode = session.camMode;
    frame.intro = countdown.intro;
    frame.orbit = phase === "paused" || phase === "finish";
    frame.calm = settings.calmCamera;
    frame.names = settings.riderNames;
    frame.volume = settings.fxVolume;
    return frame;
  }
}

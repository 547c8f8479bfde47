import { momentColours } from "../../world/effects/particles/palettes";
import type { ForkHint, RoutePath } from "../../world/records";
import { courseKey, lapCourseKey } from "../../world/routes/catalog";
import { AmongFriends } from "../online/amongFriends";
import { EventRanking } from "../online/eventRanking";
import { socialPeers } from "../online/neighbours";
import { OnlineRiders } from "../online/onlineRiders";
import { RideTalk } from "../online/rideTalk";
import type { PackEvent } from "../pack/packDirector";
import { PackNews } from "../pack/packNews";
import { RideTraffic } from "../traffic/rideTraffic";
import { companions, ghostRiders } from "./companions";
import { OwnRide } from "./ownRide";
import type { RideContext } from "./rideContext";
import { RideCourse } from "./rideCourse";
import { RideField } from "./rideField";
import type { SegmentRace } from "./ridePorts";
import { screenPlace } from "./riderPlace";
import { RideScore } from "./rideScore";
import { RoadFeel } from "./roadFeel";
import { ShownRide } from "./shownRide";
import type { LoadedWorld, StageParts } from "./stageParts";

/** What riders feel and see when they take something. */
const takenLooks = {
  ring: { vibMs: 90, colour: momentColours.pickup },
  boost: { vibMs: 260, colour: momentColours.boost },
} as const;

/** Everybody in the world of one ride, moved on by the session frame by frame. */
export class RideStage implements StageParts {
  readonly own: OwnRide;
  readonly course: RideCourse;
  readonly score: RideScore;
  readonly field: RideField;
  readonly traffic: RideTraffic;
  readonly online: OnlineRiders;
  readonly talk: RideTalk;
  /** Who has arrived in an event. */
  readonly ranking: EventRanking;
  readonly segments: SegmentRace;
  readonly sideRoads: readonly RoutePath[];
  readonly shown: ShownRide;
  readonly friends = new AmongFriends(this);
  readonly feel = new RoadFeel(this);
  readonly #main: RoutePath;
  readonly #news = new PackNews();
  /** Whether the rider was on the main road in the step before. */
  #wasOnMain = true;

  constructor(
    readonly session: RideContext,
    readonly world: LoadedWorld,
  ) {
    const {
      opts,
      parts: { hub, recorder, ports },
      vibrate,
    } = session;
    const { layout, view, guide, level, ghostRide } = world;
    const route = (this.#main = layout.route);
    this.sideRoads = layout.links.filter(({ junction }) => junction >= 0).map((link) => link.route);
    this.own = new OwnRide(hub, vibrate);
    this.course = new RideCourse({
      route,
      laps: opts.laps,
      guide,
      onFocus: (focus) => view.setFocusRoute(focus),
      onGuide: (lateralM) => this.own.steer.guideTo(lateralM),
      onSideRoad: () => {
        if (recorder.active) recorder.routeId = `${lapCourseKey(opts.def, opts.laps)}-kurz`;
      },
    });
    this.score = new RideScore(opts.collect, this.course.totalM, route.length);

    this.shown = new ShownRide(this);
    this.segments = ports.createSegments(courseKey(opts.def), this.shown.effects.marks, route, !opts.event?.together);

    const { totalM } = this.course;
    this.field = new RideField(view, route, opts.def.seed);
    this.field.join({ rider: this.own.rider, look: ports.ownLook() });
    for (const rider of ghostRiders(ghostRide, totalM)) this.field.join(rider);
    for (const rider of companions(opts.bots, {
      entry: opts.def,
      route,
      totalM,
      settings: hub.settings,
      event: opts.event,
    }))
      this.field.join(rider);
    this.traffic = session.own(new RideTraffic({ layout, view, level, vibrate, toast: session.toast }));
    for (const guest of this.traffic.guests) this.field.join(guest);
    const { settings } = hub;
    this.ranking = new EventRanking(session.onRanking);
    const hear = (id: string, said: { greet: 0 | 1 } | { say: number }) =>
      session.tellNote({ dir: "in", name: this.online.nameOf(id), count: 1, peer: `net:${id}`, ...said });
    this.online = session.own(
      new OnlineRiders({
        layout,
        room: opts.event?.id ?? courseKey(opts.def),
        settings,
        joinRoom: settings.online ? ports.joinRoom : () => null,
        field: this.field,
        isEvent: opts.event !== undefined,
        news: {
          onReturn: (formerId, id) => this.segments.rename(formerId, id),
          onResults: (rows) => this.ranking.set(rows, this.online.ownIds),
          onRefused: session.cancelEvent,
          onGreet: (id, greet) => hear(id, { greet }),
          onSay: (id, say) => hear(id, { say }),
        },
      }),
    );
    this.talk = new RideTalk({
      online: this.online,
      isEvent: opts.event !== undefined,
      peers: () => socialPeers(this),
      toast: session.toast,
      onNote: session.tellNote,
    });
    recorder.gradeSource = () => this.course.lapRoute.gradeAt(this.course.lapM);
    recorder.positionSource = () => this.course.lapRoute.pointAt(this.course.lapM);
    recorder.marksSource = () => this.segments.ridden();
    recorder.riddenSource = () => ({
      timeS: session.rideS - this.course.beyondS,
      distanceM: this.own.riddenM,
      speedMs: hub.live.speedMs * this.friends.pull,
    });
  }

  get lap(): number {
    return this.#main.loop ? this.course.lapNo + 1 : 1;
  }
  get laps(): number {
    return this.#main.loop ? this.session.opts.laps : 1;
  }

  /** Place above a rider's head, in shares of the picture; null for somebody out of it. */
  screenOf(riderId: string): { x: number; y: number } | null {
    return screenPlace(this.field.snaps.get(riderId), this.#main, this.world.view.camera);
  }

  forkHint(): ForkHint | null {
    return this.session.phase === "ride" ? this.course.hint(this.own.lateralM) : null;
  }

  /**
   * One step of a countdown: the trainer simulates the first climb already, and the speed stays as it was before, 0 at
   * the start.
   */
  wait(): void {
    this.session.parts.hub.setSpeed(this.own.speedMs);
    this.feel.tellTrainer();
    this.own.snapshot.speedMs = 0;
    this.own.snapshot.cadenceRpm = this.session.parts.hub.live.cadenceRpm;
  }

  /** One step in the saddle. Returns whether the distance is done. */
  ride(stepS: number): boolean {
    const {
      course,
      own,
      field,
      session: { rideS, wallS },
    } = this;
    const wasOffMain = course.mainOverLaps() === null;
    this.friends.keepTogether(stepS);
    const { pull } = this.friends;
    own.easeSpeed(stepS, pull);
    const isDone = course.advance(own.speedMs * pull, stepS);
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
    this.feel.tellTrainer();
    return isDone;
  }

  /** One step after the line: the rider rolls out, and the others ride on to theirs. */
  rollOut(stepS: number, clockS: number): void {
    const { own, field } = this;
    const fromM = own.snapshot.distM;
    own.rollOut(stepS, this.#main.loop ? Infinity : this.course.totalM, field.freeAheadM(own.snapshot));
    this.traffic.rollOut(stepS, own.snapshot.distM - fromM, own.lateralM);
    field.rollOut(stepS, clockS, own.snapshot.path ? null : own.snapshot.distM);
    this.#watchFinishers(stepS, clockS);
  }

  #watchFinishers(stepS: number, clockS: number): void {
    const {
      opts: { event },
      clock,
    } = this.session;
    if (event) this.ranking.watch(this.field.bots, stepS, clock.timeS(clockS), clock.late, this.course.totalM);
  }

  /**
   * Called after each step, in every phase. Moves the rider's body and bike, and while riding times everybody over the
   * marks.
   */
  move(stepS: number): void {
    const {
      session: { phase, rideS },
      own,
      course,
      field,
    } = this;
    const isRiding = phase === "ride";
    own.animate(stepS, this.#main, isRiding);
    this.friends.makeRoom(stepS);
    if (!isRiding) return;
    const mainM = course.mainOverLaps();
    // Whoever turns off has ridden as far as the exit, where a mark may end.
    this.segments.update(rideS, field.racers(mainM ?? (this.#wasOnMain ? course.exitOverLaps() : null)));
    this.segments.update(rideS, this.online.racers());
    this.#wasOnMain = mainM !== null;
  }

  #writeSelf(mainM: number | null): void {
    const {
      own: { snapshot, speedMs, lateralM },
      course,
      session: {
        parts: { hub },
      },
    } = this;
    snapshot.path = course.isOffMain ? course.lapRoute : undefined;
    snapshot.distM = course.isOffMain ? course.lapM : (mainM ?? course.lapM);
    snapshot.speedMs = speedMs;
    snapshot.lateralM = lateralM;
    snapshot.cadenceRpm = hub.live.cadenceRpm;
    snapshot.powerW = hub.live.powerW;
  }

  #passPickups(toM: number): void {
    const {
      score,
      course,
      own,
      session,
      world: { view },
    } = this;
    const fromM = course.profM;
    course.profM = toM;
    for (const pickup of score.track.pass(fromM, toM, own.lateralM)) {
      const { vibMs, colour } = takenLooks[pickup.kind];
      session.vibrate(vibMs);
      view.burstAt(pickup.distM, pickup.latM, colour);
      score.collect(pickup, course.distM, session.rideS, session.wallS, session.toast);
    }
  }

  #tell(event: PackEvent): void {
    const {
      session,
      shown: { effects },
    } = this;
    const { type, name } = event;
    if (type === "overtake" && effects.overtake(name)) return;
    if (type === "overtaken") effects.overtaken();
    const text = this.#news.tell(event, session.rideS);
    if (text !== null) session.toast(text);
  }
}

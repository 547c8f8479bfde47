import { Disposer } from "../../core/disposer";
import { Emitter } from "../../core/emitter";
import type { RideMoment } from "../../core/feedback/rideMoment";
import type { GroupResultRow } from "../../core/groupResults";
import { steerButtons, type ControllerAction } from "../../core/records";
import { trainerHub } from "../../core/trainerHub";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import type { BotResult } from "../../online/groups/event/eventResults";
import type { Fellow } from "../../online/groups/event/fellows";
import { RecordedRide } from "../../training/record/recordedRide";
import { rideRecorder } from "../../training/record/rideRecorder";
import type { CameraMode, RidePhase } from "../../world/records";
import { lapCourseKey } from "../../world/routes/catalog";
import type { PictureArea } from "../../world/view/camera/pictureShift";
import type { RideHudState } from "../hud/hudState";
import type { SocialNote } from "../online/greetingRules";
import { rideHistory } from "./bestRides";
import { Countdown } from "./countdown";
import type { ErgToggle } from "./ergToggle";
import { EventClock } from "./eventClock";
import type { FinishRecord } from "./finishRecord";
import { finishRide } from "./finishRide";
import { FrameLoop } from "./frameLoop";
import { hudState } from "./hudRecord";
import { loadRide } from "./loadRide";
import type { RideContext, RideOptions, RideParts } from "./rideContext";
import { ridePage } from "./ridePage";
import { RiderActions } from "./riderActions";
import type { RideStage } from "./rideStage";
import type { RideToast, ToastKind } from "./rideToast";
import { RideVibration } from "./rideVibration";
import { TargetSender } from "./trainerTarget";

const hudEveryS = 0.2;
/** Longest step in which the world moves. Longer ones would carry riders past bends, rings and each other. */
const longestStepS = 0.1;
/**
 * Most seconds that one frame takes off the countdown, so that 3, 2 and 1 are each seen on slow machines. A common
 * start has its own clock.
 */
const longestCountS = 1;

/** One ride through the world, from the route card to the finish card. */
export class RideSession implements RideContext {
  phase: RidePhase = "loading";
  finish: FinishRecord | null = null;
  onPhase: (phase: RidePhase) => void = () => {};
  onHud: (hud: RideHudState) => void = () => {};
  onToast: (toast: RideToast) => void = () => {};
  onMoment: (moment: RideMoment) => void = () => {};
  onResults: (results: readonly GroupResultRow[]) => void = () => {};
  /** Greetings and phrases, from others and from the rider. */
  readonly onNote = new Emitter<SocialNote>();

  readonly clock: EventClock;
  readonly countdown = new Countdown();
  readonly sender: TargetSender;
  readonly parts: RideParts;
  /** Seconds since the first frame, in every phase. */
  wallS = 0;
  /** Seconds since the start, pauses left out. */
  rideS = 0;
  disposed = false;
  isCovered = false;
  /** Everything in the world, undefined until it is built. */
  stage: RideStage | undefined;
  readonly #owned = new Disposer();
  readonly #recorded: RecordedRide;
  readonly #actions = new RiderActions(this);
  readonly #vibration: RideVibration;
  readonly #loop: FrameLoop;
  #hudS = 0;
  #toastId = 0;
  #finishedAtS = 0;
  /**
   * Seconds from the end of the current step to the end of its frame. The race clock has to take them off the present
   * time, which is that of the frame's end.
   */
  #aheadS = 0;

  constructor(
    readonly host: HTMLElement,
    readonly opts: RideOptions,
    parts: Pick<RideParts, "ports"> & Partial<RideParts>,
  ) {
    this.parts = { hub: trainerHub, recorder: rideRecorder, page: ridePage, history: rideHistory, ...parts };
    const { hub, recorder, page } = this.parts;
    this.clock = new EventClock(
      opts.event,
      () => page.wallMs() - 1000 * this.#aheadS + (this.stage?.online.clockOffsetMs ?? opts.event?.offsetMs ?? 0),
    );
    this.sender = new TargetSender((target) => hub.setTarget(target), page.steadyMs);
    this.#vibration = new RideVibration((ms) => void hub.vibrateAll(ms), page.steadyMs);
    this.#loop = new FrameLoop(page, (frameS, passedS) => this.#frame(frameS, passedS));

    const { def, laps, event } = opts;
    this.#recorded = this.own(
      new RecordedRide(
        {
          kind: "world",
          title: event?.title ?? def.name(),
          routeId: lapCourseKey(def, laps) + (event?.together ? "-gruppe" : ""),
        },
        { recorder, setTarget: (target) => this.sender.send(target, true) },
      ),
    );
    this.#owned.defer(page.onVisibility(() => this.#onVisibility()));
    this.#owned.defer(
      hub.onButton.on(({ button, down, side }) => {
        const dir = steerButtons[button];
        if (dir && button !== "paddleL" && button !== "paddleR") this.steerKey(`${side}:${button}`, dir, down);
      }),
    );
    this.#owned.defer(() => this.#loop.stop());
  }

  /** Resolves when the countdown has begun, or when the rider has left meanwhile. */
  async load(progress: (share: number) => void): Promise<void> {
    this.stage = await loadRide(this, progress);
    if (!this.stage) return;
    this.setPhase("countdown");
    if (this.clock.isOff) this.pause();
    this.#loop.start();
  }

  setPhase(phase: RidePhase): void {
    this.phase = phase;
    this.onPhase(phase);
  }

  readonly tellNote = (note: SocialNote): void => this.onNote.emit(note);
  readonly onRanking = (results: readonly GroupResultRow[]): void => this.onResults(results);

  readonly toast = (text: string, kind: ToastKind = "info"): void => {
    this.onToast({ id: ++this.#toastId, text, kind });
  };

  /**
   * Called when the common ride doesn't exist any more. Whoever waits at the line decides what comes next; on the road,
   * riders ride on.
   */
  readonly cancelEvent = (): void => {
    this.clock.cancel();
    if (this.clock.isOff) this.pause();
    this.toast(translate("Event ist nicht mehr offen"));
  };

  /** Lets the controllers vibrate with the next frame. */
  readonly vibrate = (ms: number): void => this.#vibration.ask(ms);

  pause(): void {
    if (this.phase !== "ride" && this.phase !== "countdown") return;
    this.#recorded.pause();
    this.stage?.own.steer.release();
    this.setPhase("paused");
  }

  resume(): void {
    if (this.phase !== "paused") return;
    if (this.clock.isOff) this.#rideAlone();
    this.countdown.resume();
    this.setPhase("countdown");
    this.#loop.start();
  }

  endEarly(): void {
    if (this.phase !== "loading" && this.phase !== "finish") this.#end(true);
  }

  /** Seconds of the ride that would be lost without storing it. */
  get recordedS(): number {
    const { active, elapsedS } = this.parts.recorder;
    return active ? elapsedS : 0;
  }

  /** Discards the ride. */
  quit(): void {
    this.#recorded.drop();
  }

  /** Frees `thing` with the session, or at once when that is over. */
  own<T extends { dispose(): void }>(thing: T): T {
    return this.#owned.own(thing);
  }

  dispose(): void {
    this.disposed = true;
    this.#owned.dispose();
  }

  // `RiderActions` decides what presses mean.
  action(action: ControllerAction): boolean {
    return this.#actions.take(action);
  }
  greet(kind: 0 | 1 = 0): void {
    this.#actions.greet(kind);
  }
  say(phrase: number): void {
    this.#actions.say(phrase);
  }
  shiftGear(by: 1 | -1): void {
    this.#actions.shiftGear(by);
  }
  steerKey(id: string, dir: -1 | 1, down: boolean): void {
    this.#actions.steerKey(id, dir, down);
  }
  forkPick(dir: -1 | 0 | 1, isCard = false): boolean {
    return this.#actions.forkPick(dir, isCard);
  }
  cycleView(): void {
    this.#actions.cycleView();
  }
  toggleErg(): void {
    this.#actions.toggleErg();
  }
  stepErg(byW: number): void {
    this.#actions.stepErg(byW);
  }
  get camMode(): CameraMode {
    return this.#actions.camMode;
  }
  get erg(): ErgToggle {
    return this.#actions.erg;
  }
  get ergAllowed(): boolean {
    return this.#actions.ergAllowed;
  }
  get ergWatts(): number | null {
    return this.erg.on ? this.erg.watts : null;
  }

  /** Place above a rider's head, in shares of the picture; null for somebody out of it. */
  screenOf(riderId: string): { x: number; y: number } | null {
    return this.stage?.screenOf(riderId) ?? null;
  }

  /** Friends who were in sight on the way. */
  get fellows(): readonly Fellow[] {
    return this.stage?.online.fellows ?? [];
  }
  /** Computer riders who have finished an event. */
  get botResults(): readonly BotResult[] {
    return this.stage?.ranking.bots ?? [];
  }
  /** How many computer riders take part. */
  get companions(): number {
    return this.stage?.field.bots.length ?? 0;
  }
  /** Every id that may stand for the rider in a list of results. */
  get ownIds(): ReadonlySet<string> {
    return new Set([...(this.stage?.online.ownIds ?? []), "self"]);
  }

  /** Sets the part of the picture that the panels leave free. */
  showIn(area: PictureArea): void {
    this.stage?.world.view.showIn(area);
  }

  /** Stops drawing the world while something stands over all of it. */
  cover(isCovered: boolean): void {
    this.isCovered = isCovered;
  }

  #onVisibility(): void {
    if (this.parts.page.isHidden()) {
      this.pause();
      this.#loop.stop();
    } else if (this.phase !== "loading") {
      // Before the countdown there is only half a world to draw.
      this.#loop.start();
    }
  }

  /** A long frame is ridden in several steps, and drawn once. */
  #frame(frameS: number, passedS: number): void {
    const { stage } = this;
    if (!stage) return;
    const movedS = this.phase === "countdown" && !this.countdown.isAhead ? Math.min(frameS, longestCountS) : frameS;
    const steps = Math.max(1, Math.ceil(movedS / longestStepS));
    const stepS = movedS / steps;
    for (let i = 1; i <= steps; i++) {
      this.#aheadS = (steps - i) * stepS;
      this.#step(stage, stepS);
      if (i < steps) stage.shown.follow(stepS);
    }
    // Takes the time that has really passed: where every frame takes long, others would lose sight of somebody who is
    // there.
    stage.friends.tell(passedS);
    stage.shown.draw(stepS);
    this.#vibration.update();
    this.#hudS += passedS;
    if (this.#hudS >= hudEveryS) this.refreshHud();
  }

  #step(stage: RideStage, stepS: number): void {
    this.wallS += stepS;
    stage.online.update(stepS, stage.course.lapM);
    if (this.phase === "countdown") {
      const begins = this.countdown.update(stepS, this.clock.waitS());
      stage.wait();
      if (begins) this.#go();
    } else if (this.phase === "ride") {
      this.rideS += stepS;
      if (stage.ride(stepS)) this.#end(false);
    } else if (this.phase === "finish") {
      stage.rollOut(stepS, this.rideS + this.wallS - this.#finishedAtS);
    }
    stage.move(stepS);
  }

  readonly refreshHud = (): void => {
    this.#hudS = 0;
    const { stage } = this;
    if (!stage) return;
    const hud = hudState(stage);
    stage.shown.showHud(hud);
    this.onHud(hud);
  };

  #go(): void {
    const { event } = this.opts;
    this.#recorded.ride();
    this.countdown.intro = 1;
    this.stage?.own.start();
    this.setPhase("ride");
    this.toast(translate("Los!"));
    if (!event || this.clock.started) return;
    this.clock.go();
    if (!event.wkg || this.clock.isAlone) return;
    const [a, b] = event.wkg.map((wkg) => formatNumber(wkg, 1));
    this.toast(translateFormat("Tempo der Gruppe: {a} bis {b} W/kg", { a, b }));
  }

  #rideAlone(): void {
    this.clock.rideAlone();
    this.stage?.online.forgetAll();
    // Until the next record, the display would still count down to the common start.
    this.refreshHud();
  }

  #end(early: boolean): void {
    this.stage?.own.steer.letGo();
    this.#finishedAtS = this.wallS;
    this.finish = this.stage ? finishRide(this.stage, this.#recorded, early) : null;
    if (this.finish?.event) this.#tellFinish(this.finish.timeS, this.finish.event.late);
    // Beyond the line, riders stay to see the others arrive.
    if (early) this.stage?.online.leaveRoom();
    this.vibrate(500);
    // Renews the display at once, so that it doesn't lag behind the result.
    this.#hudS = hudEveryS;
    this.setPhase("finish");
  }

  #tellFinish(timeS: number, late: boolean): void {
    const { online, ranking } = this.stage!;
    const { token } = this.opts.event!;
    ranking.addSelf(this.parts.hub.settings.riderName, timeS, late);
    if (token !== undefined) online.finish(timeS, token, late);
  }
}

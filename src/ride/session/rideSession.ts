import { Disposer } from "../../core/disposer";
import { Emitter } from "../../core/emitter";
import { cleanRiderName, sortGroupResults, type GroupResultRow } from "../../core/groupResults";
import { roundTo } from "../../core/numbers";
import { steerButtons, type ControllerAction } from "../../core/records";
import { trainerHub } from "../../core/trainerHub";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { RecordedRide } from "../../training/record/recordedRide";
import { rideRecorder } from "../../training/record/rideRecorder";
import type { CameraMode, RidePhase } from "../../world/records";
import { lapCourseKey } from "../../world/routes/catalog";
import type { PictureArea } from "../../world/view/camera/pictureShift";
import type { BotResult } from "../../online/groups/event/eventResults";
import type { Fellow } from "../../online/groups/event/fellows";
import type { RideHudState } from "../hud/hudState";
import type { SocialNote } from "../online/greetingRules";
import { TapPicker } from "../steering/steerInputs";
import { rideHistory } from "./bestRides";
import { Countdown } from "./countdown";
import { ErgToggle } from "./ergToggle";
import { EventClock } from "./eventClock";
import type { FinishRecord } from "./finishRecord";
import { finishRide } from "./finishRide";
import { FrameLoop } from "./frameLoop";
import { loadRide } from "./loadRide";
import { hudState } from "./hudRecord";
import type { RideContext, RideOptions, RideParts } from "./rideContext";
import type { RideMoment } from "../../core/feedback/rideMoment";
import { VibrationThrottle } from "../../core/feedback/vibrationThrottle";
import { ridePage } from "./ridePage";
import type { RideStage } from "./rideStage";
import type { RideToast, ToastKind } from "./rideToast";
import { TargetSender } from "./trainerTarget";
import { loadViewMode, nextViewMode, saveViewMode, viewModeLabels } from "./viewMode";

const hudEveryS = 0.2;
/** Longer ones would carry riders past bends, rings and each other. */
const longestStepS = 0.1;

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

  readonly erg = new ErgToggle();
  readonly clock: EventClock;
  readonly countdown = new Countdown();
  readonly sender: TargetSender;
  readonly parts: RideParts;
  camMode: CameraMode = loadViewMode();
  /** Seconds since the first frame, in every phase. */
  wallS = 0;
  /** Seconds in the saddle. */
  rideS = 0;
  disposed = false;
  /** Everything in the world; there once it is built. */
  stage: RideStage | undefined;
  readonly #owned = new Disposer();
  readonly #recorded: RecordedRide;
  readonly #taps = new TapPicker();
  readonly #vibrations = new VibrationThrottle();
  readonly #loop: FrameLoop;
  #hudS = 0;
  #toastId = 0;
  #vibrationMs = 0;
  #finishedAtS = 0;
  /** From the end of the step that is being ridden to that of its frame: the race clock reads the present, which is the latter. */
  #aheadS = 0;

  constructor(readonly host: HTMLElement, readonly opts: RideOptions, parts: Pick<RideParts, "ports"> & Partial<RideParts>) {
    this.parts = { hub: trainerHub, recorder: rideRecorder, page: ridePage, history: rideHistory, ...parts };
    const { hub, recorder, page } = this.parts;
    this.clock = new EventClock(opts.event, () => page.wallMs() - 1000 * this.#aheadS + (this.stage?.online.clockOffsetMs ?? opts.event?.offsetMs ?? 0));
    this.sender = new TargetSender((target) => hub.setTarget(target), page.steadyMs);
    this.#loop = new FrameLoop(page, (frameS, passedS) => this.#frame(frameS, passedS));

    const { def, laps, event } = opts;
    this.#recorded = this.own(new RecordedRide(
      { kind: "world", title: event?.title ?? def.name(), routeId: lapCourseKey(def, laps) + (event?.together ? "-gruppe" : "") },
      { recorder, setTarget: (target) => this.sender.send(target, true) },
    ));
    this.#owned.defer(page.onVisibility(() => this.#onVisibility()));
    this.#owned.defer(hub.onButton.on(({ button, down, side }) => {
      const dir = steerButtons[button];
      if (dir && button !== "paddleL" && button !== "paddleR") this.steerKey(`${side}:${button}`, dir, down);
    }));
    this.#owned.defer(() => this.#loop.stop());
  }

  /** Resolves when the countdown has begun, or when the rider has left meanwhile. */
  async load(progress: (share: number) => void): Promise<void> {
    this.stage = await loadRide(this, progress);
    if (!this.stage) return;
    this.setPhase("countdown");
    this.#loop.start();
  }

  setPhase(phase: RidePhase): void {
    this.phase = phase;
    this.onPhase(phase);
  }

  readonly tellNote = (note: SocialNote): void => this.onNote.emit(note);
  readonly onRanking = (results: readonly GroupResultRow[]): void => this.onResults(results);

  toast = (text: string, kind: ToastKind = "info"): void => {
    this.onToast({ id: ++this.#toastId, text, kind });
  };

  /** With the next picture. Of all that is asked for until then, the longest counts. */
  vibrate = (ms: number): void => {
    this.#vibrationMs = Math.max(this.#vibrationMs, ms);
  };

  pause(): void {
    if (this.phase !== "ride" && this.phase !== "countdown") return;
    this.#recorded.pause();
    this.stage?.own.steer.release();
    this.setPhase("paused");
  }

  resume(): void {
    if (this.phase !== "paused") return;
    this.countdown.resume();
    this.setPhase("countdown");
    this.#loop.start();
  }

  endEarly(): void {
    if (this.phase !== "loading" && this.phase !== "finish") this.#end(true);
  }

  /** What would be lost without storing it. */
  get recordedS(): number {
    const { active, elapsedS } = this.parts.recorder;
    return active ? elapsedS : 0;
  }

  /** Discards the ride. */
  quit(): void { this.#recorded.drop(); }

  /** Frees it with the session, or at once when that is over. */
  own<T extends { dispose(): void }>(thing: T): T {
    return this.#owned.own(thing);
  }

  dispose(): void {
    this.disposed = true;
    this.#owned.dispose();
  }

  /** What a button means in a world alone; pausing is the same in every ride. Returns whether it meant something. */
  action(action: ControllerAction): boolean {
    if (action === "view" && ["countdown", "ride", "finish"].includes(this.phase)) this.cycleView();
    else if (action === "special" && this.phase === "ride") this.#boost();
    else return false;
    return true;
  }

  greet(kind: 0 | 1 = 0): void {
    if (this.phase === "ride") this.stage?.talk.greet(this.wallS, kind);
    else if (this.phase === "countdown") this.toast(translate("Grüßen geht ab dem Start"));
  }

  /** One of the phrases that everybody's program knows. */
  say(phrase: number): void {
    if (this.phase !== "ride" && this.phase !== "countdown") return;
    this.stage?.talk.say(this.wallS, phrase);
    if (this.opts.event && this.stage?.online.count === 0) this.toast(translate("Noch niemand sonst da"));
  }

  /** Above a rider's head, in shares of the picture; null for somebody out of it. */
  screenOf(riderId: string): { x: number; y: number } | null { return this.stage?.screenOf(riderId) ?? null; }

  /** Who was in sight on the way. */
  get fellows(): readonly Fellow[] { return this.stage?.online.fellows ?? []; }
  /** Computer riders who have finished an event. */
  get botResults(): readonly BotResult[] { return this.stage?.ranking.bots ?? []; }
  /** All that stand for the rider in a list of results. */
  get ownIds(): ReadonlySet<string> { return new Set([...this.stage?.online.ownIds ?? [], "self"]); }

  shiftGear(by: 1 | -1): void {
    if (this.phase === "ride" || this.phase === "countdown") this.parts.hub.shift(by);
  }

  steerKey(id: string, dir: -1 | 1, down: boolean): void {
    const { stage } = this;
    if (!stage) return;
    const isForkAhead = stage.forkHint() !== null;
    const pick = this.#taps.press(id, dir, down, this.parts.page.steadyMs() / 1000, isForkAhead);
    if (pick) this.forkPick(pick);
    // A tap that picks a way leaves the bike in its line; whoever holds the key steers.
    stage.own.steer.press(id, dir, down, this.phase === "ride" && !isForkAhead);
  }

  /** By a press, or by a card of the display. Returns whether there was a fork to choose at. */
  forkPick(dir: -1 | 0 | 1, isCard = false): boolean {
    const { stage } = this;
    if (this.phase !== "ride" || !stage?.course.pick(dir, stage.own.lateralM, isCard)) return false;
    this.#refreshHud();
    return true;
  }

  cycleView(): void {
    this.camMode = nextViewMode(this.camMode);
    saveViewMode(this.camMode);
    this.toast(translate(viewModeLabels[this.camMode]));
    this.#refreshHud();
  }

  /** What the panels leave free of the picture. */
  showIn(area: PictureArea): void {
    this.stage?.world.view.showIn(area);
  }

  /** Races are ridden on the road as it is. */
  get ergAllowed(): boolean { return !this.opts.event; }
  get ergWatts(): number | null { return this.erg.on ? this.erg.watts : null; }

  toggleErg(): void {
    if (!this.ergAllowed || this.phase === "loading" || this.phase === "finish") return;
    const { live, settings: { ftpW, limits } } = this.parts.hub;
    const isOn = this.erg.toggle(live.powerW, ftpW, limits);
    this.toast(isOn ? translateFormat("Feste Leistung: {w} W", { w: this.erg.watts }) : translate("Steigung wieder an"));
    this.#sendErg();
  }

  stepErg(byW: number): void {
    if (!this.erg.on) return;
    this.erg.step(byW, this.parts.hub.settings.limits);
    this.#sendErg();
  }

  #sendErg(): void {
    if (this.phase === "ride" || this.phase === "countdown") this.stage?.feel.tellTrainer(true);
    this.#refreshHud();
  }

  #boost(): void {
    const { stage } = this;
    if (!stage?.score.collects) return;
    if (stage.score.boost.trigger(this.rideS)) {
      this.vibrate(200);
      this.toast(translate("Windschatten!"), "boost");
      stage.feel.tellTrainer(true);
    } else if (!stage.score.boost.active(this.rideS)) {
      this.toast(translate("Kein Windschatten geladen"));
    }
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
    const steps = Math.max(1, Math.ceil(frameS / longestStepS));
    const stepS = frameS / steps;
    for (let i = 1; i <= steps; i++) {
      this.#aheadS = (steps - i) * stepS;
      this.#step(stage, stepS);
      if (i < steps) stage.shown.follow(stepS);
    }
    // Where every picture takes long, others would lose sight of somebody who is there.
    stage.friends.tell(passedS);
    stage.shown.draw(stepS);
    this.#vibrate();
    this.#hudS += frameS;
    if (this.#hudS >= hudEveryS) this.#refreshHud();
  }

  #vibrate(): void {
    const ms = this.#vibrations.take(this.#vibrationMs, this.parts.page.steadyMs());
    // After a shorter one it waits: a greeting or the rumble of the verge never swallows a finish.
    if (ms === 0 && this.#vibrationMs > this.#vibrations.lastMs) return;
    this.#vibrationMs = 0;
    if (ms > 0) void this.parts.hub.vibrateAll(ms);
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

  #refreshHud(): void {
    this.#hudS = 0;
    const { stage } = this;
    if (!stage) return;
    const hud = hudState(stage);
    stage.shown.showHud(hud);
    this.onHud(hud);
  }

  #go(): void {
    const { event } = this.opts;
    this.#recorded.ride();
    this.countdown.intro = 1;
    this.stage?.own.start();
    this.setPhase("ride");
    this.toast(translate("Los!"));
    if (!event || this.clock.started) return;
    this.clock.go();
    if (!event.wkg) return;
    const [a, b] = event.wkg.map((wkg) => formatNumber(wkg, 1));
    this.toast(translateFormat("Tempo der Gruppe: {a} bis {b} W/kg", { a, b }));
  }

  #end(early: boolean): void {
    this.stage?.own.steer.letGo();
    this.#finishedAtS = this.wallS;
    this.finish = this.stage ? finishRide(this.stage, this.#recorded, early) : null;
    if (this.finish?.event) this.#tellFinish(this.finish.timeS, this.finish.event);
    // Beyond the line, riders stay to see the others arrive.
    if (early) this.stage?.online.leaveRoom();
    this.vibrate(500);
    this.setPhase("finish");
  }

  /** Without a connection, nobody else ranks the rider. */
  #tellFinish(timeS: number, { late, offline }: NonNullable<FinishRecord["event"]>): void {
    const { online, ranking } = this.stage!;
    const { token } = this.opts.event!;
    if (token !== undefined) online.finish(timeS, token, late);
    if (!offline) return;
    const name = cleanRiderName(this.parts.hub.settings.riderName || translate("Du"));
    ranking.set(sortGroupResults([...ranking.results.filter(([id]) => id !== "self"), ["self", name, roundTo(timeS, 0.001), late ? 1 : 0]]));
  }
}

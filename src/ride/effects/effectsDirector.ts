import type { BikeSoundInput } from "../../audio/bike/ridingNoise";
import { Disposer } from "../../core/disposer";
import { FeedbackCooldown } from "../../core/feedback/feedbackCooldown";
import { feedbackStyle } from "../../core/feedback/feedbackStyle";
import { fxLevelStore } from "../../core/feedback/fxLevel";
import { rideEvents } from "../../core/rideEvents";
import type { CourseMark, FxFrameState } from "../../world/records";
import { courseKey } from "../../world/routes/catalog";
import { detectCourseMarks } from "../../world/routes/courseMarks";
import { roadHalfWidthM } from "../../world/routes/roadProfile";
import { attempt } from "../../world/view/move";
import type { EffectsParts, RideEffects } from "../session/ridePorts";
import { groundOf } from "./bikeGround";
import { silentBike, type BikeSound } from "./bikeSound";
import { eggSpots } from "./eggSpots";
import type { Happening } from "./happenings";
import { countsForLapBest, storedLapBest, storeLapBest } from "./lapBests";
import { PassedRiders } from "./passedRiders";
import { type MomentText, type Reaction, reactions } from "./reactions";
import { RideWatch } from "./rideWatch";
import { SceneFx } from "./sceneFx";

const prepareAfterMs = 400;

/** Turns what happens in a ride into moments, events, vibration, sound and celebrations in its world. */
export class EffectsDirector implements RideEffects {
  readonly marks: readonly CourseMark[];
  readonly #owned = new Disposer();
  readonly #course: string;
  readonly #watch: RideWatch;
  readonly #ground;
  readonly #cooldown = new FeedbackCooldown();
  readonly #passed = new PassedRiders();
  readonly #bike: BikeSound;
  readonly #rolling: BikeSoundInput = {
    speedMs: 0,
    cadenceRpm: 0,
    powerW: 0,
    draft: 0,
    surface: "asphalt",
    deck: false,
    tunnel: false,
    volume: 0,
    rolling: false,
  };
  /** Effects in the 3D world, null where nothing is drawn. */
  #scene: SceneFx | null = null;
  #momentId = 0;
  #timeS = 0;

  constructor(
    private readonly parts: EffectsParts,
    makeBike: () => BikeSound = () => silentBike,
  ) {
    const { layout, scene, camera, quality, volume, isFair } = parts;
    const { route, def } = layout;
    const marks = (this.marks = detectCourseMarks(route));
    this.#course = courseKey(def);
    this.#ground = groundOf(layout);
    this.#watch = new RideWatch(
      { route, marks, eggs: eggSpots(layout), bestLapS: storedLapBest(this.#course), isFair },
      (happened) => this.#react(happened),
    );
    this.#bike = volume > 0 ? this.#owned.own(makeBike()) : silentBike;
    const timer = setTimeout(() => this.#bike.prepare(), prepareAfterMs);
    this.#owned.defer(() => clearTimeout(timer));
    if (quality === 0 && typeof document !== "undefined") this.#lightenPage(document.documentElement);
    if (scene && camera) {
      this.#scene = this.#owned.own(
        new SceneFx({ scene, camera, layout, marks, quality, onRocket: (burstInS) => this.#bike.firework(burstInS) }),
      );
    }
  }

  frame(state: FxFrameState): void {
    this.#timeS = state.time;
    this.#scene?.follow(state);
    this.#watch.frame(state);
    if (state.phase === "ride" && this.#passed.isDue(state.time) && this.#cooldown.ready("overtake", state.time))
      this.#react({ type: "passed", names: this.#passed.take() });
    this.#roll(state);
  }

  overtake(name: string): boolean {
    rideEvents.emit({ kind: "overtake", byMe: true });
    if (fxLevelStore.level === "off") return false;
    this.#passed.add(name, this.#timeS);
    return true;
  }

  overtaken(): void {
    rideEvents.emit({ kind: "overtake", byMe: false });
  }

  dispose(): void {
    this.#owned.dispose();
  }

  /**
   * Marks the page with `fx-lite`, so that what stands over the picture leaves out slow effects. For the lowest
   * graphics quality.
   */
  #lightenPage({ classList }: HTMLElement): void {
    classList.add("fx-lite");
    this.#owned.defer(() => classList.remove("fx-lite"));
  }

  /** Reacts to what has happened. A part that fails costs only itself. */
  #react(happened: Happening): void {
    const {
      event,
      moment,
      isAlwaysFestive,
      sound,
      scene: celebrate,
      sparks,
    } = reactions[happened.type] as Reaction<Happening>;
    if (happened.type === "lap" && countsForLapBest(happened.lap)) storeLapBest(this.#course, happened.lap.timeS);
    attempt(() => {
      if (event) rideEvents.emit(event(happened));
    });
    let strength: number | null = null;
    attempt(() => {
      const text = moment?.(happened);
      if (text) strength = this.#show(text);
    });
    const festive =
      strength ?? (isAlwaysFestive ? feedbackStyle({ kind: "kom" }, fxLevelStore.level, this.parts.quality).world : 0);
    attempt(() => sound?.(this.#bike, happened, festive));
    const scene = this.#scene;
    if (!scene) return;
    attempt(() => sparks?.(scene, happened));
    if (festive > 0) attempt(() => celebrate?.(scene, happened, festive));
  }

  /**
   * Shows a moment. Returns how strongly the world celebrates with it; null when the last moment of its kind was too
   * recent.
   */
  #show({ isKnown, ...text }: MomentText): number | null {
    const {
      parts: { quality, movesLess, vibrate, onKick, onMoment },
    } = this;
    if (!this.#cooldown.allow(text.kind, this.#timeS)) return null;
    const moment = { id: ++this.#momentId, sub: "", ...text };
    const { world, vibMs, kick } = feedbackStyle(moment, fxLevelStore.level, quality, movesLess);
    if (vibMs > 0 && !isKnown) vibrate(vibMs);
    if (kick > 0) onKick(kick);
    onMoment(moment);
    return world;
  }

  /** Updates what goes on all the time: the effects around the rider, and the sound of the bike. */
  #roll(state: FxFrameState): void {
    const { riders, selfId, mainM, phase, dt, draft, cadenceRpm, powerW, volume } = state;
    const self = riders.get(selfId);
    const ground = this.#ground.at(mainM, self !== undefined && Math.abs(self.lateralM) > roadHalfWidthM);
    try {
      this.#scene?.frame(state, ground);
    } catch (error) {
      console.error("Ride goes on without effects", error);
      const failed = this.#scene;
      this.#scene = null;
      attempt(() => failed?.dispose());
    }
    const input = this.#rolling;
    input.speedMs = self?.speedMs ?? 0;
    input.cadenceRpm = cadenceRpm;
    input.powerW = powerW;
    input.draft = draft;
    input.surface = ground.surface;
    input.deck = ground.deck;
    input.tunnel = ground.tunnel;
    input.volume = volume;
    input.rolling = phase === "ride" || phase === "finish";
    this.#bike.update(dt, input);
  }
}

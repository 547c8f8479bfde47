import { Disposer } from "../../core/disposer";
import { translate } from "../../i18n/translate";
import { prefersReducedMotion } from "../../ui/reducedMotion";
import { drawCountdown, goS } from "../kit/countdown";
import { isDarkTheme } from "../kit/darkTheme";
import { isWeakDevice, layoutGrowth, longestFrameS, PixelRatioGovernor } from "../kit/frames";
import { frameDeltaS } from "../kit/numbers";
import type { GameCanvas, GameSession, GameView } from "../records";
import type { StageRun } from "./stageRun";

/**
 * Time in each frame for painting backdrops: at least `leastMs`, and on slow machines the given `share` of their long
 * frames, because painting would take minutes otherwise. Short behind the intro, where other things move too; long
 * before the start, when everybody waits.
 */
const [calmBudget, urgentBudget] = [
  { leastMs: 6, share: 0.25 },
  { leastMs: 40, share: 0.5 },
];

/** Lets a game run and draws it, for as long as its stage is there. */
export class GameFrameLoop {
  readonly #owned = new Disposer();
  readonly #governor: PixelRatioGovernor;
  readonly #view: GameView = {
    w: 1,
    h: 1,
    dpr: 1,
    dark: false,
    time: 0,
    dt: 0,
    aheadS: 0,
    phase: "intro",
    preview: false,
    best: null,
    calm: false,
    device: "buttons",
  };
  /** What the backdrop is painted for. A change makes a new record, because games may keep the old one. */
  #backdrop: GameCanvas = { w: 0, h: 0, dpr: 1, dark: false };
  /** The session that `#backdrop` was chosen for. */
  #backdropOf: GameSession | null = null;
  /** Size of the stage in layout pixels, each `growth` pixels of the page wide. */
  readonly #size = { w: 1, h: 1, growth: 1 };
  #isDark = isDarkTheme();
  #request = 0;
  #lastMs = 0;
  #passedS = 0;
  #frames = 0;
  #skippedS = 0;
  /** Seconds since the last look at the settings, which comes at once and then every second. */
  #lookedS = Infinity;

  /** `stage` gets `data-drawn` once there is something to see. */
  constructor(
    private readonly stage: HTMLElement,
    private readonly canvas: HTMLCanvasElement,
    private readonly run: StageRun,
  ) {
    const { hardwareConcurrency, deviceMemory = 0 } = navigator as Navigator & { deviceMemory?: number };
    this.#governor = new PixelRatioGovernor(isWeakDevice(hardwareConcurrency, deviceMemory));
    const ctx = canvas.getContext("2d", { alpha: false });
    if (!ctx) return;
    const measure = () => {
      const { clientWidth, clientHeight } = stage;
      const growth = layoutGrowth(clientWidth, clientHeight);
      Object.assign(this.#size, {
        w: Math.max(1, clientWidth / growth),
        h: Math.max(1, clientHeight / growth),
        growth,
      });
      stage.style.setProperty("--growth", String(growth));
    };
    const sizes = new ResizeObserver(measure);
    sizes.observe(stage);
    this.#owned.defer(() => sizes.disconnect());
    measure();
    const frame = (nowMs: number) => {
      this.#request = requestAnimationFrame(frame);
      this.#frame(ctx, nowMs);
    };
    this.#request = requestAnimationFrame(frame);
    this.#owned.defer(() => cancelAnimationFrame(this.#request));
  }

  dispose(): void {
    this.#owned.dispose();
  }

  #frame(ctx: CanvasRenderingContext2D, nowMs: number): void {
    const { run } = this;
    const rawMs = nowMs - this.#lastMs;
    const dt = (this.#passedS = frameDeltaS(nowMs, this.#lastMs, longestFrameS(this.#passedS, rawMs / 1000)));
    this.#lastMs = nowMs;
    const beganMs = performance.now();
    this.#lookAround(dt);
    try {
      if (!this.#isPainted(dt)) return;
      run.pass(dt);
      this.#skippedS += dt;
      // While nobody rides, every other frame is enough.
      if (run.rideState !== "riding" && ++this.#frames % 2 === 1) return;
      this.#draw(ctx, this.#skippedS);
      this.#skippedS = 0;
    } catch (error) {
      if (run.phase !== "intro") throw error;
      run.failPreview(error);
      delete this.stage.dataset.drawn;
    }
    if (run.phase === "play") this.#governor.frame(rawMs, performance.now() - beganMs);
  }

  /** Looks for changes of theme, reduced motion and controllers, which riders may make while a game is open. */
  #lookAround(dt: number): void {
    this.#lookedS += dt;
    if (this.#lookedS <= 1) return;
    this.#lookedS = 0;
    this.#isDark = isDarkTheme();
    this.#view.device = this.run.device;
    this.run.setCalm(prefersReducedMotion());
  }

  /**
   * Paints the backdrop and returns whether it is there. Until then, time stands still, and what was drawn last stays:
   * at first, the game's picture.
   */
  #isPainted(dt: number): boolean {
    const { run, canvas } = this;
    if (!run.session) return false;
    const { w, h, growth } = this.#size;
    const surfaceRatio = this.#governor.dpr(devicePixelRatio * growth);
    const backdrop = this.#chooseBackdrop(surfaceRatio);
    const { leastMs, share } = run.rideState === "riding" ? urgentBudget : calmBudget;
    if (!run.session.prepare(backdrop, Math.max(leastMs, 1000 * share * dt))) return false;

    const [width, height] = [Math.round(w * surfaceRatio), Math.round(h * surfaceRatio)];
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
    Object.assign(this.#view, { w, h, dpr: surfaceRatio, dark: backdrop.dark });
    return true;
  }

  /**
   * A run keeps what it began with, even if a phone is turned, night falls or the machine is too slow: to paint it all
   * again would hold up the game, or hide how it ended.
   */
  #chooseBackdrop(dpr: number): GameCanvas {
    const { phase, session, isSettling } = this.run;
    const { w, h } = this.#size;
    const { w: oldW, h: oldH, dpr: oldDpr, dark: wasDark } = this.#backdrop;
    const isKept = oldW > 0 && session === this.#backdropOf && phase !== "intro" && (phase !== "result" || isSettling);
    this.#backdropOf = session;
    if (!isKept && (w !== oldW || h !== oldH || dpr !== oldDpr || this.#isDark !== wasDark))
      this.#backdrop = { w, h, dpr, dark: this.#isDark };
    return this.#backdrop;
  }

  #draw(ctx: CanvasRenderingContext2D, dt: number): void {
    const { run } = this;
    const view = this.#view;
    const { w, h, dpr } = view;
    view.time += dt;
    view.dt = dt;
    view.aheadS = run.aheadS;
    view.phase = run.phase;
    view.best = run.best;
    view.calm = run.calm;
    ctx.setTransform(dpr, 0, 0, dpr, 0, 0);
    run.session?.draw(ctx, view);
    if (run.phase === "countdown") drawCountdown(ctx, w, h, run.countdown, translate("Los!"), run.calm);
    else if (run.phase === "play" && run.goT > 0) drawCountdown(ctx, w, h, run.goT - goS, translate("Los!"), run.calm);
    this.stage.dataset.drawn ??= "";
  }
}

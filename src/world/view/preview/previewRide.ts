import { defaultSettings, type AppSettings } from "../../../core/settings";
import { RenderScaler } from "../../quality/renderScaler";
import type { CameraMode, MotionState, RiderSnapshot, WorldLayout } from "../../records";
import { companionLook, defaultLook } from "../../riders/looks";
import type { MarkArches } from "../../effects/arches/markArches";
import type { WorldProviders } from "../providers";
import { WorldView } from "../worldView";
import { type FreeLook, type Glide, glideOn, lookFreely } from "./freeLook";

export interface Eye {
  mode: CameraMode;
  free: FreeLook | null;
  glide?: Glide;
  intro: number;
  orbit: boolean;
}

/**
 * Somebody else on the road: "9:1.6" is 9 m ahead and 1.6 m right of its middle, "0.5:0:glances" looks to the left,
 * "3:-1.5:towards:glances" comes the other way and looks to the left, "6:1.6:standing" sits as in `hold`.
 */
export interface Companion {
  aheadM: number;
  lateralM: number;
  does: readonly string[];
}

export const companions = (text: string): Companion[] =>
  text
    .split(",")
    .filter(Boolean)
    .map((one) => {
      const [aheadM, lateralM, ...does] = one.split(":");
      return { aheadM: Number(aheadM), lateralM: Number(lateralM), does };
    });

const posture = (is: (how: string) => boolean) => ({
  drops: Number(is("drops")),
  tuck: Number(is("tuck")),
  standing: is("standing"),
});

export const glanceRad = 0.7;
export const usualCompany = "9:1.6,14:0.4,40:2";
const fewestCompanions = 3;
const stillMotion: MotionState = {
  speedMs: 8,
  crankRad: 0.6,
  wheelRad: 0,
  curvature: 0,
  leanRad: 0,
  cornerLimitMs: Infinity,
  cornerBrake: 0,
  standing: false,
  posture: "hoods",
  drops: 0,
  tuck: 0,
  accelMs2: 0,
};

const rider = (distM: number, lateralM: number, speedMs: number, rolledM: number): RiderSnapshot => ({
  distM,
  lateralM,
  speedMs,
  cadenceRpm: 85,
  powerW: 200,
  finished: false,
  visible: true,
  crankRad: 0.6 + rolledM,
  wheelRad: rolledM / 0.34,
});

/**
 * Somebody on a world's road with others, anywhere and at any speed: up to three, or as many as `company` held when the
 * world was opened.
 */
export class PreviewRide {
  readonly view: WorldView;
  atM = 0;
  speedMs = 8;
  /** Metres to the right of the road's middle. */
  lateralM = 1.2;
  eye: Eye = { mode: "chase", free: null, intro: 1, orbit: false };
  hasRing = false;
  company = companions(usualCompany);
  /** Angle by which the rider's head is turned to the left. */
  headRad = 0;
  arches: MarkArches | undefined;
  readonly #motion = { ...stillMotion };
  #companions: readonly string[] = [];
  #time = 0;
  #rolledM = 0;

  constructor(
    host: HTMLElement,
    private readonly layout: WorldLayout,
    providers: WorldProviders,
    settings: Partial<AppSettings>,
  ) {
    // Never lowers the quality that was asked for, as a ride on a slow machine would.
    const scaler = new RenderScaler({ warmupS: Infinity });
    this.view = new WorldView(host, layout, {
      level: 2,
      isAuto: true,
      settings: { ...defaultSettings, ...settings },
      providers,
      scaler,
    });
    const { camera } = this.view;
    const follow = camera.follow.bind(camera);
    camera.follow = (state, self) =>
      this.eye.free ? lookFreely(camera, layout, self.distM, this.eye.free) : follow(state, self);
  }

  /** How the rider sits: "drops", "tuck", "standing", or with the hands on the hoods. */
  hold(how: string | null): void {
    Object.assign(
      this.#motion,
      posture((one) => one === how),
    );
  }

  async open(progress: (share: number) => void): Promise<void> {
    const { view } = this;
    await view.build(progress);
    view.addRider("self", "self", defaultLook);
    this.#companions = Array.from({ length: Math.max(fewestCompanions, this.company.length) }, (_, i) => `bot${i}`);
    for (const [i, id] of this.#companions.entries()) view.addRider(id, "bot", companionLook(i), `Bot ${i}`, id);
    await view.warmUp();
    await view.startWarmer();
  }

  /** Draws a frame and builds the world a little further. `movedM` turns the wheels; the cranks turn with time. */
  frame(stepS: number, movedM = 0, buildMs = this.view.profile.streamBudgetMs): void {
    const {
      atM,
      speedMs,
      eye,
      view,
      view: { profile },
    } = this;
    const usualMs = profile.streamBudgetMs;
    this.#time += stepS;
    this.#rolledM += movedM;
    this.#motion.crankRad = 0.6 + 8.5 * this.#time;
    this.#motion.wheelRad = this.#rolledM / 0.34;
    const around = this.#companions
      .slice(0, this.company.length)
      .map((id, i) => [id, this.#companion(this.company[i], i)] as const);
    profile.streamBudgetMs = buildMs;
    if (eye.free && eye.glide) glideOn(eye.free, eye.glide, stepS);
    this.arches?.update(atM, this.layout.route.length, this.layout.route.loop, 0, 0);
    view.frame({
      time: this.#time,
      dt: stepS,
      selfId: "self",
      riders: new Map([
        ["self", { ...rider(atM, this.lateralM, speedMs, this.#rolledM), headRad: this.headRad }],
        ...around,
      ]),
      pickups: this.hasRing ? [{ id: 0, distM: atM + 60, latM: 0, kind: "ring", taken: false }] : [],
      pickupCursor: 0,
      boostActive: false,
      ringsM: atM,
      mode: eye.mode,
      intro: eye.intro,
      orbit: eye.orbit,
      headingRad: 0,
      motion: this.#motion,
      calm: true,
      names: "off",
    });
    profile.streamBudgetMs = usualMs;
  }

  /** Nobody pedals in step with somebody else. */
  #companion({ aheadM, lateralM, does }: Companion, i: number): RiderSnapshot {
    return {
      ...rider(this.atM + aheadM, lateralM, this.speedMs, this.#rolledM),
      ...posture((how) => does.includes(how)),
      crankRad: (1 - 0.03 * i) * this.#motion.crankRad + 1.9 * (i + 1),
      reverse: does.includes("towards"),
      headRad: does.includes("glances") ? glanceRad : 0,
    };
  }

  /** Builds all that can be seen from here, and draws none of it: that would take longer than building it. */
  async complete(): Promise<void> {
    const {
      view,
      view: { renderer },
    } = this;
    const draw = renderer.render.bind(renderer);
    renderer.render = () => {};
    for (this.frame(0, 0, 500); !view.isComplete; this.frame(0, 0, 500)) await new Promise(requestAnimationFrame);
    renderer.render = draw;
  }

  /**
   * Rides on for so many frames, draws only the last ones (`drawn`), and returns the milliseconds that these took. The
   * camera needs all frames, but without a graphics card each takes a second to draw. One more is drawn a little
   * earlier, or people of the city who have just come into sight would still have their plain form.
   */
  rideOn(frames: number, drawn: number, stepS = 1 / 60): number[] {
    const { renderer } = this.view;
    const draw = renderer.render.bind(renderer);
    const costMs = Array.from({ length: frames }, (_, i) => {
      const left = frames - i;
      renderer.render = left <= drawn || (drawn > 0 && left === drawn + 20) ? draw : () => {};
      const fromMs = performance.now();
      this.atM += this.speedMs * stepS;
      this.frame(stepS, this.speedMs * stepS);
      return Math.round(performance.now() - fromMs);
    });
    renderer.render = draw;
    return costMs.slice(frames - drawn);
  }

  dispose(): void {
    this.arches?.dispose();
    this.view.dispose();
  }
}

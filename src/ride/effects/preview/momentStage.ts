import type { AppSettings } from "../../../core/settings";
import { qualityLevelOfTier, type Tier } from "../../../world/quality/tiers";
import type { FxFrameState, RiderSnapshot, WorldFrameState, WorldLayout } from "../../../world/records";
import { PreviewRide } from "../../../world/view/preview/previewRide";
import type { WorldProviders } from "../../../world/view/providers";
import type { EffectsParts, RideEffects } from "../../session/ridePorts";
import type { StagedMoment } from "./moments";

const runUpStepM = 15;
const plainRide = {
  phase: "ride",
  standing: false,
  countdown: 0,
  powerW: 240,
  cadenceRpm: 88,
  draft: 0,
  gear: 12,
  rings: 0,
  charges: 0,
  boostActive: false,
  lap: 1,
  laps: 1,
  ghostS: null,
  finish: null,
  volume: 0,
  wet: 0,
} satisfies Partial<FxFrameState>;

export interface StageParts extends Pick<EffectsParts, "layout" | "onMoment"> {
  graphics: Tier;
  settings: Partial<AppSettings>;
  providers: WorldProviders;
  createEffects: (parts: EffectsParts) => RideEffects;
}

/** Preview of a ride through a world, with the effects that its frames would set off in a real ride. */
export class MomentStage {
  readonly ride: PreviewRide;
  readonly #layout: WorldLayout;
  readonly #effects: RideEffects;
  #moment: StagedMoment | undefined;
  #timeS = 0;
  #beganS = 0;
  #fromMs = 0;

  constructor(host: HTMLElement, { layout, graphics, settings, providers, createEffects, onMoment }: StageParts) {
    this.#layout = layout;
    const { view } = (this.ride = new PreviewRide(host, layout, providers, { ...settings, graphics }));
    this.#effects = createEffects({
      scene: view.scene,
      camera: view.camera,
      layout,
      quality: qualityLevelOfTier(graphics),
      volume: 0,
      movesLess: false,
      onMoment,
      onKick: (strength) => view.camKick(strength),
      vibrate() {},
    });
    const draw = view.frame.bind(view);
    view.frame = (state) => {
      this.#timeS = state.time;
      draw(this.#moment ? this.#play(this.#moment, state) : state);
    };
  }

  /** Builds the world around a moment, up to the beginning of its strip. */
  async show(moment: StagedMoment, speedMs: number): Promise<void> {
    const { ride } = this;
    const { marks } = this.#effects;
    const atM = moment.atM(this.#layout, marks, speedMs);
    this.#moment = undefined;
    ride.speedMs = this.#fromMs = speedMs;
    ride.atM = atM - speedMs;
    for (ride.frame(0, 0, 500); !ride.view.isComplete; ride.frame(0, 0, 500)) await new Promise(requestAnimationFrame);
    ride.rideOn(60, 2);
    this.#beganS = this.#timeS;
    for (let leftM = moment.runUpM?.(marks) ?? 2 * runUpStepM; leftM > 0; leftM -= runUpStepM) {
      const self = {
        distM: atM - leftM,
        lateralM: 1.2,
        speedMs,
        cadenceRpm: 88,
        powerW: 240,
        finished: false,
        visible: true,
      };
      this.#tell(
        moment,
        { time: this.#timeS - leftM / speedMs, dt: 0.1, selfId: "self", riders: new Map([["self", self]]) },
        self,
      );
    }
    this.#moment = moment;
    moment.act?.(this.#effects);
  }

  dispose(): void {
    this.#effects.dispose();
    this.ride.dispose();
  }

  #play(moment: StagedMoment, state: WorldFrameState): WorldFrameState {
    const sinceS = state.time - this.#beganS;
    const self = state.riders.get(state.selfId)!;
    const moved = moment.self?.(sinceS, self, this.#layout) ?? self;
    this.ride.speedMs = moment.speedMs?.(sinceS, this.#fromMs) ?? this.#fromMs;
    const hasFinished = moment.state?.(sinceS).phase === "finish";
    const played = { ...state, orbit: hasFinished, riders: new Map([...state.riders, [state.selfId, moved]]) };
    this.#tell(moment, played, moved);
    return played;
  }

  #tell(
    moment: StagedMoment,
    state: Pick<WorldFrameState, "time" | "dt" | "selfId" | "riders">,
    { path, distM }: RiderSnapshot,
  ): void {
    const sinceS = state.time - this.#beganS;
    const snow = this.#layout.theme.id === "winter" ? 0.35 : 0;
    this.#effects.frame({
      ...plainRide,
      snow,
      ...state,
      rideT: 1000 + sinceS,
      mainM: path ? null : distM,
      exitM: null,
      ...moment.state?.(sinceS),
    });
  }
}

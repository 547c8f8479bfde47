import { clamp } from "../../../core/numbers";
import type { ControllerAction } from "../../../core/records";
import { HeartRateController, hrControlDefaults } from "../heartRateController";
import { aimAtWatts, type SessionHub, type TrainingSession } from "./trainingSession";

const steps: Partial<Record<ControllerAction, number>> = { up: 1, down: -1, right: 5, left: -5 };

/** The rider chooses the pulse, and the watts follow it. */
export class PulseSession implements TrainingSession {
  readonly controller: HeartRateController;
  watts: number;

  constructor(
    private readonly hub: SessionHub,
    targetBpm: number,
    maxHr: number,
  ) {
    const {
      ftpW,
      limits: { maxWatt },
    } = hub.settings;
    // Keeps the controller within the trainer's limit. Otherwise it would ask for watts that are never given, and would
    // have to take those back first when the pulse gets too high.
    const maxFrac = clamp(maxWatt / ftpW, hrControlDefaults.minFrac, hrControlDefaults.maxFrac);
    this.controller = new HeartRateController({ targetBpm, ftpW, maxHr, maxFrac });
    this.watts = this.controller.watts;
  }

  act(action: ControllerAction): boolean {
    const step = steps[action];
    if (step !== undefined) this.controller.setTarget(this.controller.cfg.targetBpm + step);
    return false;
  }

  tick(dtS: number): boolean {
    const { controller, hub } = this;
    const before = controller.state;
    this.watts = aimAtWatts(hub, Math.round(controller.update(dtS, hub.live.heartRateBpm)));
    const { state } = controller;
    if (state !== before && (state === "overMax" || state === "noSignal")) void hub.vibrateAll(500);
    return false;
  }
}

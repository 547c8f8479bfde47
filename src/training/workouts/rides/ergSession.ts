import { roundTo } from "../../../core/numbers";
import type { ControllerAction } from "../../../core/records";
import { clampErgWatts } from "../../../core/trainer/commands";
import { aimAtWatts, type RideReadings, type SessionHub, type TrainingSession } from "./trainingSession";

const steps: Partial<Record<ControllerAction, number>> = { up: 5, down: -5, right: 25, left: -25 };
const leastW = 50;

/** The rider chooses the watts and the trainer holds them. */
export class ErgSession implements TrainingSession {
  watts: number;
  /** What was asked for in each recorded second. */
  readonly targets: number[] = [];

  constructor(private readonly hub: SessionHub) {
    this.watts = this.#within(hub.settings.ftpW * 0.65);
  }

  act(action: ControllerAction): boolean {
    const step = steps[action];
    if (step !== undefined) this.watts = this.#within(this.watts + step);
    return false;
  }

  tick(_dtS: number, { recordedS }: RideReadings): boolean {
    aimAtWatts(this.hub, this.watts);
    while (this.targets.length < recordedS) this.targets.push(this.watts);
    return false;
  }

  #within(watts: number): number {
    return clampErgWatts(Math.max(leastW, roundTo(watts, 5)), this.hub.settings.limits);
  }
}

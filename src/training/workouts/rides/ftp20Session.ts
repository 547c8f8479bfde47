import type { ControllerAction } from "../../../core/records";
import { clampErgWatts } from "../../../core/trainer/commands";
import { Ftp20Test } from "../ftp20Test";
import {
  aimAtGrade,
  aimAtWatts,
  stepGrade,
  type RideReadings,
  type SessionHub,
  type TrainingSession,
} from "./trainingSession";

/** Twenty minutes ridden by shifting, with fixed watts before and after. */
export class Ftp20Session implements TrainingSession {
  readonly test = new Ftp20Test();
  /** Grade during the twenty minutes, in percent. */
  gradePct = 0;
  /** What was asked for in each recorded second; null during the twenty minutes. */
  readonly targets: (number | null)[] = [];

  constructor(private readonly hub: SessionHub) {}

  get watts(): number | null {
    const { ftpW, limits } = this.hub.settings;
    const wantedW = this.test.targetW(ftpW);
    return wantedW === null ? null : clampErgWatts(wantedW, limits);
  }

  act(action: ControllerAction): boolean {
    const { test, hub } = this;
    if (test.phase === "test") this.gradePct = stepGrade(this.gradePct, action, hub.settings.limits);
    if (action !== "confirm") return false;
    if (test.phase === "warm") {
      test.skipWarmup();
      void hub.vibrateAll(300);
      return false;
    }
    return test.phase === "cool";
  }

  tick(dtS: number, { recordedS }: RideReadings): boolean {
    const { test, hub } = this;
    if (test.over) return false;
    const isNewPhase = test.feed(dtS, hub.live.powerW);
    if (isNewPhase) void hub.vibrateAll(test.phase === "test" ? 300 : 600);
    if (test.over) return true;
    const { watts } = this;
    if (watts === null) aimAtGrade(hub, this.gradePct);
    else aimAtWatts(hub, watts);
    while (this.targets.length < recordedS) this.targets.push(watts);
    return false;
  }
}

import type { ControllerAction } from "../../../core/records";
import { aimAtGrade, stepGrade, type SessionHub, type TrainingSession } from "./trainingSession";

/** The rider chooses the grade and shifts. */
export class FreeSession implements TrainingSession {
  gradePct = 0;

  constructor(private readonly hub: SessionHub) {}

  act(action: ControllerAction): boolean {
    this.gradePct = stepGrade(this.gradePct, action, this.hub.settings.limits);
    return false;
  }

  tick(): boolean {
    aimAtGrade(this.hub, this.gradePct);
    return false;
  }
}

import { idleSchedule, type Schedule } from "../../core/idleSchedule";
import { inSlices, portions } from "../../core/inSlices";
import { StepRunner, type Steps } from "../../core/steps";
import { worldLayoutSteps } from "../../world/landscape/worldLayout";
import type { RouteEntry, WorldLayout } from "../../world/records";

/** Milliseconds that a piece of work may take: the rider is choosing, and buttons have to answer at once. */
const mostMs = 25;

type Survey = (def: RouteEntry) => Steps<WorldLayout>;

/** Lays out the land of the chosen route, while the rider still looks at its card. */
export class LandAhead {
  readonly #schedule: Schedule;
  #chosen: { def: RouteEntry; survey: StepRunner<WorldLayout> } | undefined;
  #callOff = () => {};

  constructor(schedule = idleSchedule) {
    this.#schedule = schedule;
  }

  /** Begins to lay out a route's land. Whatever was chosen before is given up. */
  choose(def: RouteEntry, survey: Survey): void {
    if (this.#chosen?.def === def) return;
    this.drop();
    this.#chosen = { def, survey: new StepRunner(survey(def)) };
    this.#goOn(this.#chosen.survey);
  }

  drop(): void {
    this.#callOff();
    this.#chosen?.survey.dispose();
    this.#chosen = undefined;
  }

  /**
   * Returns a route's land, after doing what is left of the work. Each is handed out only once, since a ride changes
   * its land.
   */
  async take(def: RouteEntry): Promise<WorldLayout> {
    const chosen = this.#chosen?.def === def ? this.#chosen : undefined;
    if (chosen) {
      this.#callOff();
      this.#chosen = undefined;
      try {
        await inSlices(portions((budgetMs) => chosen.survey.runUntil(performance.now() + budgetMs)));
        return chosen.survey.result!;
      } catch (error) {
        console.warn("The land has to be laid out again.", error);
      }
    }
    // The land of another route may still be under way. It is given up, so that no work goes on beside the ride.
    this.drop();
    return inSlices(worldLayoutSteps(def));
  }

  #goOn(survey: StepRunner<WorldLayout>): void {
    this.#callOff = this.#schedule((budgetMs) => {
      try {
        if (!survey.runUntil(performance.now() + budgetMs)) this.#goOn(survey);
      } catch {
        // `take` meets the same error again, and then lays out the land anew.
      }
    }, mostMs);
  }
}

export const landAhead = new LandAhead();

import { idleSchedule, type Schedule } from "../../core/idleSchedule";
import { inSlices, portions } from "../../core/inSlices";
import { StepRunner, type Steps } from "../../core/steps";
import { worldLayoutSteps } from "../../world/landscape/worldLayout";
import type { RouteEntry, WorldLayout } from "../../world/records";

/** The rider is choosing: nothing moves, and buttons have to answer at once. */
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

  /** Whatever was chosen before is given up. */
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

  /** What is ready of it, and the rest: for one ride, as rides change their land. */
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
    // Somebody who waited for one ride may begin another: nobody lays out land beside it.
    this.drop();
    return inSlices(worldLayoutSteps(def));
  }

  #goOn(survey: StepRunner<WorldLayout>): void {
    this.#callOff = this.#schedule((budgetMs) => {
      try {
        if (!survey.runUntil(performance.now() + budgetMs)) this.#goOn(survey);
      } catch {
        // Whoever takes it is told.
      }
    }, mostMs);
  }
}

export const landAhead = new LandAhead();

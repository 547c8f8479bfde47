import { roundTo } from "../../core/numbers";
import { defaultRiderModel, riderModel } from "../../core/riderModel";
import type { StageParts } from "./stageParts";
import { trainerGrade, type TrainerRoad } from "./trainerTarget";

const lookAheadM = 3;

/** Lets the legs feel the road below the rider. */
export class RoadFeel {
  readonly #model = { ...defaultRiderModel };
  /** Filled again in every frame. */
  readonly #road = {} as TrainerRoad;

  constructor(private readonly stage: StageParts) {}

  /** How steep a climb of the road feels, which a draft or a boost makes easier. */
  feltPct(gradePct: number): number {
    const {
      course,
      own,
      field,
      score: { boost },
      session: {
        rideS,
        parts: { hub },
      },
    } = this.stage;
    const road = this.#road;
    road.gradePct = gradePct;
    road.altM = course.lapRoute.altAt(course.lapM);
    road.lateralM = own.lateralM;
    road.speedMs = hub.live.speedMs;
    road.draftSaving = field.draft.saving;
    road.boostPct = gradePct - boost.apply(gradePct, rideS);
    return trainerGrade(riderModel(hub.settings, this.#model), road);
  }

  /**
   * Sends the trainer its target. Called in every frame, since it leaves out what comes too soon. With `force` the
   * target goes out at once: the rider has just changed something.
   */
  tellTrainer(force = false): void {
    const {
      course,
      session: { sender, erg },
    } = this.stage;
    if (!force && !sender.isDue) return;
    const aheadM = Math.min(course.totalM, course.distM + lookAheadM) - course.distM;
    const gradePct = this.feltPct(course.lapRoute.gradeAt(course.lapM + aheadM));
    sender.send(erg.target(roundTo(gradePct, 0.1)), force);
  }
}

import { roundTo } from "../../core/numbers";
import { defaultRiderModel, riderModel } from "../../core/riderModel";
import type { StageParts } from "./stageParts";
import { trainerGrade } from "./trainerTarget";

const lookAheadM = 3;

/** Lets the legs feel the road below the rider. */
export class RoadFeel {
  readonly #model = { ...defaultRiderModel };

  constructor(private readonly stage: StageParts) {}

  /** How steep a climb of the road feels, which a draft or a boost makes easier. */
  feltPct(gradePct: number): number {
    const { course, own, field, score: { boost }, session: { rideS, parts: { hub } } } = this.stage;
    return trainerGrade(riderModel(hub.settings, this.#model), {
      gradePct,
      altM: course.lapRoute.altAt(course.lapM),
      lateralM: own.lateralM,
      speedMs: hub.live.speedMs,
      draftSaving: field.draft.saving,
      boostPct: gradePct - boost.apply(gradePct, rideS),
    });
  }

  /** In every frame, as it leaves out what comes too soon. With `force` it goes out at once: the rider has just changed something. */
  tellTrainer(force = false): void {
    const { course, session: { sender, erg } } = this.stage;
    if (!force && !sender.isDue) return;
    const aheadM = Math.min(course.totalM, course.distM + lookAheadM) - course.distM;
    const gradePct = this.feltPct(course.lapRoute.gradeAt(course.lapM + aheadM));
    sender.send(erg.target(roundTo(gradePct, 0.1)), force);
  }
}

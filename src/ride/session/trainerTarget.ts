import { airDensity, dragGradeOffset, rollingGradeOffset } from "../../core/ridePhysics";
import { rollingResistance, seaLevelAirDensity, type RiderModel } from "../../core/riderModel";
import type { RideTarget } from "../../core/records";
import { roadEdgeM } from "../steering/roadPlace";
import { draftGradeOffset } from "../riders/drafting";

export interface TrainerRoad {
  gradePct: number;
  altM: number;
  lateralM: number;
  speedMs: number;
  /** Share of the air drag that the rider is spared. */
  draftSaving: number;
  /** Percent that a boost takes off the climb. */
  boostPct: number;
}

/**
 * The climb that the legs should feel: the road's, easier in a draft and in thin air, harder on loose ground. Only the
 * rider feels it. What should also slow computer riders has to be added to their `gradeAt` in `companions.ts`.
 */
export function trainerGrade(
  model: RiderModel,
  { gradePct, altM, lateralM, speedMs, draftSaving, boostPct }: TrainerRoad,
): number {
  const draftPct = draftSaving > 0 ? draftGradeOffset(draftSaving, speedMs, model, gradePct) : 0;
  const offRoadPct = Math.abs(lateralM) > roadEdgeM ? rollingGradeOffset(rollingResistance.looseGravel) : 0;
  const airPct = dragGradeOffset(model, speedMs, gradePct, airDensity(altM) / seaLevelAirDensity);
  return gradePct - Math.max(boostPct, draftPct) + offRoadPct + airPct;
}

const leastPauseMs = 250;

function sameTarget(a: RideTarget | null, b: RideTarget): boolean {
  if (a?.kind !== b.kind) return false;
  // Steps of 0.1 aren't exact: two neighbours must still differ.
  const near = (x = 0, y = 0) => Math.abs(x - y) < 0.1 - 1e-9;
  if (a.kind === "ride" && b.kind === "ride") return near(a.gradePct, b.gradePct);
  if (a.kind === "erg" && b.kind === "erg") return a.watts === b.watts && near(a.gradePct, b.gradePct);
  return true;
}

/**
 * Tells the trainer of a new target at most four times a second, and never the same twice in a row. With `force`, a
 * target goes out at once, whatever was sent before.
 */
export class TargetSender {
  #last: RideTarget | null = null;
  #lastMs = -Infinity;

  constructor(
    private readonly set: (target: RideTarget) => void,
    private readonly steadyMs: () => number,
  ) {}

  get isDue(): boolean {
    return this.steadyMs() - this.#lastMs >= leastPauseMs;
  }

  send(target: RideTarget, force = false): void {
    const nowMs = this.steadyMs();
    if (!force && (!this.isDue || sameTarget(this.#last, target))) return;
    this.#last = target;
    this.#lastMs = nowMs;
    this.set(target);
  }
}

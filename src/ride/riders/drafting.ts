import { approach } from "../../core/easing";
import { clamp, finiteOr } from "../../core/numbers";
import { dragGradeOffset } from "../../core/ridePhysics";
import { defaultRiderModel, type RiderModel } from "../../core/riderModel";
import type { RiderSnapshot } from "../../world/records";

const mostSaving = 0.5;

const canDraft = ({ visible, reverse, ghost, finished }: RiderSnapshot) => visible && !reverse && !ghost && !finished;

function gapWeight(gapM: number): number {
  if (gapM <= 0.3 || gapM >= 8) return 0;
  return gapM < 0.8 ? (gapM - 0.3) / 0.5 : gapM <= 3 ? 1 : (8 - gapM) / 5;
}

const sideWeight = (acrossM: number) => clamp((0.9 - Math.abs(acrossM)) / 0.4, 0, 1);
const speedWeight = (speedMs: number) => clamp(speedMs - 3, 0, 1);

/** How well `ahead` shelters `own`, 0 to 1. */
function shelter(own: RiderSnapshot, ahead: RiderSnapshot): number {
  if (ahead === own || !canDraft(ahead) || ahead.path !== own.path) return 0;
  return gapWeight(ahead.distM - own.distM) * sideWeight(ahead.lateralM - own.lateralM) * speedWeight(ahead.speedMs);
}

export interface Draft {
  /** How well a rider sits in somebody's wheel, 0 to 1. */
  factor: number;
  /**
   * The share of the air drag that a rider is spared: 0.3 behind one wheel, more behind several, never more than half.
   */
  saving: number;
}

/** Computes the draft that `own` finds behind `riders`, a list that may hold `own` too. Fills and returns `out`. */
export function draftBehind(own: RiderSnapshot, riders: readonly RiderSnapshot[], out: Draft): Draft {
  const speed = canDraft(own) ? speedWeight(own.speedMs) : 0;
  let best = 0;
  let left = 1;
  // The best wheel saves most; the order of the others doesn't matter.
  for (const ahead of riders) {
    const its = shelter(own, ahead);
    left *= 1 - 0.15 * Math.min(best, its);
    best = Math.max(best, its);
  }
  out.factor = best * speed;
  out.saving = Math.min(mostSaving, 1 - (1 - 0.3 * best) * left) * speed;
  return out;
}

const asked: Draft = { factor: 0, saving: 0 };
export const draftFactor = (own: RiderSnapshot, riders: readonly RiderSnapshot[]): number =>
  draftBehind(own, riders, asked).factor;
export const draftSaving = (own: RiderSnapshot, riders: readonly RiderSnapshot[]): number =>
  draftBehind(own, riders, asked).saving;

/** A draft builds up over a second and is lost twice as fast. */
export function easeDraft(current: number, raw: number, stepS: number): number {
  const target = clamp(raw, 0, 1);
  return approach(current, target, stepS, target > current ? 1 : 0.5);
}

/** Percentage points by which the simulated grade is lower in a draft. */
export function draftGradeOffset(
  saving: number,
  speedMs: number,
  model: RiderModel = defaultRiderModel,
  gradePct = 0,
): number {
  const spared = Math.min(mostSaving, clamp(finiteOr(saving, 0), 0, 1));
  return Math.max(0, -dragGradeOffset(model, speedMs, gradePct, 1 - spared));
}

/** Says once that the rider has found a draft, and again only after a while in the wind. */
export class DraftTrigger {
  #inS = 0;
  #outS = 8;
  #armed = true;

  update(draft: number, stepS: number, riding: boolean): boolean {
    if (!riding) {
      this.#inS = 0;
      return false;
    }
    const factor = finiteOr(draft, 0);
    const step = clamp(finiteOr(stepS, 0), 0, 0.5);
    if (factor >= 0.3) {
      this.#inS += step;
      this.#outS = 0;
    } else {
      this.#inS = 0;
      if (factor < 0.1) this.#outS += step;
      if (this.#outS >= 8) this.#armed = true;
    }
    if (!this.#armed || this.#inS < 1.2) return false;
    this.#armed = false;
    return true;
  }
}

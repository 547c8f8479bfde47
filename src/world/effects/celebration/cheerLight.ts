// How large and how bright the lights on the road are at each moment of their time.
import { clamp } from "../../../core/numbers";

const ringS = 1.2;
const pathS = 2.7;
const flashS = 1.5;
const [fadeInS, fadeOutS] = [0.25, 0.7];

/** Whether a ring or a path of this age is over, or never began. */
export const isRingOver = (ageS: number): boolean => !(ageS >= 0 && ageS < ringS);
export const isPathOver = (ageS: number): boolean => !(ageS >= 0 && ageS < pathS);

/** A ring starts quickly and comes to rest after 0.9 s. */
export function ringRadiusM(ageS: number, strength: number): number {
  return Math.max(0.3, (6 + 4 * strength) * (1 - (1 - Math.min(1, ageS / 0.9)) ** 3));
}

export function ringLight(ageS: number, strength: number): number {
  return clamp(Math.min(1, ageS / 0.08) * Math.max(0, 1 - ageS / ringS) ** 1.5 * (0.4 + 0.6 * strength), 0, 1);
}

/** How far a trail reaches at this speed. */
export function trailReachM(speedMs: number): number {
  return speedMs > 1.5 ? Math.min(12, 1.4 * (speedMs - 1.5)) : 0;
}

/** The time in which a trail shows, with its fading in and out. */
export class TrailSpan {
  #startS = 0;
  #untilS = -Infinity;

  isOver(time: number): boolean {
    return !(time < this.#untilS);
  }

  /** Brightness of the trail, from 0 to 1. */
  light(time: number): number {
    if (!(time >= this.#startS) || this.isOver(time)) return 0;
    return clamp(Math.min((time - this.#startS) / fadeInS, (this.#untilS - time) / fadeOutS), 0, 1);
  }

  /**
   * Shows the trail for another `durationS`. One that shows already stays as bright as it is and goes on from there.
   */
  prolong(durationS: number, time: number): void {
    const light = this.light(time);
    this.#untilS = this.isOver(time) ? time + durationS : Math.max(this.#untilS, time + durationS);
    this.#startS = time - fadeInS * light;
  }

  end(): void {
    this.#untilS = -Infinity;
  }
}

/** Brightness of dot `i` of `count`: a flash runs along the path, leaves it shimmering, and all fade together. */
export function dotLight(ageS: number, i: number, count: number): number {
  const sinceS = ageS - (count > 1 ? (flashS * i) / (count - 1) : 0);
  if (sinceS < 0) return 0;
  const shimmer = 0.28 + 0.12 * Math.cos(2 * Math.PI * (1.3 * ageS - (2 * i) / count));
  return clamp(
    Math.min(1, sinceS / 0.05) * (shimmer + (1 - shimmer) * Math.exp(-4 * sinceS)) * Math.min(1, (pathS - ageS) / 0.6),
    0,
    1,
  );
}

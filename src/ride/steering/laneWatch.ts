import { clamp, finiteOr } from "../../core/numbers";
import type { RideEvent } from "../../core/rideEvents";
import { roadEdgeM } from "./roadPlace";

export type LaneEvent = Extract<RideEvent, { kind: "laneChange" | "edgeBump" }>;

const laneBoundsM = [-1.3, 1.3];
const slackM = 0.25;

/** Tells of each lane change and each bump at the road's edge, once. */
export class LaneWatch {
  /** 0 for the left lane, 1 for the middle, 2 for the right. */
  #lane: number | undefined;
  #onShoulder = false;
  #atLimit = false;

  update(lateralM: number, vyMs: number, limitM: number): readonly LaneEvent[] {
    const events: LaneEvent[] = [];
    if (Number.isNaN(lateralM)) return events;
    const lane = this.#lane;
    if (lane === undefined) {
      this.#lane = laneBoundsM.filter((bound) => lateralM > bound).length;
    } else {
      const dir = lateralM < laneBoundsM[lane - 1] - slackM ? -1 : lateralM > laneBoundsM[lane] + slackM ? 1 : 0;
      if (dir !== 0) events.push({ kind: "laneChange", dir });
      this.#lane = lane + dir;
    }
    const outM = Math.abs(lateralM);
    const onShoulder = outM > (this.#onShoulder ? roadEdgeM - 0.1 : roadEdgeM);
    if (onShoulder && !this.#onShoulder)
      events.push({ kind: "edgeBump", strength: clamp(Math.abs(finiteOr(vyMs, 0)) / 2, 0.3, 1) });
    this.#onShoulder = onShoulder;
    const atLimit = this.#atLimit ? outM > limitM - 0.1 : outM >= limitM - 0.02;
    if (atLimit && !this.#atLimit) events.push({ kind: "edgeBump", strength: 1 });
    this.#atLimit = atLimit;
    return events;
  }

  reset(): void {
    this.#lane = undefined;
    this.#onShoulder = this.#atLimit = false;
  }
}

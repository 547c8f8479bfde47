/** Gaps smaller than this change nothing. Otherwise, two who ride side by side would pass each other all the time. */
const clearS = 0.5;
const firstS = 20;
const pauseS = 45;

/** Notices when the rider takes the lead from their best ride. */
export class GhostLead {
  #isAhead = false;
  #toldS = -Infinity;

  /** `gapS`: seconds behind the ghost, null without one. Returns whether there is a new lead to tell of. */
  update(gapS: number | null, rideS: number): boolean {
    if (gapS === null || !(Math.abs(gapS) > clearS)) return false;
    const wasAhead = this.#isAhead;
    this.#isAhead = gapS < 0;
    if (!this.#isAhead || wasAhead || rideS < firstS || rideS - this.#toldS <= pauseS) return false;
    this.#toldS = rideS;
    return true;
  }
}

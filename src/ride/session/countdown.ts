import { clamp } from "../../core/numbers";

const startS = 3.6;
const resumeS = 2;
const introS = 3;
/** Seconds at the end of the countdown without a number. */
const blankS = 0.6;

/** 3, 2, 1, and the camera flies in meanwhile. */
export class Countdown {
  leftS = startS;
  /** Progress of the fly-in, 0 to 1. */
  intro = 0;
  /** Whether a common start is still to come. */
  isAhead = false;

  /** Begins the shorter countdown after a pause, without the camera's flight. */
  resume(): void {
    this.leftS = resumeS;
    this.intro = 1;
    this.isAhead = false;
  }

  /** `waitS` is the time to a common start, null without one. Returns whether the ride begins. */
  update(stepS: number, waitS: number | null): boolean {
    if (waitS === null) {
      // After a common start nothing is left to count, even if the page stood still over it.
      this.leftS = this.isAhead ? 0 : this.leftS - stepS;
      this.intro = Math.min(1, this.intro + stepS / introS);
    } else {
      this.leftS = waitS;
      this.intro = clamp(1 - waitS / introS, 0, 1);
    }
    this.isAhead = waitS !== null;
    return this.leftS <= 0;
  }

  /** The number on the screen; 0 when none is shown. */
  shown(waitS: number | null): number {
    if (waitS === null) return Math.ceil(Math.max(0, this.leftS - blankS));
    return waitS <= introS ? Math.ceil(waitS) : 0;
  }
}

import type { RideSample } from "../records";
import type { RideRecorder } from "./rideRecorder";
import type { RideSlice, RunningRides } from "./runningRides";

const everyS = 10;
/**
 * Most seconds to write at once. What piled up while the disk had no room follows in steps, since one long write would
 * hold up a frame.
 */
const longestS = 120;

/**
 * Writes down a running ride bit by bit, so that a crash or a closed tab doesn't take it. Create it after the recorder
 * has started.
 */
export class RideKeeper {
  readonly #recorder: RideRecorder;
  readonly #rides: RunningRides;
  readonly #samples: readonly RideSample[];
  readonly #letGo: () => void;
  readonly #stop: () => void;
  #keptS = 0;
  #keptResults = 0;
  #isOver = false;
  #writing: Promise<void> | undefined;

  constructor(recorder: RideRecorder, rides: RunningRides) {
    this.#recorder = recorder;
    this.#rides = rides;
    this.#samples = recorder.current;
    this.#letGo = rides.hold(recorder.head.id);
    this.#stop = recorder.onSeconds.on(() => {
      if (this.#isDue) this.#writing ??= this.#write();
    });
  }

  /**
   * Ends the writing. `stored` is null for a ride that isn't to be kept. If the ride can't be stored, what was written
   * stays, and the program tries again when it is next opened. Call this before the recorder starts another ride.
   */
  async end(stored: Promise<boolean> | null): Promise<void> {
    this.#stop();
    this.#isOver = true;
    const rest = this.#slice(Infinity);
    await this.#writing;
    try {
      if (!stored) await this.#rides.drop(rest.ride.id);
      else if (!(await stored)) await this.#rides.keep(rest);
    } catch (error) {
      console.warn("Fahrt: Mitschrift", error);
    } finally {
      this.#letGo();
    }
  }

  get #isDue(): boolean {
    return !this.#isOver && this.#samples.length >= this.#keptS + everyS;
  }

  /**
   * Writes whatever is due, also what was ridden while a slow disk was writing: in a pause, no further second would ask
   * for it.
   */
  async #write(): Promise<void> {
    try {
      while (this.#isDue) {
        const slice = this.#slice();
        await this.#rides.keep(slice);
        this.#keptS += slice.samples.length;
        this.#keptResults += slice.marks?.segs?.length ?? 0;
      }
    } catch {
      // The disk may have room again a little later.
    }
    this.#writing = undefined;
  }

  #slice(mostS = longestS): RideSlice {
    const marks = this.#recorder.marksSource?.();
    return {
      ride: this.#recorder.head,
      fromS: this.#keptS,
      samples: this.#samples.slice(this.#keptS, this.#keptS + mostS),
      ...(marks && { marks: { ...marks, segs: marks.segs?.slice(this.#keptResults) } }),
    };
  }
}

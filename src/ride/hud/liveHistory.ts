import { NumberRing } from "./numberRing";

const keptS = 600;

class Mean {
  #sum = 0;
  #count = 0;

  add(value: number): void {
    this.#sum += value;
    this.#count++;
  }

  /** Returns the mean of the values since the last call, null without any. */
  take(): number | null {
    const mean = this.#count > 0 ? this.#sum / this.#count : null;
    this.#sum = this.#count = 0;
    return mean;
  }
}

/** The last ten minutes of power and heart rate, second by second. */
export class LiveHistory {
  readonly power = new NumberRing(keptS);
  readonly hr = new NumberRing(keptS);
  /** Rises whenever there is something new to draw. */
  version = 0;
  /** The second that is being filled. */
  #second = -1;
  readonly #powerNow = new Mean();
  readonly #hrNow = new Mean();

  /** Returns whether a second is complete. */
  add(timeS: number, powerW: number, hr: number | null): boolean {
    if (!(timeS >= 0)) return false;
    const second = Math.floor(timeS);
    if (second < this.#second) this.reset();
    const closes = this.#second >= 0 && second > this.#second;
    if (closes) this.#close(second - this.#second);
    this.#second = second;
    if (Number.isFinite(powerW)) this.#powerNow.add(Math.max(0, powerW));
    if (hr !== null && hr > 0) this.#hrNow.add(hr);
    return closes;
  }

  reset(): void {
    this.power.clear();
    this.hr.clear();
    this.#powerNow.take();
    this.#hrNow.take();
    this.#second = -1;
    this.version++;
  }

  /** Writes down the mean of the second that has ended, and repeats it for seconds without any record. */
  #close(seconds: number): void {
    const [power, hr] = [this.#powerNow.take(), this.#hrNow.take()];
    for (let i = 0; i < Math.min(seconds, keptS); i++) {
      this.power.push(power);
      this.hr.push(hr);
    }
    this.version++;
  }
}

/** Throws for numbers that aren't finite, as browsers do. */
function demandReal(a: number, b = 0, c = 0): void {
  if (!Number.isFinite(a + b + c)) throw new TypeError("The provided float value is non-finite.");
}

/** Stand-in for an `AudioParam`: takes every value that a browser takes, and plays nothing. */
class Param {
  value = 0;
  setValueAtTime(value: number, atS: number): this {
    return this.#take(value, atS);
  }
  setTargetAtTime(value: number, atS: number, timeConstantS: number): this {
    return this.#take(value, atS, timeConstantS);
  }
  linearRampToValueAtTime(value: number, atS: number): this {
    return this.#take(value, atS);
  }
  exponentialRampToValueAtTime(value: number, atS: number): this {
    if (value === 0) throw new RangeError("The float target value provided (0) should not be zero.");
    return this.#take(value, atS);
  }
  cancelScheduledValues(): this {
    return this;
  }

  #take(value: number, atS: number, timeConstantS = 0): this {
    demandReal(value, atS, timeConstantS);
    return this;
  }
}

interface PieceOptions {
  buffer?: object;
  loop?: boolean;
}

class Piece {
  readonly gain = new Param();
  readonly frequency = new Param();
  readonly pan = new Param();
  readonly playbackRate = new Param();
  onended: (() => void) | null = null;
  /** Whether it sounds until somebody stops it. */
  readonly #isEndless: boolean;

  constructor(
    readonly context: SilentContext,
    options: PieceOptions = {},
  ) {
    for (const value of Object.values(options)) if (typeof value === "number") demandReal(value);
    this.#isEndless = !options.buffer || options.loop === true;
  }

  connect<T>(to: T): T {
    return to;
  }
  disconnect(): void {}
  start(atS = 0, offsetS = 0): void {
    demandReal(atS, offsetS);
    if (this.#isEndless) this.context.sounding.add(this);
  }
  stop(atS = 0): void {
    demandReal(atS);
    this.context.sounding.delete(this);
  }
}

/**
 * Stand-in for an `AudioContext` in Node, which has none: enough to count what a frame of sound costs. Its clock only
 * moves when somebody sets `currentTime`.
 */
export class SilentContext {
  /** Endless sounds that were started and not stopped yet. */
  readonly sounding = new Set<object>();
  readonly sampleRate = 24_000;
  readonly destination = new Piece(this);
  currentTime = 0;

  createBuffer(channels: number, length: number, rate: number): object {
    const data = Array.from({ length: channels }, () => new Float32Array(length));
    return { duration: length / rate, getChannelData: (channel: number) => data[channel] };
  }

  decodeAudioData(_: ArrayBuffer, done: (buffer: object) => void): void {
    done({ duration: 30 });
  }
}

/** Parts of a browser that the program needs for its sound. */
export const silentGlobals: Readonly<Record<string, unknown>> = {
  OfflineAudioContext: SilentContext,
  document: Object.assign(new EventTarget(), { baseURI: "http://localhost/" }),
  fetch: async () => new Response(new ArrayBuffer(8)),
  ...Object.fromEntries(
    [
      "GainNode",
      "BiquadFilterNode",
      "StereoPannerNode",
      "OscillatorNode",
      "AudioBufferSourceNode",
      "ConvolverNode",
      "DynamicsCompressorNode",
    ].map((name) => [name, Piece]),
  ),
};

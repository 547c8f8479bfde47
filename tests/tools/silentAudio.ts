/** Takes every value and plays nothing. */
class Param {
  value = 0;
  setValueAtTime(): this { return this; }
  setTargetAtTime(): this { return this; }
  linearRampToValueAtTime(): this { return this; }
  exponentialRampToValueAtTime(): this { return this; }
  cancelScheduledValues(): this { return this; }
}

class Piece {
  readonly gain = new Param();
  readonly frequency = new Param();
  readonly pan = new Param();
  readonly playbackRate = new Param();
  onended: (() => void) | null = null;

  constructor(readonly context: object) {}

  connect<T>(to: T): T { return to; }
  disconnect(): void {}
  start(): void {}
  stop(): void {}
}

/** Audio for Node, where there is none: enough to count what a frame of sound costs. Its clock stands until somebody moves it. */
export class SilentContext {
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

/** What the program expects of a browser. */
export const silentGlobals: Readonly<Record<string, unknown>> = {
  OfflineAudioContext: SilentContext, document: { baseURI: "http://localhost/" }, fetch: async () => new Response(new ArrayBuffer(8)),
  ...Object.fromEntries(["GainNode", "BiquadFilterNode", "StereoPannerNode", "OscillatorNode", "AudioBufferSourceNode", "ConvolverNode", "DynamicsCompressorNode"].map((name) => [name, Piece])),
};

import { clamp, finiteOr } from "../core/numbers";
import { holdLevel } from "./mixer/holdLevel";

/** What decides whether music is heard. Replaced as a whole on every change. */
export interface MusicState {
  readonly enabled: boolean;
  /** 0 to 1 */
  readonly volume: number;
  /** The rider has pressed something: before that, browsers play nothing. */
  readonly released: boolean;
  readonly hidden: boolean;
  /** How many parts of the program want silence. */
  readonly holds: number;
}

export interface MusicPlayerDeps {
  createContext: () => AudioContext | null;
  load: () => Promise<ArrayBuffer>;
  setTimer: (run: () => void, ms: number) => number;
  clearTimer: (timer: number) => void;
  warn: (message: string, error?: unknown) => void;
}

export function musicAudible({ enabled, volume, released, hidden, holds }: MusicState): boolean {
  return enabled && volume > 0 && released && !hidden && holds === 0;
}

const fadeInS = 1.5;
const fadeOutS = 0.35;
const glideS = 0.08;
const suspendAfterMs = 400;

/** Audio nodes and music, made when music is first heard and kept until the player is disposed of. */
interface Output {
  context: AudioContext;
  gain: GainNode;
  music: Promise<AudioBuffer | null>;
  source?: AudioBufferSourceNode;
}

/** Fades from the present gain to `level`, as another fade may still be under way. */
function fade({ context: { currentTime }, gain: { gain } }: Output, level: number, lengthS: number): void {
  holdLevel(gain, currentTime);
  gain.linearRampToValueAtTime(level, currentTime + lengthS);
}

/** Plays one piece in a loop. Callers only report what is going on; the player fades in and out by itself. */
export class MusicPlayer {
  #state: MusicState = { enabled: true, volume: 0.2, released: false, hidden: false, holds: 0 };
  readonly #holds = new Set<string>();
  /** Null if there is no audio context: then the player stays silent. */
  #output: Output | null | undefined;
  /** A fade-in has begun, and no fade-out since. */
  #fadedIn = false;
  #suspending: number | undefined;
  #disposed = false;

  constructor(private readonly deps: MusicPlayerDeps) {}

  get state(): MusicState {
    return this.#state;
  }
  get playing(): boolean {
    return musicAudible(this.#state) && this.#output?.context.state === "running";
  }
  get sources(): number {
    return this.#output?.source ? 1 : 0;
  }

  configure(enabled: boolean, volume: number): void {
    const before = this.#state;
    const next = clamp(finiteOr(volume, 0), 0, 1);
    this.#state = { ...before, enabled, volume: next };
    if (this.#output && this.#fadedIn && next !== before.volume && musicAudible(before) && musicAudible(this.#state)) {
      const {
        context: { currentTime },
        gain,
      } = this.#output;
      holdLevel(gain.gain, currentTime);
      gain.gain.setTargetAtTime(next, currentTime, glideS);
    }
    this.#update();
  }

  release(): void {
    this.#change({ released: true });
  }

  setHidden(hidden: boolean): void {
    this.#change({ hidden });
  }

  /** Keeps the music silent for as long as anybody holds it. */
  hold(name: string, on: boolean): void {
    if (on) this.#holds.add(name);
    else this.#holds.delete(name);
    this.#change({ holds: this.#holds.size });
  }

  dispose(): void {
    this.#disposed = true;
    this.#cancelSuspend();
    this.#fadedIn = false;
    const output = this.#output;
    this.#output = null;
    if (!output) return;
    try {
      output.source?.stop();
    } catch (error) {
      this.deps.warn("Musik: Quelle ließ sich nicht stoppen", error);
    }
    output.context.close().catch((error: unknown) => this.deps.warn("Musik: Kontext ließ sich nicht schließen", error));
  }

  #change(fields: Partial<MusicState>): void {
    this.#state = { ...this.#state, ...fields };
    this.#update();
  }

  #update(): void {
    if (this.#disposed) return;
    if (musicAudible(this.#state)) void this.#play();
    else this.#pause();
  }

  #open(): Output | null {
    if (this.#output !== undefined) return this.#output;
    const context = this.deps.createContext();
    if (!context) return (this.#output = null);
    const gain = context.createGain();
    gain.gain.value = 0;
    gain.connect(context.destination);
    const music = this.deps
      .load()
      .then((bytes) => context.decodeAudioData(bytes))
      .catch((error: unknown) => {
        this.deps.warn("Musik: Datei ließ sich nicht laden", error);
        return null;
      });
    return (this.#output = { context, gain, music });
  }

  async #play(): Promise<void> {
    const output = this.#open();
    if (!output) return;
    const { context, gain } = output;
    this.#cancelSuspend();
    if (context.state !== "running") {
      // Before the first press this neither resolves nor fails, so each later press asks again.
      context.resume().then(
        () => this.#update(),
        (error: unknown) => this.deps.warn("Musik: Wiedergabe blockiert", error),
      );
    }
    const music = await output.music;
    if (!music || !this.#mayPlay(context)) return;
    if (!output.source) {
      output.source = new AudioBufferSourceNode(context, { buffer: music, loop: true });
      output.source.connect(gain);
      output.source.start();
    }
    if (this.#fadedIn) return;
    this.#fadedIn = true;
    fade(output, this.#state.volume, fadeInS);
  }

  /** Whether music should still play. Asked after a wait, in which anything may have happened. */
  #mayPlay(context: AudioContext): boolean {
    return !this.#disposed && musicAudible(this.#state) && context.state === "running";
  }

  #pause(): void {
    const output = this.#output;
    if (!output) return;
    const { context } = output;
    if (this.#fadedIn) {
      this.#fadedIn = false;
      fade(output, 0, fadeOutS);
    }
    if (this.#suspending !== undefined || context.state !== "running") return;
    this.#suspending = this.deps.setTimer(() => {
      this.#suspending = undefined;
      if (this.#disposed || musicAudible(this.#state) || context.state !== "running") return;
      context.suspend().catch((error: unknown) => this.deps.warn("Musik: Anhalten fehlgeschlagen", error));
    }, suspendAfterMs);
  }

  #cancelSuspend(): void {
    if (this.#suspending !== undefined) this.deps.clearTimer(this.#suspending);
    this.#suspending = undefined;
  }
}

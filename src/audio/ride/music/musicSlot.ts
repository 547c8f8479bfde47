import { holdLevel } from "../../mixer/holdLevel";
import type { SoundKit } from "../soundKit";
import { fadeCurve } from "./order";

const fadePieces = 10;
/** `readyState` of an element that has enough data to play: HAVE_FUTURE_DATA. */
const enough = 3;

/** One of two players that take turns. */
export class MusicSlot {
  state: "idle" | "loading" | "ready" | "playing" | "fading" = "idle";
  /** Place of its piece in the list, −1 without one. */
  idx = -1;
  readonly gain: GainNode;
  readonly #src: MediaElementAudioSourceNode;
  #cancelRelease: (() => void) | null = null;

  constructor(
    readonly el: HTMLAudioElement,
    private readonly kit: SoundKit,
    ctx: AudioContext,
  ) {
    el.preload = "auto";
    this.#src = new MediaElementAudioSourceNode(ctx, { mediaElement: el });
    this.gain = new GainNode(ctx, { gain: 0 });
    this.#src.connect(this.gain).connect(kit.mix.input("music"));
  }

  get lengthS(): number | null {
    return Number.isFinite(this.el.duration) && this.el.duration > 0 ? this.el.duration : null;
  }
  get isLoaded(): boolean {
    return this.el.readyState >= enough;
  }
  get isAudible(): boolean {
    return this.state === "playing" || this.state === "fading";
  }

  load(idx: number, address: string): void {
    this.idx = idx;
    this.state = "loading";
    this.el.src = address;
    this.el.load();
  }

  ramp(startS: number, lengthS: number, up: boolean, from = 1): void {
    const { gain } = this.gain;
    gain.cancelScheduledValues(startS);
    gain.setValueAtTime(up ? 0 : from, startS);
    for (const point of fadeCurve(fadePieces, up).slice(1))
      gain.linearRampToValueAtTime((up ? 1 : from) * point.gain, startS + point.at * lengthS);
  }

  fadeOut(startS: number, lengthS: number): void {
    const from = holdLevel(this.gain.gain, this.kit.mix.now);
    this.state = "fading";
    this.ramp(startS, lengthS, false, from);
    this.#cancelRelease?.();
    this.#cancelRelease = this.kit.later(() => this.release(), startS - this.kit.mix.now + lengthS + 0.1);
  }

  /** Fades back in after the next piece has failed to start. */
  rise(): void {
    this.#cancelRelease?.();
    this.#cancelRelease = null;
    this.state = "playing";
    const { gain } = this.gain;
    const { now } = this.kit.mix;
    const startS = now + 0.02;
    gain.setValueAtTime(holdLevel(gain, now), startS);
    gain.linearRampToValueAtTime(1, startS + 0.3);
  }

  silence(): void {
    this.gain.gain.cancelScheduledValues(0);
    this.gain.gain.setValueAtTime(0, this.kit.mix.now);
  }

  release(): void {
    this.#cancelRelease?.();
    this.#cancelRelease = null;
    this.state = "idle";
    this.idx = -1;
    this.silence();
    this.el.pause();
    // An empty address would count as a piece that can't be played.
    this.el.removeAttribute("src");
    this.el.load();
  }

  disconnect(): void {
    this.#src.disconnect();
    this.gain.disconnect();
  }
}

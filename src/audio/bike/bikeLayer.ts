import { approach } from "../../core/easing";
import { GatedParam } from "../mixer/paramGate";

/**
 * Speed of the second copy in a twofold loop, as a share of the first one's. It is far from any simple fraction:
 * otherwise, both copies would soon begin again together.
 */
const twinShare = 0.7835;

/**
 * A synthesised loop that follows the ride in loudness and speed. Once a recording of the same sound has loaded, that
 * takes over.
 */
export class BikeLayer {
  /** Id of the recording that may take over. */
  readonly sampleId: string | null;
  #sampled = false;
  #level = 0;
  readonly #ctx: BaseAudioContext;
  readonly #gain: GainNode;
  readonly #gate: GatedParam;
  readonly #random: () => number;
  #src!: AudioBufferSourceNode;
  #twin: AudioBufferSourceNode | null = null;
  #srcGain!: GainNode;
  #rate!: GatedParam;
  #twinRate: GatedParam | null = null;

  /**
   * `isTwofold` plays the loop twice at once, never in step: at speed, a short loop comes round every second, which one
   * hears.
   */
  constructor(
    buffer: AudioBuffer,
    dest: AudioNode,
    random: () => number,
    sampleId: string | null = null,
    isTwofold = false,
  ) {
    this.#ctx = dest.context;
    this.#random = random;
    this.sampleId = sampleId;
    this.#gain = new GainNode(this.#ctx, { gain: 0 });
    this.#gain.connect(dest);
    this.#gate = new GatedParam(this.#gain.gain);
    const startS = this.#ctx.currentTime + 0.02;
    this.#play(buffer, isTwofold ? Math.SQRT1_2 : 1, startS);
    if (!isTwofold) return;
    this.#twin = this.#start(buffer, startS);
    this.#twinRate = new GatedParam(this.#twin.playbackRate);
  }

  get sampled(): boolean {
    return this.#sampled;
  }

  follow(target: number, stepS: number, timeConstantS = 0.12): void {
    this.#level = approach(this.#level, target, stepS, timeConstantS);
    if (target === 0 && this.#level < 0.001) this.#level = 0;
    this.#gate.set(this.#level, this.#ctx.currentTime, 0.03);
  }

  /**
   * `made` is the playback rate of the synthesised loop, `recorded` that of the recording, which was made at another
   * speed.
   */
  setRate(made: number, recorded: number): void {
    const rate = this.#sampled ? recorded : made;
    this.#rate.set(rate, this.#ctx.currentTime, 0.1);
    this.#twinRate?.set(rate * twinShare, this.#ctx.currentTime, 0.1);
  }

  swap(recording: AudioBuffer): void {
    const now = this.#ctx.currentTime;
    const [oldSrc, oldGain] = [this.#src, this.#srcGain.gain];
    oldGain.setValueAtTime(oldGain.value, now);
    oldGain.linearRampToValueAtTime(0, now + 0.6);
    oldSrc.stop(now + 0.7);
    this.#twin?.stop(now + 0.7);
    this.#twin = this.#twinRate = null;
    this.#sampled = true;
    this.#play(recording, 0.0001, now);
    this.#srcGain.gain.setValueAtTime(0.0001, now);
    this.#srcGain.gain.linearRampToValueAtTime(2.5, now + 0.6);
  }

  stop(atS: number): void {
    this.#src.stop(atS);
    this.#twin?.stop(atS);
  }

  #play(buffer: AudioBuffer, gain: number, atS: number): void {
    this.#srcGain = new GainNode(this.#ctx, { gain });
    this.#srcGain.connect(this.#gain);
    this.#src = this.#start(buffer, atS);
    this.#rate = new GatedParam(this.#src.playbackRate);
  }

  #start(buffer: AudioBuffer, atS: number): AudioBufferSourceNode {
    const source = new AudioBufferSourceNode(this.#ctx, { buffer, loop: true });
    source.connect(this.#srcGain);
    // Loops that share a buffer must not sound alike.
    source.start(atS, this.#random() * buffer.duration);
    return source;
  }
}

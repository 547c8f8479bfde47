import { approach } from "../../core/easing";
import { GatedParam } from "../mixer/paramGate";
import type { SoundKit } from "../ride/soundKit";
import { connected } from "../synth/voice";
import { ambienceBedGains, ambienceBedSamples, type BedKind } from "./ambienceBeds";
import { synthBed, type BedSynth } from "./bedSynth";
import type { NoiseBuffers } from "./noiseBuffers";

const outputScale = 2.6;
const levelFollowsS = 2.5;
const silentS = 8;
const audible = 0.003;
/** A shorter recording would be recognised: our own form plays below it. */
const longEnoughS = 20;
/** Without the trim that makes it as loud as a recording: there it only fills the gaps of one. */
const belowSample = 0.5;

/** One for all beds: numbers that are handed on one by one leave garbage. */
export interface BedBeat {
  /** Since the last one. */ stepS: number;
  clockS: number;
}

/** One sound of the land that goes on all the time. It takes up nothing until it is heard, and gives all back after a while. */
export class AmbienceBed {
  target = 0;
  #level = 0;
  #idleS = 0;
  #out: GainNode | null = null;
  #loudness: GatedParam | null = null;
  #pan: StereoPannerNode | null = null;
  #sample: { src: AudioBufferSourceNode; gain: GainNode; isShort: boolean } | null = null;
  #synth: BedSynth | null = null;

  constructor(
    readonly kind: BedKind,
    private readonly kit: SoundKit,
  ) {}

  /** There is nothing to do, and won't be until it gets a target. */
  get isSilent(): boolean {
    return this.target === 0 && this.#out === null && this.#level <= audible;
  }

  /** Brings the sound up to date. Water is heard on its side. */
  push({ stepS, clockS }: Readonly<BedBeat>, noises: NoiseBuffers | null, pan?: number): void {
    const {
      mix: { now },
      bank,
    } = this.kit;
    this.#level = approach(this.#level, this.target, stepS, levelFollowsS);
    if (this.#level <= audible && this.target <= audible) {
      if (!this.#out) return;
      this.#loudness?.set(0, now, 0.25);
      this.#idleS += stepS;
      if (this.#idleS > silentS) this.silence();
      return;
    }
    this.#idleS = 0;
    const out = (this.#out ??= this.#open(pan !== undefined));
    const recording = this.#sample ? null : bank.get(ambienceBedSamples[this.kind]);
    if (recording) this.#startSample(out, recording);
    // The noises may be made only after a short recording has come.
    if (!this.#synth && noises && this.#sample?.isShort !== false) this.#startSynth(out, noises);
    this.#synth?.tick?.(now, clockS);
    this.#loudness?.set(this.#level * ambienceBedGains[this.kind] * outputScale, now, 0.25);
    if (pan !== undefined) this.#pan?.pan.setTargetAtTime(pan, now, 1);
  }

  silence(): void {
    const {
      mix: { now },
      later,
    } = this.kit;
    const [out, pan, sample, synth] = [this.#out, this.#pan, this.#sample, this.#synth];
    this.#out = this.#pan = this.#sample = this.#synth = null;
    this.#idleS = 0;
    if (!out) return;
    out.gain.setTargetAtTime(0, now, 0.15);
    sample?.src.stop(now + 0.6);
    synth?.stop(now + 0.6);
    later(() => {
      for (const node of [out, pan, sample?.gain, synth?.out]) node?.disconnect();
    }, 0.9);
  }

  #open(isPlaced: boolean): GainNode {
    const { ctx } = this.kit.mix;
    const out = new GainNode(ctx, { gain: 0 });
    this.#loudness = new GatedParam(out.gain);
    const bus = this.kit.mix.input("ambient");
    if (isPlaced) connected(out, (this.#pan = new StereoPannerNode(ctx)), bus);
    else out.connect(bus);
    return out;
  }

  #startSynth(out: GainNode, noises: NoiseBuffers): void {
    this.#synth = synthBed(this.kind, this.kit.mix.ctx, noises, this.kit.random);
    if (this.#sample) this.#synth.out.gain.value = belowSample;
    this.#synth.out.connect(out);
  }

  #startSample(out: GainNode, buffer: AudioBuffer): void {
    const {
      mix: { ctx, now },
      random,
      later,
    } = this.kit;
    const isShort = buffer.duration < longEnoughS;
    const src = new AudioBufferSourceNode(ctx, {
      buffer,
      loop: true,
      playbackRate: isShort ? 0.97 + 0.06 * random() : 1,
    });
    const gain = new GainNode(ctx, { gain: 0 });
    gain.gain.setTargetAtTime(isShort ? 0.75 : 1, now, 0.6);
    connected(src, gain, out);
    src.start(now, random() * Math.max(0, buffer.duration - 0.1));
    this.#sample = { src, gain, isShort };
    const synth = this.#synth;
    if (isShort) {
      synth?.out.gain.setTargetAtTime(belowSample, now, 0.6);
      return;
    }
    this.#synth = null;
    if (!synth) return;
    synth.out.gain.setTargetAtTime(0, now, 0.6);
    synth.stop(now + 3);
    later(() => synth.out.disconnect(), 3.5);
  }
}

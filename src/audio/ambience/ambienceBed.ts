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
/**
 * Length in seconds from which a recording loops on its own. Listeners notice when a shorter one comes round, so the
 * synthesised bed plays below it.
 */
const longEnoughS = 20;
/**
 * Gain of the synthesised bed below a short recording. There it only fills gaps, and needn't be as loud as a recording.
 */
const belowSample = 0.5;

/** Timing of one update. All beds share one object, since numbers passed one by one leave garbage. */
export interface BedBeat {
  /** Seconds since the last update. */
  stepS: number;
  clockS: number;
}

/**
 * One continuous background sound, such as wind or surf. Its audio nodes exist only while it is heard and for a few
 * seconds after.
 */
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

  /** Whether updates can be left out until `target` rises again. */
  get isSilent(): boolean {
    return this.target === 0 && this.#out === null && this.#level <= audible;
  }

  /** Updates the sound. `pan` places surf and lakes to the left or right; other beds have none. */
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
    // `noises` may be ready only after a short recording has started.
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

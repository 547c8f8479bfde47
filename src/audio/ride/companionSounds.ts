import { clamp, finiteOr } from "../../core/numbers";
import { dbToGain } from "../mixer/curves";
import { whiteNoise } from "../synth/noise";
import { freewheelBuffer } from "../synth/roadLoops";
import { bufferOf, playNoise, type VoiceOut } from "../synth/voice";
import { Breathing } from "./breathing";
import { assignSlots, CompanionVoice } from "./companionVoice";
import { nearbyForSound, passedBy, type SoundNeighbour } from "./neighbours";
import { resetRideSoundState, rideSoundState } from "./rideSoundState";
import type { SoundFrameState } from "./soundFrame";
import type { SoundKit, SoundPart } from "./soundKit";

const mostVoices = 3;
const swishEveryS = 2;
/** Gain of the air around a passing rider, whose tyres would drown it otherwise. */
const swishOverTyresDb = 4;
/** Gain of other riders and of the breath, which the rider's own bike would cover otherwise. */
const overOwnBikeDb = 4;
/**
 * Lifts the upper half of other riders' sounds, where the rider's own bike leaves room for their chain and tread. The
 * lower half drowns in its tyres, whatever the level.
 */
const brilliance = { type: "peaking", frequency: 4500, Q: 0.6, gain: 7 } as const;
/** Seconds between two updates. Nobody hears finer steps, and each leaves garbage. */
const followEveryS = 0.13;
const longFrameS = 0.09;
const nobody: SoundNeighbour[] = [];

/**
 * Sounds of other riders nearby, and the rider's own breath. Also keeps `rideSoundState` up to date for the sounds of
 * the rider's bike.
 */
export class CompanionSounds implements SoundPart {
  readonly #kit: SoundKit;
  readonly #breathing = new Breathing();
  readonly #alongBefore = new Map<string, number>();
  readonly #near: SoundNeighbour[] = [];
  /** Output of the breath, and of the other riders after their filter. */
  #out: GainNode | null = null;
  #others: BiquadFilterNode | null = null;
  #noise: AudioBuffer | null = null;
  #voices: readonly CompanionVoice[] = [];
  #frames = 0;
  #clockS = 0;
  #waitedS = 0;
  #disposed = false;

  constructor(kit: SoundKit) {
    this.#kit = kit;
    // The bike loads its recordings before the first frame. Without this they would go into a bank of its own, be
    // fetched twice and found by nobody.
    rideSoundState.bank = kit.bank;
    try {
      this.#build(kit);
    } catch (error) {
      console.warn("Klang: Mitfahrer und Atmen nicht aufgebaut", error);
      this.#out = null;
    }
  }

  frame(state: SoundFrameState): void {
    if (this.#disposed) return;
    const { wet, gradePct, brake, ftpW, standing } = state;
    rideSoundState.wet = wet;
    rideSoundState.gradePct = gradePct;
    rideSoundState.brake = brake;
    rideSoundState.ftpW = ftpW;
    rideSoundState.standing = standing;
    rideSoundState.bank = this.#kit.bank;
    // Keeps the state fresh, also in a pause. Reading the clock leaves garbage, so every fourth frame will do, unless
    // the page stood still so long that the bike would take the state for stale.
    if (this.#frames++ % 4 === 0 || state.dt > longFrameS) rideSoundState.at = performance.now() / 1000;
    if (!this.#out) return;
    const step = clamp(finiteOr(state.dt, 0), 0, 0.1);
    this.#clockS += step;
    this.#waitedS += step;
    if (this.#waitedS < followEveryS) return;
    this.#breathing.update(this.#waitedS, state, this.#kit.settings().breath, this.#kit.random, this.#voiceOut);
    this.#ride(state, this.#waitedS);
    this.#waitedS = 0;
  }

  dispose(): void {
    if (this.#disposed) return;
    this.#disposed = true;
    resetRideSoundState();
    const out = this.#out;
    this.#out = null;
    if (!out) return;
    const {
      mix: { now },
      later,
    } = this.#kit;
    out.gain.setTargetAtTime(0, now, 0.04);
    for (const voice of this.#voices) voice.stop(now + 0.3);
    later(() => out.disconnect(), 0.4);
  }

  #build({ mix, budget, random }: SoundKit): void {
    const { ctx } = mix;
    const rate = Math.min(ctx.sampleRate, 24_000);
    const noise = (this.#noise = bufferOf(ctx, whiteNoise(rate, 2.1, 31), rate));
    const freewheel = bufferOf(ctx, freewheelBuffer(ctx.sampleRate, 48, 40, 33), ctx.sampleRate);
    const out = (this.#out = new GainNode(ctx, { gain: dbToGain(overOwnBikeDb) }));
    out.connect(mix.input("fx"));
    const others = (this.#others = new BiquadFilterNode(ctx, brilliance));
    others.connect(out);
    this.#voices = Array.from(
      { length: Math.min(mostVoices, budget.riders) },
      () => new CompanionVoice(others, { noise, freewheel }, random),
    );
  }

  readonly #voiceOut = (): VoiceOut | null => {
    const { mix, random } = this.#kit;
    return this.#out && mix.running
      ? { ctx: mix.ctx, dest: this.#out, t: mix.now + 0.01, noise: this.#noise, random }
      : null;
  };

  #ride({ phase, selfId, riders, speedMs }: SoundFrameState, step: number): void {
    const { now, running } = this.#kit.mix;
    const isOnRoad = phase === "ride" || phase === "finish" || phase === "countdown";
    const near =
      isOnRoad && riders.size > 1 ? nearbyForSound(selfId, riders, this.#voices.length, 40, this.#near) : nobody;
    assignSlots(this.#voices, near);
    for (const voice of this.#voices) {
      const rider = riderOf(voice, near);
      voice.update(rider, step, now, running);
      if (
        !rider ||
        this.#clockS - voice.lastPassS <= swishEveryS ||
        !passedBy(this.#alongBefore.get(rider.id), rider.along, rider.lateral)
      )
        continue;
      voice.lastPassS = this.#clockS;
      this.#swish(rider.pan, Math.abs(rider.speedMs - speedMs));
    }
    for (const { id, along } of near) this.#alongBefore.set(id, along);
    if (this.#alongBefore.size === near.length) return;
    for (const id of this.#alongBefore.keys()) if (!near.some((rider) => rider.id === id)) this.#alongBefore.delete(id);
  }

  /** Air that one rider pushes past another. */
  #swish(pan: number, relativeMs: number): void {
    const [out, others] = [this.#voiceOut(), this.#others];
    if (!out?.noise || !others) return;
    const { ctx, t, noise, random } = out;
    const side = pan === 0 ? 0.3 : 0.7 * Math.sign(pan);
    // The air that closes behind the passing rider, never twice in the same way.
    const [wakeHz, wakeS] = [700 + 700 * random(), 1.1 + 0.9 * random()];
    playNoise(
      { ...out, dest: others },
      {
        filter: { type: "bandpass", hz: wakeHz, q: 0.8, toHz: 0.45 * wakeHz },
        peak: 0.08 + 0.02 * Math.min(5, relativeMs),
        attackS: 0.4 * wakeS,
        lengthS: wakeS,
        soft: true,
        floor: 0.004,
      },
    );
    const source = new AudioBufferSourceNode(ctx, { buffer: noise, loop: true });
    const band = new BiquadFilterNode(ctx, { type: "bandpass", frequency: 500, Q: 1.3 });
    const gain = new GainNode(ctx, { gain: 0.0001 });
    const place = new StereoPannerNode(ctx, { pan: 0.4 * side });
    band.frequency.setValueAtTime(500, t);
    band.frequency.exponentialRampToValueAtTime(2400, t + 0.25);
    band.frequency.exponentialRampToValueAtTime(800, t + 0.6);
    gain.gain.setValueAtTime(0.0001, t);
    gain.gain.exponentialRampToValueAtTime(
      dbToGain(swishOverTyresDb) * Math.min(0.12, 0.04 + 0.012 * relativeMs),
      t + 0.22,
    );
    gain.gain.exponentialRampToValueAtTime(0.0001, t + 0.6);
    place.pan.setValueAtTime(0.4 * side, t);
    place.pan.linearRampToValueAtTime(side, t + 0.5);
    source.connect(band).connect(gain).connect(place).connect(others);
    source.start(t, random() * 1.5);
    source.stop(t + 0.7);
    source.onended = () => place.disconnect();
  }
}

function riderOf(voice: CompanionVoice, near: readonly SoundNeighbour[]): SoundNeighbour | undefined {
  for (const rider of near) if (rider.id === voice.id) return rider;
  return undefined;
}

import { approach } from "../../core/easing";
import { clamp } from "../../core/numbers";
import { textHash } from "../../core/random";
import { chainLevel, isCoasting, ratchetHz, rollBandHz, rollLevel } from "../bike/bikeCurves";
import { shiftShot } from "../bike/rideShots";
import { dbToGain } from "../mixer/curves";
import { GatedParam } from "../mixer/paramGate";
import { connected, playVoice } from "../synth/voice";
import { behindCutoff, type SoundNeighbour } from "./neighbours";

const free = 0.002;
const ratchetOverTyresDb = 5;
const shiftOverTyresDb = 5;
/** Playback rate at which noise becomes a level that wanders about twice a second and never repeats. */
const wanderRate = 0.0001;
const pedalsBetweenShiftsS = [16, 24] as const;

export interface CompanionLoops {
  noise: AudioBuffer;
  freewheel: AudioBuffer;
}

/** Tyres, chain and freewheel of one other bike. A few of these run all the time, and are lent to the riders nearby. */
export class CompanionVoice {
  id: string | null = null;
  lastPassS = -1e9;
  #level = 0;
  readonly #out: GatedParam;
  readonly #pan: GatedParam;
  readonly #lowPass: GatedParam;
  readonly #tyreHz: GatedParam;
  readonly #tyre: GatedParam;
  readonly #chain: GatedParam;
  readonly #free: GatedParam;
  readonly #rate: GatedParam;
  readonly #legs: GatedParam;
  readonly #timbre: AudioParam;
  readonly #sources: readonly AudioScheduledSourceNode[];
  readonly #shifter: GainNode;
  /** Timbre of the rider who has just taken over this voice; 0 once it is set. */
  #timbreHz = 0;
  #cadenceRpm = 0;
  #shiftInS: number;

  constructor(
    dest: AudioNode,
    private readonly loops: CompanionLoops,
    private readonly random: () => number,
  ) {
    const { noise, freewheel } = loops;
    const ctx = dest.context;
    const gain = () => new GainNode(ctx, { gain: 0 });
    const lowPass = new BiquadFilterNode(ctx, { type: "lowpass", frequency: 9000 });
    const [out, pan] = [gain(), new StereoPannerNode(ctx)];
    connected(lowPass, out, pan, dest);
    const loop = (buffer: AudioBuffer, playbackRate = 1) => {
      const source = new AudioBufferSourceNode(ctx, { buffer, loop: true, playbackRate });
      source.start(ctx.currentTime + 0.02, random() * buffer.duration);
      return source;
    };
    const [rolling, clicking] = [loop(noise), loop(freewheel)];
    const tyreBand = new BiquadFilterNode(ctx, { type: "bandpass", Q: 0.8 });
    const [tyre, chain, ratchet] = [gain(), gain(), gain()];
    // No road is even, and no two pairs of tyres sing alike.
    const road = new GainNode(ctx, { gain: 0.84 });
    const wander = loop(noise, wanderRate);
    connected(wander, new GainNode(ctx, { gain: 0.5 })).connect(road.gain);
    const timbre = new BiquadFilterNode(ctx, { type: "peaking", frequency: 900, Q: 1.5, gain: 5 });
    connected(
      rolling,
      tyreBand,
      timbre,
      new BiquadFilterNode(ctx, { type: "highshelf", frequency: 1800, gain: -9 }),
      road,
      tyre,
      lowPass,
    );
    // Gain of the chain, which swells with each leg's pull. It is negative because tyres and chain share one noise:
    // with equal signs, they would cancel each other out where they are equally loud.
    const pull = new GainNode(ctx, { gain: -1 });
    const legs = new OscillatorNode(ctx, { frequency: 2.8 });
    connected(legs, new GainNode(ctx, { gain: 0.8 })).connect(pull.gain);
    connected(wander, new GainNode(ctx, { gain: 0.5 })).connect(legs.frequency);
    legs.start(ctx.currentTime + 0.02 + 0.3 * random());
    connected(rolling, new BiquadFilterNode(ctx, { type: "bandpass", frequency: 2700, Q: 2 }), pull, chain, lowPass);
    connected(clicking, new GainNode(ctx, { gain: dbToGain(ratchetOverTyresDb) }), ratchet, lowPass);
    this.#sources = [rolling, clicking, wander, legs];
    this.#shifter = new GainNode(ctx, { gain: dbToGain(shiftOverTyresDb) });
    // Leaves out the low thump in the frame, which only the rider of that bike hears.
    connected(this.#shifter, new BiquadFilterNode(ctx, { type: "highpass", frequency: 900 }), lowPass);
    this.#shiftInS = this.#untilShift();
    this.#legs = new GatedParam(legs.frequency, 0.05, 0);
    this.#timbre = timbre.frequency;
    this.#out = new GatedParam(out.gain, 0.002, 0.03);
    this.#pan = new GatedParam(pan.pan, 0.02, 0);
    this.#lowPass = new GatedParam(lowPass.frequency, 0, 0.02);
    this.#tyreHz = new GatedParam(tyreBand.frequency, 0, 0.02);
    this.#tyre = new GatedParam(tyre.gain, 0.002, 0.03);
    this.#chain = new GatedParam(chain.gain, 0.002, 0.03);
    this.#free = new GatedParam(ratchet.gain, 0.002, 0.03);
    this.#rate = new GatedParam(clicking.playbackRate, 0, 0.01);
  }

  get isFree(): boolean {
    return this.#level < free;
  }

  /** Follows a rider, or fades away without one. `running` is whether the mixer runs, which gear changes need. */
  update(rider: SoundNeighbour | undefined, stepS: number, now: number, running = true): void {
    const target = rider ? 0.7 * rider.gain : 0;
    this.#level = approach(this.#level, target, stepS, 0.15);
    this.#out.set(target === 0 && this.#level < free ? 0 : this.#level, now, 0.05);
    if (!rider) return;
    const { speedMs, cadenceRpm, powerW, pan, along } = rider;
    const coasts = isCoasting(speedMs, cadenceRpm, powerW);
    // At the start line, computer riders already have their watts.
    const pedals = speedMs > 0 && !coasts;
    this.#pan.set(pan, now, 0.08);
    this.#lowPass.set(behindCutoff(along), now, 0.1);
    this.#tyreHz.set(rollBandHz(speedMs), now, 0.1);
    this.#tyre.set(0.22 * rollLevel(speedMs), now, 0.1);
    this.#chain.set(pedals ? 0.8 * chainLevel(cadenceRpm, powerW, 250, false) : 0, now, 0.15);
    this.#free.set(coasts ? 0.09 : 0, now, coasts ? 0.15 : 0.04);
    this.#rate.set(clamp(ratchetHz(speedMs) / 40, 0.2, 3), now, 0.1);
    if (cadenceRpm !== this.#cadenceRpm) {
      this.#cadenceRpm = cadenceRpm;
      this.#legs.set(clamp(cadenceRpm, 20, 150) / 30, now, 0.2);
    }
    if (this.#timbreHz > 0) {
      this.#timbre.setTargetAtTime(this.#timbreHz, now, 0.02);
      this.#timbreHz = 0;
    }
    if (!pedals || cadenceRpm < 20 || (this.#shiftInS -= stepS) > 0) return;
    this.#shiftInS = this.#untilShift();
    if (running) this.#shift(clamp(powerW / 400, 0, 1), now + 0.01);
  }

  /** Gives this voice to another rider. */
  lendTo(id: string): void {
    this.id = id;
    this.#timbreHz = 420 * 5 ** ((textHash(id) % 97) / 97);
  }

  #untilShift(): number {
    const [least, spread] = pedalsBetweenShiftsS;
    return least + spread * this.random();
  }

  #shift(load: number, t: number): void {
    const random = this.random;
    const out = { ctx: this.#shifter.context, dest: this.#shifter, t, noise: this.loops.noise, random };
    for (const voice of shiftShot(random() < 0.5, load, random).voices) playVoice(out, voice);
  }

  stop(atS: number): void {
    for (const source of this.#sources) source.stop(atS);
  }
}

/** Gives the wanted riders a voice, as far as any are free. A voice stays with its rider until it has faded away. */
export function assignSlots(
  voices: readonly Pick<CompanionVoice, "id" | "isFree" | "lendTo">[],
  wanted: readonly { id: string }[],
): void {
  const isWanted = (id: string | null) => wanted.some((rider) => rider.id === id);
  for (const { id } of wanted) {
    if (voices.some((voice) => voice.id === id)) continue;
    const voice = voices.find((each) => each.isFree && !isWanted(each.id));
    if (!voice) return;
    voice.lendTo(id);
  }
}

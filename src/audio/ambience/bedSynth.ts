import { dbToGain } from "../mixer/curves";
import { connected } from "../synth/voice";
import type { BedKind } from "./ambienceBeds";
import type { NoiseBuffers } from "./noiseBuffers";
import { bedTrimsDb } from "./trims";

/** A continuous background sound that is synthesised. */
export interface BedSynth {
  out: GainNode;
  /** Lets it swell and ebb. `clockS` counts through the ride. */
  tick?: (nowS: number, clockS: number) => void;
  stop: (atS: number) => void;
}

const turn = 2 * Math.PI;
const wave = (t: number, periodS: number, phase = 0) => Math.sin((turn * t) / periodS + phase);

export const slowSwell = (t: number): number =>
  0.35 + (0.65 * (0.5 * wave(t, 13) + 0.3 * wave(t, 7.1, 2) + 0.2 * wave(t, 29, 4) + 1)) / 2;
export const surfSwell = (t: number): number =>
  0.2 + 0.8 * ((0.6 * wave(t, 8.3) + 0.4 * wave(t, 11.7, 1.3) + 1) / 2) ** 1.5;
export const lakeLapping = (t: number): number => 0.4 + (0.6 * (0.5 * wave(t, 2.7) + 0.5 * wave(t, 3.9, 0.7) + 1)) / 2;

type Filter = readonly [type: BiquadFilterType, hz: number, q?: number];
const plainQ = 0.707;

/** Builds one bed out of noise, filters and oscillators. */
class BedKit {
  readonly out: GainNode;
  readonly #sources: AudioScheduledSourceNode[] = [];

  constructor(
    readonly ctx: BaseAudioContext,
    private readonly noises: NoiseBuffers,
    private readonly random: () => number,
    trimDb: number,
  ) {
    this.out = new GainNode(ctx, { gain: 0.7 * dbToGain(trimDb) });
  }

  /**
   * Sends looped noise through filters and a gain into `dest`. Returns the filters and the gain, so that they can be
   * varied.
   */
  noise(
    colour: keyof NoiseBuffers,
    filters: readonly Filter[],
    gain: number,
    dest: AudioNode = this.out,
  ): { filters: BiquadFilterNode[]; gain: AudioParam } {
    const buffer = this.noises[colour];
    const source = new AudioBufferSourceNode(this.ctx, { buffer, loop: true });
    const nodes = filters.map(
      ([type, frequency, Q = plainQ]) => new BiquadFilterNode(this.ctx, { type, frequency, Q }),
    );
    const last = new GainNode(this.ctx, { gain });
    connected(source, ...nodes, last, dest);
    source.start(this.ctx.currentTime, this.random() * buffer.duration);
    this.#sources.push(source);
    return { filters: nodes, gain: last.gain };
  }

  oscillator(hz: number, ...others: AudioNode[]): AudioNode {
    const source = new OscillatorNode(this.ctx, { frequency: hz });
    source.start();
    this.#sources.push(source);
    return connected(source, ...others);
  }

  /** Moves a parameter to and fro by `depth`. */
  sway(param: AudioParam, hz: number, depth: number): void {
    this.oscillator(hz, new GainNode(this.ctx, { gain: depth })).connect(param);
  }

  gain(value: number): GainNode {
    return new GainNode(this.ctx, { gain: value });
  }

  stop(atS: number): void {
    for (const source of this.#sources) source.stop(atS);
  }
}

type Tick = (nowS: number, t: number) => void;

const recipes: Readonly<Record<BedKind, (kit: BedKit) => Tick | void>> = {
  forest(kit) {
    const { gain } = kit.noise(
      "pink",
      [
        ["lowpass", 1600],
        ["highpass", 250],
      ],
      0.2,
    );
    return (now, t) => gain.setTargetAtTime(0.1 + 0.16 * slowSwell(t), now, 0.3);
  },
  meadow(kit) {
    const { gain } = kit.noise("pink", [["bandpass", 3000, 0.6]], 0.1);
    return (now, t) => gain.setTargetAtTime(0.07 + 0.05 * slowSwell(t), now, 0.3);
  },
  night(kit) {
    for (const [carrier, chirp, pulse, level] of [
      [4300, 27, 0.9, 0.05],
      [4750, 31, 1.3, 0.035],
    ]) {
      const [a, b] = [kit.gain(0.5), kit.gain(0.5)];
      kit.oscillator(carrier, a, b, kit.gain(level), kit.out);
      kit.sway(a.gain, chirp, 0.5);
      kit.sway(b.gain, pulse, 0.5);
    }
  },
  lake(kit) {
    const deep = kit.noise(
      "pink",
      [
        ["lowpass", 650],
        ["highpass", 120],
      ],
      0.3,
    );
    const drops = kit.noise("white", [["bandpass", 1800, 1]], 0.03);
    return (now, t) => {
      const laps = lakeLapping(t);
      deep.gain.setTargetAtTime(0.3 * laps, now, 0.2);
      drops.gain.setTargetAtTime(0.03 * laps * laps, now, 0.2);
    };
  },
  surf(kit) {
    const roll = kit.noise("pink", [["lowpass", 600]], 0.4);
    const foam = kit.noise("white", [["highpass", 2500]], 0.04);
    return (now, t) => {
      const swell = surfSwell(t);
      roll.filters[0].frequency.setTargetAtTime(350 + 1500 * swell, now, 0.3);
      roll.gain.setTargetAtTime(0.45 * swell, now, 0.3);
      foam.gain.setTargetAtTime(0.05 * swell * swell, now, 0.3);
    };
  },
  stream(kit) {
    kit.noise("white", [["bandpass", 1500, 0.7]], 0.07);
    const high = kit.noise("white", [["bandpass", 3200, 2]], 0.06);
    const middle = kit.noise("white", [["bandpass", 2300, 2]], 0.05);
    kit.sway(high.filters[0].frequency, 5.3, 600);
    kit.sway(middle.filters[0].frequency, 3.1, 420);
  },
  wind(kit) {
    const {
      filters: [band],
      gain,
    } = kit.noise("pink", [["bandpass", 450, 0.9]], 0.3);
    return (now, t) => {
      const swell = slowSwell(t);
      band.frequency.setTargetAtTime(300 + 400 * swell, now, 0.4);
      gain.setTargetAtTime(0.4 * swell, now, 0.4);
    };
  },
  desert(kit) {
    const {
      filters: [band],
      gain,
    } = kit.noise("pink", [["bandpass", 450, 0.7]], 0.3);
    return (now, t) => {
      const swell = slowSwell(t);
      band.frequency.setTargetAtTime(500 + 400 * swell, now, 0.4);
      gain.setTargetAtTime(0.25 * swell, now, 0.4);
    };
  },
  rain(kit) {
    kit.noise(
      "white",
      [
        ["highpass", 1800],
        ["lowpass", 9000],
      ],
      0.09,
    );
    kit.noise("pink", [["bandpass", 900, 0.5]], 0.08);
  },
  city(kit) {
    kit.noise("pink", [["lowpass", 450]], 0.35);
    kit.noise("pink", [["bandpass", 1200, 0.6]], 0.06);
  },
  winter(kit) {
    const { gain } = kit.noise("pink", [["lowpass", 500]], 0.1);
    return (now, t) => gain.setTargetAtTime(0.06 + 0.06 * slowSwell(t), now, 0.4);
  },
  cicadas(kit) {
    const [a, b] = [kit.gain(0.6), kit.gain(0.7)];
    kit.noise("white", [["bandpass", 5200, 6]], 1, a);
    connected(a, b, kit.gain(0.15), kit.out);
    kit.sway(a.gain, 0.13, 0.4);
    kit.sway(b.gain, 70, 0.3);
  },
};

export function synthBed(kind: BedKind, ctx: BaseAudioContext, noises: NoiseBuffers, random: () => number): BedSynth {
  const kit = new BedKit(ctx, noises, random, bedTrimsDb[kind]);
  const phaseS = 30 * random();
  const tick = recipes[kind](kit);
  return {
    out: kit.out,
    stop: (atS) => kit.stop(atS),
    ...(tick && { tick: (nowS: number, clockS: number) => tick(nowS, clockS + phaseS) }),
  };
}

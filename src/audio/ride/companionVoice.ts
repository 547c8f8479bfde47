import { approach } from "../../core/easing";
import { clamp } from "../../core/numbers";
import { chainLevel, isCoasting, ratchetHz, rollBandHz, rollLevel } from "../bike/bikeCurves";
import { GatedParam } from "../mixer/paramGate";
import { connected } from "../synth/voice";
import { behindCutoff, type SoundNeighbour } from "./neighbours";

const free = 0.002;

export interface CompanionLoops { noise: AudioBuffer; freewheel: AudioBuffer }

/** The tyres, chain and freewheel of one other bike. It runs all the time; whoever is near is given a free one. */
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
  readonly #sources: readonly AudioBufferSourceNode[];

  constructor(dest: AudioNode, { noise, freewheel }: CompanionLoops, random: () => number) {
    const ctx = dest.context;
    const gain = () => new GainNode(ctx, { gain: 0 });
    const lowPass = new BiquadFilterNode(ctx, { type: "lowpass", frequency: 9000 });
    const [out, pan] = [gain(), new StereoPannerNode(ctx)];
    connected(lowPass, out, pan, dest);
    const loop = (buffer: AudioBuffer) => {
      const source = new AudioBufferSourceNode(ctx, { buffer, loop: true });
      source.start(ctx.currentTime + 0.02, random() * buffer.duration);
      return source;
    };
    const [rolling, clicking] = [loop(noise), loop(freewheel)];
    const tyreBand = new BiquadFilterNode(ctx, { type: "bandpass", Q: 0.8 });
    const [tyre, chain, ratchet] = [gain(), gain(), gain()];
    connected(rolling, tyreBand, tyre, lowPass);
    connected(rolling, new BiquadFilterNode(ctx, { type: "bandpass", frequency: 2700, Q: 2 }), chain, lowPass);
    connected(clicking, ratchet, lowPass);
    this.#sources = [rolling, clicking];
    this.#out = new GatedParam(out.gain, 0.002, 0.03);
    this.#pan = new GatedParam(pan.pan, 0.02, 0);
    this.#lowPass = new GatedParam(lowPass.frequency, 0, 0.02);
    this.#tyreHz = new GatedParam(tyreBand.frequency, 0, 0.02);
    this.#tyre = new GatedParam(tyre.gain, 0.002, 0.03);
    this.#chain = new GatedParam(chain.gain, 0.002, 0.03);
    this.#free = new GatedParam(ratchet.gain, 0.002, 0.03);
    this.#rate = new GatedParam(clicking.playbackRate, 0, 0.01);
  }

  get isFree(): boolean { return this.#level < free; }

  /** Without a rider it fades away. */
  update(rider: SoundNeighbour | undefined, stepS: number, now: number): void {
    const target = rider ? 0.7 * rider.gain : 0;
    this.#level = approach(this.#level, target, stepS, 0.15);
    this.#out.set(target === 0 && this.#level < free ? 0 : this.#level, now, 0.05);
    if (!rider) return;
    const { speedMs, cadenceRpm, powerW, pan, along } = rider;
    const coasts = isCoasting(speedMs, cadenceRpm, powerW);
    this.#pan.set(pan, now, 0.08);
    this.#lowPass.set(behindCutoff(along), now, 0.1);
    this.#tyreHz.set(rollBandHz(speedMs), now, 0.1);
    this.#tyre.set(0.22 * rollLevel(speedMs), now, 0.1);
    this.#chain.set(coasts ? 0 : 0.8 * chainLevel(cadenceRpm, powerW, 250, false), now, 0.15);
    this.#free.set(coasts ? 0.09 : 0, now, coasts ? 0.15 : 0.04);
    this.#rate.set(clamp(ratchetHz(speedMs) / 40, 0.2, 3), now, 0.1);
  }

  stop(atS: number): void { for (const source of this.#sources) source.stop(atS); }
}

/** Gives each wanted rider a voice. A voice stays with its rider until it has faded away. */
export function assignSlots(voices: readonly Pick<CompanionVoice, "id" | "isFree">[], wanted: readonly { id: string }[]): void {
  const isWanted = (id: string | null) => wanted.some((rider) => rider.id === id);
  for (const { id } of wanted) {
    if (voices.some((voice) => voice.id === id)) continue;
    const voice = voices.find((each) => each.isFree && !isWanted(each.id));
    if (!voice) return;
    voice.id = id;
  }
}

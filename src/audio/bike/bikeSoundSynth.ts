import { inSlices } from "../../core/inSlices";
import { clamp, finiteOr } from "../../core/numbers";
import { SampleBank } from "../catalog/sampleBank";
import { soundEntry, soundIdsWithPrefix } from "../catalog/soundCatalog";
import { bedDuckDepth, clamp01 } from "../mixer/curves";
import { getSoundMixer, type SoundMixer } from "../mixer/soundMixer";
import { rideSoundState, rideSoundStateFresh } from "../ride/rideSoundState";
import { crowdCheerSteps } from "../synth/crowdLoop";
import { bufferOf, connected, panned, playNoise, type VoiceOut } from "../synth/voice";
import { bikeLoops } from "./bikeLoops";
import {
  beepShot,
  bigBellShot,
  bikeBellShot,
  chimeShot,
  clankShot,
  engageShot,
  fanfareShot,
  fireworkShots,
  jointShot,
  pebbleShot,
  playShot,
  shiftShot,
  shotGain,
  sparkleShot,
  whistlesShot,
  whooshVoices,
  type ShotRecipe,
} from "./rideShots";
import { type BikeSoundInput, RidingNoise } from "./ridingNoise";

const sliceMs = 4;
/** Seconds between two changes to the noise of riding. Nobody hears finer steps, and each leaves garbage. */
const followEveryS = 0.099;
const crowdRate = 22_050;
const preloaded = [
  "so_bike_bell_01",
  ...["so_chain_shift_", "so_brake_", "so_crowd_cheer_", "so_bell_big_", "so_jingle_"].flatMap(soundIdsWithPrefix),
];
const quickest = (ids: readonly string[], sign: 1 | -1) =>
  [...ids].sort((a, b) => sign * ((soundEntry(a)?.dur ?? 0) - (soundEntry(b)?.dur ?? 0))).slice(0, 1);

/** Sounds of the rider's own bike, and short ones for what happens in a ride. */
export class BikeSoundSynth {
  readonly #mix: SoundMixer | null;
  readonly #random: () => number;
  #ownBank: SampleBank | null = null;
  #riding: RidingNoise | null = null;
  readonly #building = new AbortController();
  /** Resolves when all loops are synthesised, or that has failed. Those that are ready play already. */
  readonly built: Promise<void>;
  #cheerBuf: AudioBuffer | null = null;
  #crowd: Promise<void> | null = null;

  /** Whether effects are on: 0 or 1, and −1 before the first frame. */
  #vol: -1 | 0 | 1 = -1;
  #isDucked = false;
  /** Whether `rideSoundState` is up to date. If so, a `RideSoundDirector` drives the mixer. */
  #isTold = false;
  #waitedS = 0;
  readonly #lastShot = new Map<string, string>();
  #disposed = false;

  constructor(mix: SoundMixer | null = getSoundMixer(), random: () => number = Math.random) {
    this.#mix = mix;
    this.#random = random;
    this.built = mix ? this.#build(mix) : Promise.resolve();
  }

  get ready(): boolean {
    return this.#mix !== null && this.#riding !== null && !this.#disposed && this.#mix.running;
  }

  /** Loads recordings and synthesises the cheering crowd, which takes a while. */
  prepare(): void {
    const mix = this.#mix;
    if (!mix || !this.#riding || this.#disposed) return;
    void this.bank()?.preload(preloaded);
    this.#crowd ??= this.#inSlices(crowdCheerSteps(Math.min(mix.ctx.sampleRate, crowdRate), 4.2, 21)).then((data) => {
      this.#cheerBuf = data && bufferOf(mix.ctx, data, Math.min(mix.ctx.sampleRate, crowdRate));
    });
  }

  update(dt: number, input: Readonly<BikeSoundInput>): void {
    const [mix, riding] = [this.#mix, this.#riding];
    if (!mix || !riding || this.#disposed) return;
    const { now } = mix;
    const { out, bedDuck } = riding.graph;
    this.#waitedS += clamp(finiteOr(dt, 0), 0, 0.1);
    const isDue = this.#waitedS >= followEveryS;
    if (isDue || !this.#isTold) this.#isTold = rideSoundStateFresh();
    if (!this.#isTold) {
      mix.setVolumes({ fx: input.volume, ambient: 0, music: 0 });
      mix.setPaused(false);
      mix.tick();
    }
    const vol = input.volume > 0 ? 1 : 0;
    if (vol !== this.#vol) {
      this.#vol = vol;
      out.gain.setTargetAtTime(vol, now, 0.05);
    }
    const { ducking } = mix;
    if (ducking > 0 || this.#isDucked)
      bedDuck.setTargetAtTime(1 - (1 - bedDuckDepth) * ducking, now, ducking > 0.5 ? 0.02 : 0.15);
    this.#isDucked = ducking > 0;
    if (!isDue) return;
    riding.follow(this.#waitedS, now, this.#isTold ? rideSoundState : null, input);
    this.#waitedS = 0;
  }

  engage(): void {
    this.#play(engageShot);
  }
  joint(speedMs: number): void {
    this.#play(jointShot(speedMs, this.#random));
  }
  pebble(speedMs: number): void {
    this.#play(pebbleShot(speedMs, this.#random));
  }
  clank(speedMs: number): void {
    this.#play(clankShot(speedMs, this.#random));
  }

  shift(up: boolean): void {
    const load = this.#riding?.load ?? 0;
    if (this.shot("so_chain_shift_", 0.5 + 0.4 * load, (up ? 1.04 : 0.96) * (0.97 + 0.06 * this.#random()))) return;
    this.#play(shiftShot(up, load, this.#random));
  }

  /** Rings the bike's own bell, or the big one of the last lap. */
  bell(isBig = false): void {
    if (!isBig) {
      if (!this.shot("so_bike_bell_01", 0.6, 0.98 + 0.04 * this.#random(), 0.15)) this.#play(bikeBellShot);
      return;
    }
    if (!this.outNow()) return;
    this.#mix?.duck(2.5);
    if (!this.shot("so_bell_big_", 0.8, 1, 0.5)) this.#play(bigBellShot(this.#random));
  }

  cheer(strength = 0.8): void {
    if (!this.outNow()) return;
    const n = clamp01(strength);
    this.#mix?.duck(3);
    if (this.shot("so_crowd_cheer_", 1.1 * n, 0.96 + 0.08 * this.#random(), 0.3)) return;
    this.prepare();
    if (this.#cheerBuf) this.#playCrowd(n);
    else void this.#crowd?.then(() => this.#playCrowd(n));
  }

  /** Plays a firework that bangs after `delayS`, with a whistle right before. */
  firework(delayS: number, whistleS = 0.9): void {
    for (const recipe of fireworkShots(delayS, whistleS, this.#random)) this.#play(recipe);
  }

  whoosh(): void {
    const out = this.outNow();
    if (!out || !this.#riding) return;
    const gain = new GainNode(out.ctx, { gain: 10 ** (6 / 20) });
    const pan = new StereoPannerNode(out.ctx, { pan: -0.6 });
    pan.pan.setValueAtTime(-0.6, out.t);
    pan.pan.linearRampToValueAtTime(0.6, out.t + 0.65);
    gain.connect(pan).connect(out.dest);
    gain.connect(new GainNode(out.ctx, { gain: 0.2 })).connect(this.#riding.graph.send);
    for (const voice of whooshVoices) playNoise({ ...out, dest: gain }, voice);
  }

  fanfare(isBest: boolean): void {
    if (!this.outNow()) return;
    this.#mix?.duck(isBest ? 4 : 3);
    if (!this.shot("so_jingle_", 0.9, 1, 0.35, 0, (ids) => quickest(ids, isBest ? -1 : 1)))
      this.#play(fanfareShot(isBest));
  }

  chime(isHigh = false): void {
    this.#play(chimeShot(isHigh));
  }
  beep(isStart: boolean): void {
    this.#play(beepShot(isStart));
  }
  sparkle(): void {
    this.#play(sparkleShot);
  }

  /**
   * Plays one of the recordings whose ids begin with `prefix`, and not the same twice in a row if another is ready.
   * Returns whether any was.
   */
  shot(
    prefix: string,
    gain: number,
    rate = 1,
    verb = 0,
    pan = 0,
    pick: (ids: readonly string[]) => readonly string[] = (ids) => ids,
  ): boolean {
    const out = this.outNow();
    const bank = this.bank();
    if (!out || !bank) return false;
    const ready = pick(soundIdsWithPrefix(prefix)).filter((id) => bank.get(id) !== null);
    const fresh = ready.length > 1 ? ready.filter((id) => id !== this.#lastShot.get(prefix)) : ready;
    const id = fresh[Math.floor(this.#random() * fresh.length)];
    const buffer = id === undefined ? null : bank.get(id);
    if (id === undefined || !buffer) return false;
    this.#lastShot.set(prefix, id);
    this.#playBuffer(out, buffer, { gain: 0.45 * gain, rate, verb, pan });
    return true;
  }

  /** Where short sounds go. Null while nothing may sound: they are then left out, not kept for later. */
  outNow(): VoiceOut | null {
    const [mix, graph] = [this.#mix, this.#riding?.graph];
    if (!mix || !graph || this.#disposed || this.#vol === 0 || !mix.running) return null;
    return { ctx: mix.ctx, dest: graph.shots, t: mix.now + 0.01, noise: graph.noise, random: this.#random };
  }

  /** The recordings, shared with the other sounds of the ride if there are any. */
  bank(): SampleBank | null {
    if (!this.#mix) return null;
    return rideSoundState.bank ?? (this.#ownBank ??= new SampleBank(this.#mix.ctx));
  }

  dispose(): void {
    if (this.#disposed) return;
    this.#disposed = true;
    this.#building.abort();
    this.#fallSilent();
    this.#mix?.release();
  }

  #fallSilent(): void {
    const [mix, riding] = [this.#mix, this.#riding];
    this.#riding = null;
    if (!mix || !riding) return;
    const { now } = mix;
    const { out, send } = riding.graph;
    out.gain.setTargetAtTime(0, now, 0.04);
    riding.stop(now + 0.3);
    setTimeout(() => {
      out.disconnect();
      send.disconnect();
    }, 400);
  }

  async #build(mix: SoundMixer): Promise<void> {
    mix.acquire();
    try {
      const riding = (this.#riding = new RidingNoise(mix, this, this.#random));
      await this.#inSlices(bikeLoops(mix.ctx, (name, buffer) => riding.addLoop(name, buffer)));
    } catch (error) {
      console.warn("Klang: Fahrgeräusche nicht aufgebaut", error);
      this.#fallSilent();
    }
  }

  /** Runs long work in slices. Returns null if the ride ends meanwhile. */
  async #inSlices<T>(steps: Parameters<typeof inSlices<T>>[0]): Promise<T | null> {
    try {
      return await inSlices(steps, this.#building.signal, undefined, sliceMs);
    } catch (error) {
      if (this.#building.signal.aborted) return null;
      throw error;
    }
  }

  #play(recipe: ShotRecipe): void {
    const out = this.outNow();
    if (out) playShot({ ...out, dest: this.#route(out, shotGain(recipe), recipe.pan, recipe.verb) }, recipe);
  }

  /** Returns the node into which all voices of one sound play. `verb` is the share that also goes to the reverb. */
  #route({ ctx, dest }: VoiceOut, gain: number, pan = 0, verb = 0): GainNode {
    const node = panned(ctx, dest, gain, pan);
    if (verb > 0 && this.#riding) node.connect(new GainNode(ctx, { gain: verb })).connect(this.#riding.graph.send);
    return node;
  }

  #playBuffer(
    out: VoiceOut,
    buffer: AudioBuffer,
    { gain, rate, verb, pan, at = 0 }: { gain: number; rate: number; verb: number; pan: number; at?: number },
  ): void {
    const source = new AudioBufferSourceNode(out.ctx, { buffer, playbackRate: rate });
    const node = this.#route(out, gain, pan, verb);
    connected(source, node);
    source.start(out.t + at);
    source.onended = () => node.disconnect();
  }

  #playCrowd(strength: number): void {
    const out = this.outNow();
    const buffer = this.#cheerBuf;
    if (!out || !buffer) return;
    this.#playBuffer(out, buffer, { gain: 0.34 * strength, rate: 0.95 + 0.05 * this.#random(), verb: 0.3, pan: -0.45 });
    this.#playBuffer(out, buffer, {
      gain: 0.34 * strength,
      rate: 1 + 0.05 * this.#random(),
      verb: 0.3,
      pan: 0.45,
      at: 0.09,
    });
    this.#play(whistlesShot(strength));
  }
}

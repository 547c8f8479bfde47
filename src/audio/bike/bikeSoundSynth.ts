import { approach } from "../../core/easing";
import { clamp, finiteOr } from "../../core/numbers";
import { inSlices } from "../../core/inSlices";
import { windUniforms } from "../../world/nature/weather/windUniforms";
import type { SurfaceAt } from "../../world/road/surfaceSampler";
import { SampleBank } from "../catalog/sampleBank";
import { soundEntry, soundIdsWithPrefix } from "../catalog/soundCatalog";
import { bedDuckDepth, clamp01, randomInterval } from "../mixer/curves";
import { GatedParam } from "../mixer/paramGate";
import { getSoundMixer, type SoundMixer } from "../mixer/soundMixer";
import { rideSoundState, rideSoundStateFresh, type RideSoundState } from "../ride/rideSoundState";
import { crowdCheerSteps } from "../synth/crowdLoop";
import { bufferOf, connected, panned, playNoise, type VoiceOut } from "../synth/voice";
import {
  bikeLayerLevels, blendSurface, brakeLevels, chainLevel, chainLinkHz, freewheelLevel, grainCutoffHz, grainRate, gustScale, isCoasting, loadFraction, ratchetHz,
  rollBandHz, roughSampleRate, shouldEngage, whistleBandHz, whistleLevel, windCutoffHz, windLevel, type BikeLayerLevels, type BrakeLevels, type SurfaceMix,
} from "./bikeCurves";
import { BikeLayer } from "./bikeLayer";
import { bikeLoops, bikeNoise, type BikeLoop } from "./bikeLoops";
import {
  beepShot, bigBellShot, bikeBellShot, chimeShot, clankShot, engageShot, fanfareShot, fireworkShots, jointShot, pebbleShot, playShot, shiftShot, shotGain, sparkleShot,
  whistlesShot, whooshVoices, type ShotRecipe,
} from "./rideShots";

export interface BikeSoundInput extends SurfaceAt {
  speedMs: number;
  cadenceRpm: number;
  powerW: number;
  /** Shelter from the wind, 0 to 1. */
  draft: number;
  volume: number;
  /** Riding, or rolling out behind the line. */
  rolling: boolean;
  /** From the sounds around the ride, unless given. */
  wet?: number;
  brake?: number;
}

const sliceMs = 4;
const echoFadesS = 3;
/** Finer steps nobody hears, and each leaves garbage. */
const followEveryS = 0.099;
const crowdRate = 22_050;
/** For noise at its full level, of which a filter leaves a fortieth. */
const [humSwayCents, humSwellShare] = [2400, 14];
/** The same for stretches of road: of their still slower noise a filter leaves an eightieth. */
const [stretchCents, stretchSwellShare, gravelSwellShare] = [9000, 14, 17];
/** Single stones stand out of the gravel's carpet, and carry the rest of its loudness. */
const [gravelCarpet, stonesOverCarpet] = [0.42, 2.2];
const preloaded = ["so_bike_bell_01", ...["so_chain_shift_", "so_brake_", "so_crowd_cheer_", "so_bell_big_", "so_jingle_"].flatMap(soundIdsWithPrefix)];
const quickest = (ids: readonly string[], sign: 1 | -1) => [...ids].sort((a, b) => sign * ((soundEntry(a)?.dur ?? 0) - (soundEntry(b)?.dur ?? 0))).slice(0, 1);

/** What the context's graph consists of, as far as each frame moves it. */
interface Graph {
  out: GainNode;
  send: GainNode;
  shots: GainNode;
  bed: GatedParam;
  bedDuck: AudioParam;
  bedVerb: GatedParam;
  /** Into the room, while the bike is in one. */
  echo: GainNode;
  noise: AudioBuffer;
  roll: BikeLayer;
  rollHz: GatedParam;
  grainIn: BiquadFilterNode;
  grainHz: GatedParam;
  hum: GatedParam;
  humHz: GatedParam;
  humCutHz: GatedParam;
  windIn: BiquadFilterNode;
  windHz: GatedParam;
  whistleIn: BiquadFilterNode;
  whistleHz: GatedParam;
  roughIn: BiquadFilterNode;
  gravelIn: GainNode;
  stonesIn: GainNode;
  bedIn: GainNode;
  chain: BikeLayer;
  chainHz: GatedParam;
  chainBandHz: GatedParam;
  scrape: BikeLayer;
  squeal: GatedParam;
  squealHz: AudioParam;
  /** They run all the time. */
  steady: readonly AudioScheduledSourceNode[];
}

type LoopLayer = "grain" | "wind" | "whistle" | "free" | "cobble" | "gravel" | "wet" | "wood" | "metal" | "grit" | "rattle" | "stones";

/** The own bike: tyres on every surface, wind, chain, freewheel and brakes, and the short sounds of what happens in a ride. */
export class BikeSoundSynth {
  readonly #mix: SoundMixer | null;
  readonly #random: () => number;
  #ownBank: SampleBank | null = null;
  #graph: Graph | null = null;
  readonly #layers: Partial<Record<LoopLayer, BikeLayer>> = {};
  readonly #decks: Partial<Record<"wood" | "metal", AudioBuffer>> = {};
  readonly #building = new AbortController();
  /** Resolves when all loops are there. Until then those that are made already sound. */
  readonly built: Promise<void>;
  #cheerBuf: AudioBuffer | null = null;
  #crowd: Promise<void> | null = null;

  readonly #surf: SurfaceMix = { asphalt: 1, gravel: 0, cobble: 0, wood: 0, metal: 0 };
  readonly #levels: BikeLayerLevels = { roll: 0, grain: 0, hum: 0, gravel: 0, cobble: 0, wood: 0, metal: 0, wet: 0 };
  readonly #brakes: BrakeLevels = { scrape: 0, squeal: 0, squealHz: 0 };
  /** −1 before the first frame, then whether anything is heard. */
  #vol: -1 | 0 | 1 = -1;
  #isDucked = false;
  /** Until the last tunnel is out of earshot. */
  #echoS = 0;
  /** Somebody else makes the sounds around the ride, and tells of them. */
  #isTold = false;
  #deckBefore: boolean | null = null;
  #gust = 0.5;
  #gustTarget = 0.5;
  #gustT = 0;
  #coast = false;
  #coastS = 0;
  #brakeBefore = 0;
  #load = 0;
  #pebbleT = 0;
  #clankT = 0;
  #swapT = 0;
  #t = 0;
  #waitedS = 0;
  readonly #lastShot = new Map<string, string>();
  #disposed = false;

  constructor(mix: SoundMixer | null = getSoundMixer(), random: () => number = Math.random) {
    this.#mix = mix;
    this.#random = random;
    this.built = mix ? this.#build(mix) : Promise.resolve();
  }

  get ready(): boolean { return this.#mix !== null && this.#graph !== null && !this.#disposed && this.#mix.running; }

  /** Loads recordings and makes the crowd, which takes a while. */
  prepare(): void {
    const mix = this.#mix;
    if (!mix || !this.#graph || this.#disposed) return;
    void this.#bank()?.preload(preloaded);
    this.#crowd ??= this.#inSlices(crowdCheerSteps(Math.min(mix.ctx.sampleRate, crowdRate), 4.2, 21)).then((data) => {
      this.#cheerBuf = data && bufferOf(mix.ctx, data, Math.min(mix.ctx.sampleRate, crowdRate));
    });
  }

  update(dt: number, input: Readonly<BikeSoundInput>): void {
    const [mix, graph] = [this.#mix, this.#graph];
    if (!mix || !graph || this.#disposed) return;
    const { now } = mix;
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
      graph.out.gain.setTargetAtTime(vol, now, 0.05);
    }
    const { ducking } = mix;
    if (ducking > 0 || this.#isDucked) graph.bedDuck.setTargetAtTime(1 - (1 - bedDuckDepth) * ducking, now, ducking > 0.5 ? 0.02 : 0.15);
    this.#isDucked = ducking > 0;
    if (!isDue) return;
    this.#follow(graph, this.#waitedS, now, this.#isTold ? rideSoundState : null, input);
    this.#waitedS = 0;
  }

  engage(): void { this.#play(engageShot); }
  joint(speedMs: number): void { this.#play(jointShot(speedMs, this.#random)); }
  pebble(speedMs: number): void { this.#play(pebbleShot(speedMs, this.#random)); }
  clank(speedMs: number): void { this.#play(clankShot(speedMs, this.#random)); }

  shift(up: boolean): void {
    if (this.shot("so_chain_shift_", 0.5 + 0.4 * this.#load, (up ? 1.04 : 0.96) * (0.97 + 0.06 * this.#random()))) return;
    this.#play(shiftShot(up, this.#load, this.#random));
  }

  /** The bike's own, or the big one of the last lap. */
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

  /** Whistles, and bangs after the delay. */
  firework(delayS: number, whistleS = 0.9): void {
    for (const recipe of fireworkShots(delayS, whistleS, this.#random)) this.#play(recipe);
  }

  whoosh(): void {
    const out = this.outNow();
    const graph = this.#graph;
    if (!out || !graph) return;
    const gain = new GainNode(out.ctx, { gain: 10 ** (6 / 20) });
    const pan = new StereoPannerNode(out.ctx, { pan: -0.6 });
    pan.pan.setValueAtTime(-0.6, out.t);
    pan.pan.linearRampToValueAtTime(0.6, out.t + 0.65);
    gain.connect(pan).connect(out.dest);
    gain.connect(new GainNode(out.ctx, { gain: 0.2 })).connect(graph.send);
    for (const voice of whooshVoices) playNoise({ ...out, dest: gain }, voice);
  }

  fanfare(isBest: boolean): void {
    if (!this.outNow()) return;
    this.#mix?.duck(isBest ? 4 : 3);
    if (!this.shot("so_jingle_", 0.9, 1, 0.35, 0, (ids) => quickest(ids, isBest ? -1 : 1))) this.#play(fanfareShot(isBest));
  }

  chime(isHigh = false): void { this.#play(chimeShot(isHigh)); }
  beep(isStart: boolean): void { this.#play(beepShot(isStart)); }
  sparkle(): void { this.#play(sparkleShot); }

  /** Plays one of the recordings whose names begin so, never the same twice in a row. Returns whether there was one. */
  shot(prefix: string, gain: number, rate = 1, verb = 0, pan = 0, pick: (ids: readonly string[]) => readonly string[] = (ids) => ids): boolean {
    const out = this.outNow();
    const bank = this.#bank();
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

  /** Null while nothing may sound: then a short sound is left out, not kept for later. */
  outNow(): VoiceOut | null {
    const [mix, graph] = [this.#mix, this.#graph];
    if (!mix || !graph || this.#disposed || this.#vol === 0 || !mix.running) return null;
    return { ctx: mix.ctx, dest: graph.shots, t: mix.now + 0.01, noise: graph.noise, random: this.#random };
  }

  dispose(): void {
    if (this.#disposed) return;
    this.#disposed = true;
    this.#building.abort();
    this.#fallSilent();
    this.#mix?.release();
  }

  #fallSilent(): void {
    const [mix, graph] = [this.#mix, this.#graph];
    this.#graph = null;
    if (!mix || !graph) return;
    const { now } = mix;
    graph.out.gain.setTargetAtTime(0, now, 0.04);
    for (const source of [...graph.steady, graph.roll, graph.chain, graph.scrape, ...Object.values(this.#layers)]) source.stop(now + 0.3);
    setTimeout(() => {
      graph.out.disconnect();
      graph.send.disconnect();
    }, 400);
  }

  async #build(mix: SoundMixer): Promise<void> {
    mix.acquire();
    try {
      this.#graph = makeGraph(mix, this.#random);
      await this.#inSlices(bikeLoops(mix.ctx, (name, buffer) => this.#addLoop(name, buffer)));
    } catch (error) {
      console.warn("Klang: Fahrgeräusche nicht aufgebaut", error);
      this.#fallSilent();
    }
  }

  /** Null once the ride is over. */
  async #inSlices<T>(steps: Parameters<typeof inSlices<T>>[0]): Promise<T | null> {
    try {
      return await inSlices(steps, this.#building.signal, undefined, sliceMs);
    } catch (error) {
      if (this.#building.signal.aborted) return null;
      throw error;
    }
  }

  #addLoop(name: BikeLoop, buffer: AudioBuffer): void {
    const graph = this.#graph;
    if (!graph) return;
    const layer = (dest: AudioNode, sampleId?: string, isTwofold = false) => new BikeLayer(buffer, dest, this.#random, sampleId, isTwofold);
    if (name === "tyre") this.#layers.grain = layer(graph.grainIn, undefined, true);
    if (name === "wind") {
      this.#layers.wind = layer(graph.windIn);
      this.#layers.whistle = layer(graph.whistleIn);
    }
    if (name === "free") this.#layers.free = layer(graph.bedIn, "so_ride_freewheel");
    if (name === "cobble" || name === "gravel" || name === "wet") this.#layers[name] = layer(name === "gravel" ? graph.gravelIn : graph.roughIn, `so_ride_${name}`, true);
    if (name === "grit" || name === "rattle" || name === "stones") this.#layers[name] = layer(graph.stonesIn, undefined, true);
    // Few routes have such a deck: their loops are ready, and play from the first one on.
    if (name === "wood" || name === "metal") this.#decks[name] = buffer;
  }

  #deckLayer(name: "wood" | "metal"): BikeLayer | undefined {
    const [buffer, graph] = [this.#decks[name], this.#graph];
    if (!this.#layers[name] && buffer && graph && this.#levels[name] > 0.001) this.#layers[name] = new BikeLayer(buffer, graph.roughIn, this.#random);
    return this.#layers[name];
  }

  #follow(graph: Graph, step: number, now: number, told: Readonly<RideSoundState> | null, input: Readonly<BikeSoundInput>): void {
    this.#t += step;
    const wet = input.tunnel ? 0 : input.wet ?? told?.wet ?? 0;
    const brake = input.brake ?? told?.brake ?? 0;
    const ftpW = told?.ftpW ?? 200;
    const v = Math.max(0, finiteOr(input.speedMs, 0));
    this.#echo(graph, input.tunnel, step);
    graph.bedVerb.set(input.tunnel ? 3 : 0, now, 0.35);
    graph.bed.set(input.rolling ? 1.5 : 0, now, input.rolling ? 0.3 : 0.12);
    this.#load = approach(this.#load, loadFraction(input.powerW, ftpW), step, 0.5);
    this.#swapT -= step;
    if (this.#swapT <= 0) {
      this.#swapT = 1;
      this.#swapSamples();
    }
    this.#roll(graph, step, now, v, wet, input);
    this.#blow(graph, step, now, v, clamp01(input.draft));
    this.#drive(graph, step, now, v, ftpW, told?.standing ?? false, input);
    this.#slow(graph, step, now, v, wet, brake, input.rolling);
    if (input.rolling && v > 1.5) this.#throwGrit(step, v);
  }

  /** A room takes more computing than all else that the bike sounds like: outside of tunnels it gets nothing to do. */
  #echo({ echo }: Graph, isInside: boolean, step: number): void {
    const before = this.#echoS;
    this.#echoS = isInside ? echoFadesS : Math.max(0, before - step);
    if (before === 0 && isInside && this.#mix) echo.connect(this.#mix.verb);
    if (before > 0 && this.#echoS === 0) echo.disconnect();
  }

  #roll(graph: Graph, step: number, now: number, v: number, wet: number, { surface, deck, rolling }: Readonly<BikeSoundInput>): void {
    blendSurface(this.#surf, surface, step);
    const levels = bikeLayerLevels(v, this.#surf, wet, this.#levels);
    graph.roll.follow(levels.roll, step);
    graph.rollHz.set(rollBandHz(v), now, 0.1);
    const { grain, cobble, gravel, wet: film, grit, rattle, stones } = this.#layers;
    grain?.follow(levels.grain, step);
    grain?.setRate(grainRate(v), 1);
    graph.grainHz.set(grainCutoffHz(v), now, 0.15);
    graph.humHz.set(30 + 9 * v, now, 0.1);
    graph.humCutHz.set(220 + 25 * v, now, 0.15);
    graph.hum.set(levels.hum, now, 0.1);
    const rate = clamp(v / 5, 0.35, 2.4);
    const sampleRate = roughSampleRate(v);
    cobble?.follow(levels.cobble, step, 0.08);
    cobble?.setRate(rate, sampleRate);
    gravel?.follow(levels.gravel, step, 0.08);
    gravel?.setRate(rate, sampleRate);
    // Recordings have events of their own.
    grit?.follow(levels.grain, step);
    grit?.setRate(grainRate(v), 1);
    rattle?.follow(cobble?.sampled ? 0 : levels.cobble, step, 0.08);
    rattle?.setRate(rate, 1);
    stones?.follow(gravel?.sampled ? 0 : levels.gravel, step, 0.08);
    stones?.setRate(rate, 1);
    film?.follow(levels.wet, step, 0.2);
    film?.setRate(grainRate(v), sampleRate);
    const wood = this.#deckLayer("wood");
    wood?.follow(levels.wood, step, 0.08);
    wood?.setRate(rate, sampleRate);
    const metal = this.#deckLayer("metal");
    metal?.follow(levels.metal, step, 0.1);
    metal?.setRate(clamp(v / 7, 0.5, 2.2), 1);
    if (this.#deckBefore !== null && deck !== this.#deckBefore && rolling && v > 2) this.joint(v);
    this.#deckBefore = deck;
  }

  #blow(graph: Graph, step: number, now: number, v: number, draft: number): void {
    this.#gustT -= step;
    if (this.#gustT <= 0) {
      this.#gustT = 0.8 + 2.2 * this.#random();
      const { uWindStrength, uWindGust } = windUniforms;
      this.#gustTarget = 0.55 * clamp01(uWindStrength.value) + 0.3 * clamp01(uWindGust.value.x) + 0.15 * this.#random();
    }
    const gust = this.#gust = approach(this.#gust, this.#gustTarget, step, 0.9);
    this.#layers.wind?.follow(windLevel(v, draft) * 0.42 * gustScale(gust), step, 0.4);
    graph.windHz.set(windCutoffHz(v) * (1 - 0.35 * draft) * (0.92 + 0.16 * gust), now, 0.2);
    this.#layers.whistle?.follow(whistleLevel(v, draft) * gustScale(gust), step, 0.5);
    graph.whistleHz.set(whistleBandHz(v, gust), now, 0.3);
  }

  #drive(graph: Graph, step: number, now: number, v: number, ftpW: number, standing: boolean, { cadenceRpm, powerW, rolling }: Readonly<BikeSoundInput>): void {
    const coasting = isCoasting(v, cadenceRpm, powerW);
    if (shouldEngage(this.#coast, coasting, v, this.#coastS) && rolling) this.engage();
    this.#coastS = coasting ? this.#coastS + step : 0;
    this.#coast = coasting;
    this.#layers.free?.follow(coasting ? freewheelLevel(v) : 0, step, coasting ? 0.15 : 0.04);
    this.#layers.free?.setRate(clamp(ratchetHz(v) / 40, 0.2, 3) * (0.97 + 0.06 * this.#gust), clamp(v / 8, 0.5, 1.8));
    graph.chain.follow(coasting ? 0 : chainLevel(cadenceRpm, powerW, ftpW, standing), step, 0.2);
    graph.chainHz.set(Math.max(10, chainLinkHz(cadenceRpm)), now, 0.2);
    graph.chainBandHz.set(2300 + 600 * this.#load, now, 0.3);
  }

  #slow(graph: Graph, step: number, now: number, v: number, wet: number, brake: number, rolling: boolean): void {
    const { scrape, squeal, squealHz } = brakeLevels(brake, v, wet, this.#brakes);
    graph.scrape.follow(scrape, step, 0.08);
    graph.squealHz.setTargetAtTime(squealHz * (1 + 0.004 * Math.sin(29 * this.#t)), now, 0.05);
    graph.squeal.set(squeal, now, 0.15);
    if (this.#brakeBefore < 0.3 && brake >= 0.3 && v > 4 && rolling) this.shot("so_brake_", 0.35, 0.95 + 0.1 * this.#random());
    this.#brakeBefore = brake;
  }

  /** Stones that the tyres flick away, and loose ones that clank. */
  #throwGrit(step: number, v: number): void {
    const { gravel, cobble } = this.#surf;
    this.#pebbleT -= step * gravel;
    if (this.#pebbleT <= 0) {
      this.#pebbleT = randomInterval(1 / (0.6 + 0.25 * v), 0.05, this.#random());
      if (gravel > 0.3) this.pebble(v);
    }
    this.#clankT -= step * cobble;
    if (this.#clankT <= 0) {
      this.#clankT = randomInterval(1 / (0.3 + 0.08 * v), 0.15, this.#random());
      if (cobble > 0.3) this.clank(v);
    }
  }

  #swapSamples(): void {
    for (const name of ["cobble", "gravel", "wet", "free"] as const) {
      const layer = this.#layers[name];
      if (!layer?.sampleId || layer.sampled || !soundEntry(layer.sampleId)) continue;
      const recording = this.#bank()?.get(layer.sampleId);
      if (recording) layer.swap(recording);
    }
  }

  #bank(): SampleBank | null {
    if (!this.#mix) return null;
    return rideSoundState.bank ?? (this.#ownBank ??= new SampleBank(this.#mix.ctx));
  }

  #play(recipe: ShotRecipe): void {
    const out = this.outNow();
    if (out) playShot({ ...out, dest: this.#route(out, shotGain(recipe), recipe.pan, recipe.verb) }, recipe);
  }

  /** Where the voices of one sound meet, on their way to the rider and into the room. */
  #route({ ctx, dest }: VoiceOut, gain: number, pan = 0, verb = 0): GainNode {
    const node = panned(ctx, dest, gain, pan);
    if (verb > 0 && this.#graph) node.connect(new GainNode(ctx, { gain: verb })).connect(this.#graph.send);
    return node;
  }

  #playBuffer(out: VoiceOut, buffer: AudioBuffer, { gain, rate, verb, pan, at = 0 }: { gain: number; rate: number; verb: number; pan: number; at?: number }): void {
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
    this.#playBuffer(out, buffer, { gain: 0.34 * strength, rate: 1 + 0.05 * this.#random(), verb: 0.3, pan: 0.45, at: 0.09 });
    this.#play(whistlesShot(strength));
  }
}

function makeGraph(mix: SoundMixer, random: () => number): Graph {
  const { ctx } = mix;
  const gain = (value: number) => new GainNode(ctx, { gain: value });
  const filter = (type: BiquadFilterType, frequency: number, Q: number) => new BiquadFilterNode(ctx, { type, frequency, Q });
  const noise = bikeNoise(ctx);

  const out = gain(0);
  out.connect(mix.input("fx"));
  const send = gain(1);
  send.connect(mix.verb);
  const shots = gain(1);
  shots.connect(out);
  const [bedIn, bedDuck, bedVerb] = [gain(0), gain(1), gain(0)];
  connected(bedIn, bedDuck, out);
  bedDuck.connect(bedVerb);
  const intoBed = (node: BiquadFilterNode) => {
    node.connect(bedIn);
    return node;
  };

  const tyres = gain(1);
  tyres.connect(bedIn);
  const [rollIn, grainIn, humCut] = [filter("bandpass", 400, 0.8), filter("lowpass", 3000, 0.5), filter("lowpass", 260, 0.7)];
  for (const part of [rollIn, grainIn, humCut]) part.connect(tyres);
  const roughIn = intoBed(filter("highpass", 90, 0.7));
  const gravelIn = gain(gravelCarpet);
  gravelIn.connect(roughIn);
  const stonesIn = gain(stonesOverCarpet);
  stonesIn.connect(roughIn);
  const windIn = intoBed(filter("lowpass", 600, 0.5));
  const whistleIn = intoBed(filter("bandpass", 1600, 9));

  const hum = new OscillatorNode(ctx, { type: "sawtooth", frequency: 30 });
  const humGain = gain(0);
  // No road is so even that a tyre holds one note, or one strength.
  const texture = new AudioBufferSourceNode(ctx, { buffer: noise, loop: true });
  const unevenness = connected(texture, filter("lowpass", 12, 0));
  const humSwell = gain(1);
  unevenness.connect(gain(humSwayCents)).connect(hum.detune);
  unevenness.connect(gain(humSwellShare)).connect(humSwell.gain);
  // Every few metres the road is a little coarser or finer, gravel looser or firmer.
  const ground = new AudioBufferSourceNode(ctx, { buffer: noise, loop: true, playbackRate: 0.1 });
  const stretches = connected(ground, filter("lowpass", 0.5, 0));
  stretches.connect(gain(stretchCents)).connect(hum.detune);
  stretches.connect(gain(stretchSwellShare)).connect(tyres.gain);
  stretches.connect(gain(gravelSwellShare)).connect(gravelIn.gain);
  connected(hum, humGain, humSwell, humCut);

  const links = new OscillatorNode(ctx, { frequency: 70 });
  const chainIn = gain(0.6);
  connected(links, gain(0.4)).connect(chainIn.gain);
  const chainBand = intoBed(filter("bandpass", 2600, 1.8));
  chainIn.connect(chainBand);

  const squeal = new OscillatorNode(ctx, { frequency: 2100 });
  const squealGain = gain(0);
  connected(squeal, squealGain, intoBed(filter("lowpass", 3000, 0.7)));

  const steady = [hum, texture, ground, links, squeal];
  for (const source of steady) source.start();
  return {
    out, send, shots, noise, bedIn, grainIn, roughIn, gravelIn, stonesIn, windIn, whistleIn, steady,
    bed: new GatedParam(bedIn.gain), bedDuck: bedDuck.gain, bedVerb: new GatedParam(bedVerb.gain), echo: bedVerb,
    roll: new BikeLayer(noise, rollIn, random), rollHz: new GatedParam(rollIn.frequency), grainHz: new GatedParam(grainIn.frequency),
    hum: new GatedParam(humGain.gain), humHz: new GatedParam(hum.frequency), humCutHz: new GatedParam(humCut.frequency),
    windHz: new GatedParam(windIn.frequency), whistleHz: new GatedParam(whistleIn.frequency),
    chain: new BikeLayer(noise, chainIn, random), chainHz: new GatedParam(links.frequency), chainBandHz: new GatedParam(chainBand.frequency),
    scrape: new BikeLayer(noise, intoBed(filter("bandpass", 3000, 1.2)), random), squeal: new GatedParam(squealGain.gain), squealHz: squeal.frequency,
  };
}

import { approach } from "../../core/easing";
import { clamp, finiteOr } from "../../core/numbers";
import { windUniforms } from "../../world/nature/weather/windUniforms";
import type { SurfaceAt } from "../../world/road/surfaceSampler";
import type { SampleBank } from "../catalog/sampleBank";
import { soundEntry } from "../catalog/soundCatalog";
import { clamp01, randomInterval } from "../mixer/curves";
import type { SoundMixer } from "../mixer/soundMixer";
import type { RideSoundState } from "../ride/rideSoundState";
import {
  bikeLayerLevels,
  blendSurface,
  brakeLevels,
  chainLevel,
  chainLinkHz,
  freewheelLevel,
  grainCutoffHz,
  grainRate,
  gustScale,
  isCoasting,
  loadFraction,
  ratchetHz,
  rollBandHz,
  roughSampleRate,
  shouldEngage,
  whistleBandHz,
  whistleLevel,
  windCutoffHz,
  windLevel,
  type BikeLayerLevels,
  type BrakeLevels,
  type SurfaceMix,
} from "./bikeCurves";
import { type BikeGraph, makeBikeGraph } from "./bikeGraph";
import { BikeLayer } from "./bikeLayer";
import type { BikeLoop } from "./bikeLoops";

export interface BikeSoundInput extends SurfaceAt {
  speedMs: number;
  cadenceRpm: number;
  powerW: number;
  /** Shelter from the wind, 0 to 1. */
  draft: number;
  volume: number;
  /** Riding, or rolling out behind the line. */
  rolling: boolean;
  /** Wetness of the road and braking, 0 to 1. Unless given, they come from `rideSoundState`. */
  wet?: number;
  brake?: number;
}

const echoFadesS = 3;

type LoopLayer =
  | "grain"
  | "wind"
  | "whistle"
  | "free"
  | "cobble"
  | "gravel"
  | "wet"
  | "wood"
  | "metal"
  | "grit"
  | "rattle"
  | "stones";

/** What the sounds of riding need from `BikeSoundSynth`: short sounds and recordings. */
interface ShortSounds {
  engage(): void;
  joint(speedMs: number): void;
  pebble(speedMs: number): void;
  clank(speedMs: number): void;
  shot(prefix: string, gain: number, rate: number): boolean;
  bank(): SampleBank | null;
}

/** All that goes on as long as the wheels turn: tyres on every surface, wind, chain, freewheel and brakes. */
export class RidingNoise {
  readonly graph: BikeGraph;
  readonly #layers: Partial<Record<LoopLayer, BikeLayer>> = {};
  readonly #decks: Partial<Record<"wood" | "metal", AudioBuffer>> = {};
  readonly #surf: SurfaceMix = { asphalt: 1, gravel: 0, cobble: 0, wood: 0, metal: 0 };
  readonly #levels: BikeLayerLevels = { roll: 0, grain: 0, hum: 0, gravel: 0, cobble: 0, wood: 0, metal: 0, wet: 0 };
  readonly #brakes: BrakeLevels = { scrape: 0, squeal: 0, squealHz: 0 };
  /** Seconds until the echo of the last tunnel has faded. */
  #echoS = 0;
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

  constructor(
    mix: SoundMixer,
    private readonly sounds: ShortSounds,
    private readonly random: () => number,
  ) {
    this.graph = makeBikeGraph(mix, random);
  }

  /** How hard the rider pushes: power as a share of the FTP, at most 1. */
  get load(): number {
    return this.#load;
  }

  stop(atS: number): void {
    const { steady, roll, chain, scrape } = this.graph;
    for (const source of [...steady, roll, chain, scrape, ...Object.values(this.#layers)]) source.stop(atS);
  }

  addLoop(name: BikeLoop, buffer: AudioBuffer): void {
    const { graph } = this;
    const layer = (dest: AudioNode, sampleId?: string, isTwofold = false) =>
      new BikeLayer(buffer, dest, this.random, sampleId, isTwofold);
    if (name === "tyre") this.#layers.grain = layer(graph.grainIn, undefined, true);
    if (name === "wind") {
      this.#layers.wind = layer(graph.windIn);
      this.#layers.whistle = layer(graph.whistleIn);
    }
    if (name === "free") this.#layers.free = layer(graph.bedIn, "so_ride_freewheel");
    if (name === "cobble" || name === "gravel" || name === "wet")
      this.#layers[name] = layer(name === "gravel" ? graph.gravelIn : graph.roughIn, `so_ride_${name}`, true);
    if (name === "grit" || name === "rattle" || name === "stones")
      this.#layers[name] = layer(graph.stonesIn, undefined, true);
    // Few routes have a bridge of wood or metal, so these loops only begin to play on the first one.
    if (name === "wood" || name === "metal") this.#decks[name] = buffer;
  }

  #deckLayer(name: "wood" | "metal"): BikeLayer | undefined {
    const buffer = this.#decks[name];
    if (!this.#layers[name] && buffer && this.#levels[name] > 0.001)
      this.#layers[name] = new BikeLayer(buffer, this.graph.roughIn, this.random);
    return this.#layers[name];
  }

  follow(step: number, now: number, told: Readonly<RideSoundState> | null, input: Readonly<BikeSoundInput>): void {
    const { graph } = this;
    this.#t += step;
    const wet = input.tunnel ? 0 : (input.wet ?? told?.wet ?? 0);
    const brake = input.brake ?? told?.brake ?? 0;
    const ftpW = told?.ftpW ?? 200;
    const v = Math.max(0, finiteOr(input.speedMs, 0));
    this.#echo(input.tunnel, step);
    graph.bedVerb.set(input.tunnel ? 3 : 0, now, 0.35);
    graph.bed.set(input.rolling ? 1.5 : 0, now, input.rolling ? 0.3 : 0.12);
    this.#load = approach(this.#load, loadFraction(input.powerW, ftpW), step, 0.5);
    this.#swapT -= step;
    if (this.#swapT <= 0) {
      this.#swapT = 1;
      this.#swapSamples();
    }
    this.#roll(step, now, v, wet, input);
    this.#blow(step, now, v, clamp01(input.draft));
    this.#drive(step, now, v, ftpW, told?.standing ?? false, input);
    this.#slow(step, now, v, wet, brake, input.rolling);
    if (input.rolling && v > 1.5) this.#throwGrit(step, v);
  }

  /**
   * Connects the reverb only in tunnels and until their echo has faded, since it takes more computing than all other
   * sounds of the bike.
   */
  #echo(isInside: boolean, step: number): void {
    const { echo, room } = this.graph;
    const before = this.#echoS;
    this.#echoS = isInside ? echoFadesS : Math.max(0, before - step);
    if (before === 0 && isInside) echo.connect(room);
    if (before > 0 && this.#echoS === 0) echo.disconnect();
  }

  #roll(step: number, now: number, v: number, wet: number, { surface, deck, rolling }: Readonly<BikeSoundInput>): void {
    const { graph } = this;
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
    // `rattle` and `stones` fall silent once there is a recording, which has such events of its own.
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
    if (this.#deckBefore !== null && deck !== this.#deckBefore && rolling && v > 2) this.sounds.joint(v);
    this.#deckBefore = deck;
  }

  #blow(step: number, now: number, v: number, draft: number): void {
    this.#gustT -= step;
    if (this.#gustT <= 0) {
      this.#gustT = 0.8 + 2.2 * this.random();
      const { uWindStrength, uWindGust } = windUniforms;
      this.#gustTarget = 0.55 * clamp01(uWindStrength.value) + 0.3 * clamp01(uWindGust.value.x) + 0.15 * this.random();
    }
    const gust = (this.#gust = approach(this.#gust, this.#gustTarget, step, 0.9));
    this.#layers.wind?.follow(windLevel(v, draft) * 0.42 * gustScale(gust), step, 0.4);
    this.graph.windHz.set(windCutoffHz(v) * (1 - 0.35 * draft) * (0.92 + 0.16 * gust), now, 0.2);
    this.#layers.whistle?.follow(whistleLevel(v, draft) * gustScale(gust), step, 0.5);
    this.graph.whistleHz.set(whistleBandHz(v, gust), now, 0.3);
  }

  #drive(
    step: number,
    now: number,
    v: number,
    ftpW: number,
    standing: boolean,
    { cadenceRpm, powerW, rolling }: Readonly<BikeSoundInput>,
  ): void {
    const coasting = isCoasting(v, cadenceRpm, powerW);
    if (shouldEngage(this.#coast, coasting, v, this.#coastS) && rolling) this.sounds.engage();
    this.#coastS = coasting ? this.#coastS + step : 0;
    this.#coast = coasting;
    this.#layers.free?.follow(coasting ? freewheelLevel(v) : 0, step, coasting ? 0.15 : 0.04);
    this.#layers.free?.setRate(clamp(ratchetHz(v) / 40, 0.2, 3) * (0.97 + 0.06 * this.#gust), clamp(v / 8, 0.5, 1.8));
    const { chain, chainHz, chainBandHz } = this.graph;
    chain.follow(coasting ? 0 : chainLevel(cadenceRpm, powerW, ftpW, standing), step, 0.2);
    chainHz.set(Math.max(10, chainLinkHz(cadenceRpm)), now, 0.2);
    chainBandHz.set(2300 + 600 * this.#load, now, 0.3);
  }

  #slow(step: number, now: number, v: number, wet: number, brake: number, rolling: boolean): void {
    const { scrape, squeal, squealHz } = brakeLevels(brake, v, wet, this.#brakes);
    const { graph } = this;
    graph.scrape.follow(scrape, step, 0.08);
    graph.squealHz.setTargetAtTime(squealHz * (1 + 0.004 * Math.sin(29 * this.#t)), now, 0.05);
    graph.squeal.set(squeal, now, 0.15);
    if (this.#brakeBefore < 0.3 && brake >= 0.3 && v > 4 && rolling)
      this.sounds.shot("so_brake_", 0.35, 0.95 + 0.1 * this.random());
    this.#brakeBefore = brake;
  }

  /** Now and then plays a pebble that the tyres flick away, or a loose cobble that clanks. */
  #throwGrit(step: number, v: number): void {
    const { gravel, cobble } = this.#surf;
    this.#pebbleT -= step * gravel;
    if (this.#pebbleT <= 0) {
      this.#pebbleT = randomInterval(1 / (0.6 + 0.25 * v), 0.05, this.random());
      if (gravel > 0.3) this.sounds.pebble(v);
    }
    this.#clankT -= step * cobble;
    if (this.#clankT <= 0) {
      this.#clankT = randomInterval(1 / (0.3 + 0.08 * v), 0.15, this.random());
      if (cobble > 0.3) this.sounds.clank(v);
    }
  }

  #swapSamples(): void {
    for (const name of ["cobble", "gravel", "wet", "free"] as const) {
      const layer = this.#layers[name];
      if (!layer?.sampleId || layer.sampled || !soundEntry(layer.sampleId)) continue;
      const recording = this.sounds.bank()?.get(layer.sampleId);
      if (recording) layer.swap(recording);
    }
  }
}

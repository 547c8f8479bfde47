import { clamp, finiteOr } from "../../core/numbers";
import { inSlices } from "../../core/inSlices";
import { seededRandom } from "../../core/random";
import { weatherEvents } from "../../world/nature/weather/weatherEvents";
import type { WorldLayout } from "../../world/records";
import { soundIdsWithPrefix } from "../catalog/soundCatalog";
import { clamp01 } from "../mixer/curves";
import { cathedralPosition, headingPan, topLevels } from "../ride/placement";
import type { SoundFrameState } from "../ride/soundFrame";
import type { SoundKit, SoundPart } from "../ride/soundKit";
import { connected, playNoise } from "../synth/voice";
import { AmbienceBed, type BedBeat } from "./ambienceBed";
import { ambienceBedKinds, ambienceBeds, ambienceBedSamples } from "./ambienceBeds";
import { ambienceShotRates, ambienceShotStyles, type CallKind } from "./ambienceCalls";
import { proximity, type AmbienceScene } from "./ambienceScene";
import { AmbientShotPlanner, type AmbienceShot } from "./callPlanner";
import { cityRowDensity, forestCoverAt, tramNearness, zoneForestCover } from "./landAround";
import { noiseBuffers, type NoiseBuffers } from "./noiseBuffers";
import { ambiencePreloadSet } from "./preloadSet";
import { synthCall } from "./synthCall";
import { WaterNear } from "./waterNear";

const senseEveryS = 0.5;
const pushEveryS = 0.099;
const tramEveryS = 2;
const mostCalls = 4;
const callScale = 2;
const soundMs = 343;

interface LiveCall {
  endS: number;
  gain: GainNode;
  last: AudioNode;
}

/**
 * Seconds in which thunder swells. Near thunder is there at once; from afar, its sound arrives by many different ways.
 */
const thunderRisesS = (closeness: number): number => 0.1 + 3.4 * (1 - clamp01(closeness)) ** 0.6;

function swell(param: AudioParam, gain: number, risesS: number, t: number): void {
  param.setValueAtTime(0, t);
  param.linearRampToValueAtTime(gain, t + risesS);
}

/** Picks one of `count` recordings by `chance` (0 to 1), and never the last one again if there are others. */
export function pickVariant(count: number, last: number | undefined, chance: number): number {
  const u = clamp(chance, 0, 0.999999);
  if (count <= 1) return 0;
  if (last === undefined || last < 0 || last >= count) return Math.floor(u * count);
  const other = Math.floor(u * (count - 1));
  return other >= last ? other + 1 : other;
}

/**
 * The land around the rider: what sounds all the time, what calls now and then, and the thunder that follows lightning.
 */
export class AmbiencePlayer implements SoundPart {
  /** Resolves when the noise for synthesised sounds is ready, or can't be made. */
  readonly built: Promise<void>;
  readonly #world: WorldLayout;
  readonly #kit: SoundKit;
  readonly #random: () => number;
  readonly #planner: AmbientShotPlanner;
  readonly #beds: readonly AmbienceBed[];
  readonly #water: WaterNear;
  readonly #dom: { x: number; z: number } | undefined;
  readonly #scene: AmbienceScene;
  readonly #levels: number[];
  readonly #lastVariant = new Map<CallKind, number>();
  readonly #thunders = new Set<() => void>();
  readonly #building = new AbortController();
  #noises: NoiseBuffers | null = null;
  #live: LiveCall[] = [];
  #clockS = 0;
  readonly #beat: BedBeat = { stepS: 0, clockS: 0 };
  #senseS = 0;
  #waitedS = pushEveryS;
  #tramS = 0;
  /** Value of `#clockS` at which the cathedral's bell greets the rider; null before the ride. */
  #bellAtS: number | null = null;
  #greeted = false;
  readonly #loadedFor: Partial<Pick<AmbienceScene, "time" | "weather" | "precip">> = {};
  #stormSeen = false;
  #last: SoundFrameState | null = null;
  #disposed = false;

  constructor(world: WorldLayout, kit: SoundKit) {
    this.#world = world;
    this.#kit = kit;
    this.#random = seededRandom((world.def.seed * 7919) ^ Math.floor(kit.random() * 2_147_483_647));
    this.#planner = new AmbientShotPlanner(this.#random);
    this.#beds = ambienceBedKinds.map((kind) => new AmbienceBed(kind, kit));
    this.#levels = ambienceBedKinds.map(() => 0);
    this.#water = new WaterNear(world);
    this.#dom = cathedralPosition(world);
    const { forestCover, treeLine } = world.theme.scatter;
    this.#scene = {
      theme: world.theme.id,
      city: world.def.city !== undefined,
      time: null,
      weather: null,
      precip: "none",
      altM: 0,
      forest: forestCoverAt(forestCover, 0, treeLine),
      urban: 0,
      water: this.#water.distances,
      speedMs: 0,
      tunnel: false,
      tram: 0,
      dom: 0,
    };
    this.#preload();
    weatherEvents.onLightning.add(this.#lightning);
    this.built = inSlices(noiseBuffers(kit.mix.ctx), this.#building.signal, undefined, 4).then(
      (noises) => {
        this.#noises = noises;
      },
      (error: unknown) => {
        if (!this.#building.signal.aborted) console.warn("Klang: Umgebung nicht aufgebaut", error);
      },
    );
  }

  frame(state: SoundFrameState): void {
    if (this.#disposed || state.phase === "loading") return;
    this.#last = state;
    const step = clamp(finiteOr(state.dt, 0), 0, 0.25);
    this.#clockS += step;
    this.#senseS -= step;
    if (this.#senseS <= 0) {
      this.#senseS = senseEveryS;
      this.#sense(state);
    }
    this.#waitedS += step;
    if (this.#waitedS >= pushEveryS) {
      this.#push(this.#waitedS);
      this.#waitedS = 0;
    }
    if (state.phase === "paused") return;
    this.#greet(state);
    const shot = this.#planner.step(step, this.#ratesNow);
    if (shot) this.#play(shot, state);
  }

  dispose(): void {
    if (this.#disposed) return;
    this.#disposed = true;
    this.#building.abort();
    weatherEvents.onLightning.delete(this.#lightning);
    for (const cancel of this.#thunders) cancel();
    for (const bed of this.#beds) bed.silence();
    const {
      mix: { now },
      later,
    } = this.#kit;
    const ending = this.#live;
    this.#live = [];
    for (const { gain } of ending) gain.gain.setTargetAtTime(0, now, 0.15);
    later(() => {
      for (const { last } of ending) last.disconnect();
    }, 0.8);
  }

  #sense(state: SoundFrameState): void {
    const {
      route,
      def,
      theme: { scatter },
    } = this.#world;
    const scene = this.#scene;
    const atM = state.mainM === null ? null : route.wrap(state.mainM);
    scene.altM = Math.max(0, state.alt - route.minAlt);
    if (atM !== null) {
      const fraction = atM / route.length;
      scene.forest = forestCoverAt(
        zoneForestCover(def.zones, fraction, scatter.forestCover),
        scene.altM,
        scatter.treeLine,
      );
      if (def.city) {
        scene.urban = cityRowDensity(def.city.rows, fraction);
        this.#tramS -= senseEveryS;
        if (this.#tramS <= 0) {
          this.#tramS = tramEveryS;
          scene.tram = tramNearness(this.#world, atM);
        }
      }
    }
    scene.tunnel = atM !== null && route.tunnels.some(([from, to]) => from <= atM && atM <= to);
    this.#water.measure(state);
    scene.dom = this.#dom ? proximity(Math.hypot(this.#dom.x - state.x, this.#dom.z - state.z), 150, 1300) : 0;
    scene.time = state.time;
    scene.weather = state.weather;
    scene.precip = state.precip;
    scene.speedMs = state.speedMs;

    const levels = ambienceBeds(scene);
    ambienceBedKinds.forEach((kind, i) => {
      this.#levels[i] = levels[kind];
    });
    const heard = topLevels(this.#levels, this.#kit.budget.beds);
    this.#beds.forEach((bed, i) => {
      bed.target = heard.has(i) ? this.#levels[i] : 0;
    });
    this.#preload();
  }

  #preload(): void {
    const { time, weather, precip } = this.#scene;
    const before = this.#loadedFor;
    if (time === before.time && weather === before.weather && precip === before.precip) return;
    Object.assign(before, { time, weather, precip });
    const { beds, shots } = ambiencePreloadSet(this.#scene, this.#water.has);
    void this.#kit.bank.preload([
      ...beds.map((kind) => ambienceBedSamples[kind]),
      ...shots.flatMap((kind) => soundIdsWithPrefix(ambienceShotStyles[kind].prefix)),
    ]);
  }

  #push(stepS: number): void {
    const { now } = this.#kit.mix;
    const beat = this.#beat;
    beat.stepS = stepS;
    beat.clockS = this.#clockS;
    for (const bed of this.#beds) {
      if (bed.isSilent) continue;
      bed.push(
        beat,
        this.#noises,
        bed.kind === "surf" ? this.#water.seaPan : bed.kind === "lake" ? this.#water.lakePan : undefined,
      );
    }
    if (this.#live.length > 0) this.#endCalls(now);
  }

  #endCalls(now: number): void {
    if (!this.#live.some(({ endS }) => endS <= now)) return;
    for (const { endS, last } of this.#live) if (endS <= now) last.disconnect();
    this.#live = this.#live.filter(({ endS }) => endS > now);
  }

  /** Rings the cathedral's bell once, at the beginning of a ride through a city. */
  #greet(state: SoundFrameState): void {
    if (!this.#scene.city || this.#greeted) return;
    this.#bellAtS ??= this.#clockS + 1.5;
    if (this.#clockS < this.#bellAtS) return;
    this.#greeted = true;
    this.#play(this.#planner.force("bell"), state);
  }

  #play(shot: AmbienceShot, { x, z, dirX, dirZ }: SoundFrameState, strikeRisesS?: number): void {
    const { mix, bank, budget } = this.#kit;
    const { ctx, now } = mix;
    if (
      (shot.kind === "thunder" && this.#stormSeen && strikeRisesS === undefined) ||
      this.#live.length >= Math.min(mostCalls, budget.shots)
    )
      return;
    let [gain, pan] = [shot.gain * callScale, shot.pan];
    if (shot.kind === "bell" && this.#dom) {
      gain *= 0.35 + 0.65 * this.#scene.dom;
      pan = headingPan(dirX, dirZ, this.#dom.x - x, this.#dom.z - z);
    }
    const node = new GainNode(ctx, { gain });
    const panner = new StereoPannerNode(ctx, { pan });
    connected(node, panner, mix.input("ambient"));
    const t = now + 0.03;
    if (strikeRisesS !== undefined) swell(node.gain, gain, strikeRisesS, t);
    const buffer = this.#recording(shot.kind, bank);
    let lengthS = 0;
    if (buffer) {
      const src = new AudioBufferSourceNode(ctx, { buffer, playbackRate: shot.rate });
      src.connect(node);
      src.start(t);
      lengthS = buffer.duration / shot.rate;
    } else if (this.#noises) {
      lengthS = synthCall(shot, node, panner, this.#noises, this.#random, t);
    }
    this.#live.push({ endS: t + lengthS + 0.5, gain: node, last: panner });
  }

  #recording(kind: CallKind, bank: SoundKit["bank"]): AudioBuffer | null {
    const ids = soundIdsWithPrefix(ambienceShotStyles[kind].prefix);
    if (ids.length === 0) return null;
    const variant = pickVariant(ids.length, this.#lastVariant.get(kind), this.#random());
    this.#lastVariant.set(kind, variant);
    return bank.get(ids[variant]);
  }

  readonly #ratesNow = () => ambienceShotRates(this.#scene);

  readonly #lightning = (distanceM: number): void => {
    if (this.#disposed || !Number.isFinite(distanceM)) return;
    this.#stormSeen = true;
    const d = Math.max(150, distanceM);
    const closeness = clamp01(1 - (d - 300) / 2700);
    const cancel = this.#kit.later(
      () => {
        this.#thunders.delete(cancel);
        const state = this.#last;
        if (this.#disposed || !state || state.phase === "paused") return;
        const pan = (2 * this.#random() - 1) * 0.6;
        if (closeness > 0.5) this.#crack(closeness, pan);
        this.#play(
          { kind: "thunder", rate: 0.9 + 0.15 * closeness, gain: 0.35 + 0.65 * closeness, pan },
          state,
          thunderRisesS(closeness),
        );
      },
      Math.min(12, d / soundMs),
    );
    this.#thunders.add(cancel);
  };

  /** Plays the sharp crack of near lightning and the echoes that follow it. */
  #crack(closeness: number, pan: number): void {
    const { ctx, now } = this.#kit.mix;
    const panner = new StereoPannerNode(ctx, { pan });
    panner.connect(this.#kit.mix.input("ambient"));
    const out = { ctx, dest: panner, t: now + 0.02, noise: this.#noises?.white ?? null, random: this.#random };
    playNoise(out, { filter: { type: "highpass", hz: 900, q: 0.6 }, peak: closeness, attackS: 0.008, lengthS: 0.7 });
    // A deep blow and its echoes from the hills, each later and duller than the last, until the thunder's roll is
    // there.
    const roll = new GainNode(ctx);
    swell(roll.gain, 1, thunderRisesS(closeness), out.t);
    roll.connect(panner);
    const deep = { ...out, dest: roll, noise: this.#noises?.pink ?? null };
    playNoise(deep, {
      filter: { type: "lowpass", hz: 2600, q: 0.5, toHz: 150 },
      peak: closeness,
      attackS: 0.012,
      sinkS: 0.3,
      lengthS: 1.8,
    });
    for (let at = 0.12; at < 2.4; at += 0.12 + 0.34 * this.#random()) {
      const sinkS = 0.08 + 0.12 * at;
      const peak = closeness * (0.4 + 0.9 * this.#random()) * Math.exp(-at / 1.6);
      playNoise(deep, {
        at,
        filter: { type: "lowpass", hz: 2200 / (1 + at), q: 0.5, toHz: 160 },
        peak,
        attackS: 0.015 + 0.04 * at,
        sinkS,
        lengthS: 7 * sinkS,
      });
    }
    this.#kit.later(() => panner.disconnect(), 6);
  }
}

import { clamp, finiteOr } from "../../core/numbers";
import { SampleBank } from "../../audio/catalog/sampleBank";
import { soundIdsWithPrefix } from "../../audio/catalog/soundCatalog";
import { steadyNoise, gameReverbImpulse } from "../../audio/synth/reverb";
import { midiToHz, timbreAttackS, timbrePartials } from "../../audio/synth/notes";
import { bufferOf, connected, playNoise, playTone, type VoiceOut } from "../../audio/synth/voice";
import {
  arp,
  bass,
  combo,
  countdown,
  grandLevelUp,
  hat,
  kick,
  lead,
  levelUp,
  miss,
  pad,
  pickup,
  pling,
  power,
  snare,
  success,
  thud,
  whoosh,
  type NoiseHitOptions,
  type Part,
  type ToneOptions,
  type VoiceOptions,
} from "./effects";

export type LoopName = "wind" | "rumble" | "hum";

const lowPassCaps: Readonly<Partial<Record<OscillatorType, number>>> = { square: 3000, sawtooth: 3600 };
const loopGains: Readonly<Record<LoopName, number>> = { rumble: 0.9, wind: 0.35, hum: 0.25 };
const droneHz: Readonly<Partial<Record<LoopName, number>>> = { rumble: 38, hum: 55 };
/** Milliseconds until the audio context sleeps after a game, so that the last notes may ring. */
const sleepsAfterMs = 5000;
/** Milliseconds that an audio context may need to wake up. What is played meanwhile sounds once it is awake. */
const wakesWithinMs = 500;
/** Seconds until the volume has risen. Sounds wait for it, or the first one would hardly be heard. */
const opensS = 0.1;
const sampleIds = [...soundIdsWithPrefix("so_jingle_"), ...soundIdsWithPrefix("so_ui_")];

export const gameVolumeCurve = (volume: number): number => clamp(finiteOr(volume, 0), 0, 1) ** 2 * 0.9;

interface Graph {
  ctx: BaseAudioContext;
  /** Audio context of live sound; null for a recording, which never sleeps. */
  device: AudioContext | null;
  master: GainNode;
  fx: GainNode;
  music: GainNode;
  loops: GainNode;
  /** Reverb; null if there is none, so that everything sounds dry. */
  verb: GainNode | null;
  noise: AudioBuffer;
  bank: SampleBank;
}

interface NoiseLoop {
  gain: GainNode;
  filter: BiquadFilterNode;
  level: number;
}

/**
 * Sounds of the games, synthesised when they are played. No audio context is created before the stage first needs one.
 */
export class GameSound {
  /** Undefined before it is needed; null once it has failed, so that games are silent. */
  #graph: Graph | null | undefined;
  readonly #loops = new Map<LoopName, NoiseLoop>();
  #live = false;
  #volume = 0.7;
  #awakeByMs = -Infinity;
  #openAtS = 0;
  #sleepTimer: ReturnType<typeof setTimeout> | undefined;

  /** `createContext` lets a recording bring a context of its own. */
  constructor(
    private readonly createContext: () => BaseAudioContext = () => new AudioContext({ latencyHint: "interactive" }),
    private readonly random: () => number = Math.random,
  ) {}

  get isLive(): boolean {
    if (!this.#live || !this.#graph) return false;
    const { device } = this.#graph;
    return !device || device.state === "running" || performance.now() < this.#awakeByMs;
  }

  /** Time of the audio clock, in seconds. */
  get now(): number {
    return this.#graph?.ctx.currentTime ?? 0;
  }

  setVolume(volume: number): void {
    this.#volume = volume;
    this.#applyMaster();
  }

  setLive(on: boolean): void {
    if (on === this.#live) return;
    this.#live = on;
    clearTimeout(this.#sleepTimer);
    if (on) {
      void this.#ensure()?.bank.preload(sampleIds);
      this.#openAtS = this.now + opensS;
      this.#wake();
    } else {
      for (const loop of this.#loops.values()) loop.level = 0;
      // Even a silent audio context costs a phone power.
      this.#sleepTimer = setTimeout(() => this.#sleep(), sleepsAfterMs);
    }
    this.#applyMaster();
  }

  tone(
    hz: number,
    { at = 0, dur, type = "sine", gain = 0.2, to, attack = 0.005, detune, lp, verb, music = false }: ToneOptions,
  ): void {
    const out = this.#out(music, verb ?? (music ? 0 : 0.12));
    if (!out) return;
    const cap = lowPassCaps[type];
    const cutHz = cap === undefined ? lp : Math.min(lp ?? cap, 1.2 * cap);
    const attackS = Math.max(0.003, attack);
    playTone(out, {
      at: Math.max(0, at),
      hz,
      toHz: to,
      type,
      detune,
      peak: gain,
      attackS,
      lengthS: Math.max(attackS + 0.01, dur),
      ...(cutHz !== undefined && { filter: { type: "lowpass", hz: cutHz, q: 0.5 } }),
    });
  }

  noiseHit({
    at = 0,
    dur,
    freq,
    to,
    type = "bandpass",
    q = 1,
    gain = 0.3,
    attack = 0.003,
    verb,
    music = false,
  }: NoiseHitOptions): void {
    const out = this.#out(music, verb ?? (music ? 0 : 0.05));
    if (out)
      playNoise(out, {
        at: Math.max(0, at),
        filter: { type, hz: freq, toHz: to, q },
        peak: gain,
        attackS: attack,
        lengthS: Math.max(attack + 0.01, dur),
        offsetS: 1.2 * this.random(),
      });
  }

  /** Plays a note with a named timbre. */
  voice(note: number, { at, dur, gain = 0.15, timbre = "marimba", verb, music = false }: VoiceOptions): void {
    if (!this.#live) return;
    const hz = midiToHz(note);
    const attack = timbreAttackS(timbre);
    for (const { ratio, type, gain: share, decay } of timbrePartials(timbre, hz)) {
      this.tone(hz * ratio, {
        at,
        dur: attack + dur * decay,
        type,
        gain: gain * share,
        attack,
        music,
        verb: verb ?? (music ? 0.15 : 0.18),
      });
    }
  }

  /** Plays a recording whose name begins with one of the prefixes. Returns whether there was one to play. */
  sample(prefixes: readonly string[], gain: number): boolean {
    const out = this.#out(false, 0.1);
    if (!out || !this.#graph) return false;
    for (const prefix of prefixes) {
      const ids = sampleIds.filter((id) => id.startsWith(prefix));
      if (ids.length === 0) continue;
      const buffer = this.#graph.bank.get(ids[Math.floor(this.random() * ids.length) % ids.length]);
      if (!buffer) return false;
      const source = new AudioBufferSourceNode(out.ctx, { buffer });
      connected(source, new GainNode(out.ctx, { gain }), out.dest);
      source.start(out.t + 0.005);
      return true;
    }
    return false;
  }

  /**
   * Plays an endless sound at a level from 0 to 1, until the level is set to 0. `hz` is the frequency of its filter.
   */
  loop(name: LoopName, level: number, hz: number): void {
    const graph = this.#graph;
    if (!graph) return;
    let loop = this.#loops.get(name);
    if (!loop) {
      if (level <= 0.001 || !this.#live) return;
      this.#loops.set(name, (loop = startLoop(graph, name)));
    }
    loop.level = this.#live ? clamp(finiteOr(level, 0), 0, 1) : 0;
    const { currentTime } = graph.ctx;
    loop.gain.gain.setTargetAtTime(loop.level * loopGains[name], currentTime, 0.12);
    loop.filter.frequency.setTargetAtTime(hz, currentTime, 0.15);
  }

  silenceLoops(): void {
    for (const name of this.#loops.keys()) this.loop(name, 0, 200);
  }

  pling(note: number, bright = false, at = 0): void {
    this.#play(pling(note, bright, at));
  }
  arp(base: number, intervals: readonly number[], step = 0.07, gain = 0.16): void {
    this.#play(arp(base, intervals, step, gain));
  }
  thud(g = 0.5): void {
    this.#play(thud(g));
  }
  miss(): void {
    this.#play(miss);
  }
  whoosh(up = true, gain = 0.2): void {
    this.#play(whoosh(up, gain));
  }
  pickup(): void {
    if (!this.sample(["so_ui_pickup", "so_ui_coin"], 0.5)) this.#play(pickup);
  }
  power(): void {
    this.#play(power);
  }
  countdown(n: number): void {
    this.#play(countdown(n));
  }
  beep(go: boolean): void {
    this.countdown(go ? 0 : 1);
  }
  success(): void {
    if (!this.sample(["so_jingle_success", "so_jingle_short", "so_jingle_up"], 0.6)) this.#play(success);
  }
  combo(count: number): void {
    this.#play(combo(count));
  }

  levelUp(level?: number): void {
    if (level !== undefined) this.#play(levelUp(level));
    else if (!this.sample(["so_jingle_level", "so_jingle_win", "so_jingle_fanfare"], 0.7)) this.#play(grandLevelUp);
  }

  kick(at: number, g = 0.55): void {
    this.#play(kick(at, g));
  }
  snare(at: number, g = 0.22): void {
    this.#play(snare(at, g));
  }
  hat(at: number, open = false, g = 0.07): void {
    this.#play(hat(at, open, g));
  }
  bass(at: number, note: number, dur: number, g = 0.2): void {
    this.#play(bass(at, midiToHz(note), dur, g));
  }
  lead(at: number, note: number, dur: number, g = 0.07): void {
    this.#play(lead(at, midiToHz(note), dur, g));
  }
  pad(at: number, notes: readonly number[], dur: number, g = 0.035): void {
    this.#play(pad(at, notes.map(midiToHz), dur, g));
  }

  #play(parts: readonly Part[]): void {
    if (!this.#live) return;
    for (const part of parts) {
      if (part[0] === "tone") this.tone(part[1], part[2]);
      else if (part[0] === "voice") this.voice(part[1], part[2]);
      else this.noiseHit(part[1]);
    }
  }

  /** Output for a new sound. Null while nothing may sound: the sound is then left out, not kept for later. */
  #out(music: boolean, send: number): VoiceOut | null {
    const graph = this.#graph;
    if (!graph || !this.isLive) return null;
    const { ctx, verb, noise } = graph;
    const dest = new GainNode(ctx);
    dest.connect(music ? graph.music : graph.fx);
    if (verb && send > 0) dest.connect(new GainNode(ctx, { gain: Math.min(1, send) })).connect(verb);
    return { ctx, dest, t: Math.max(ctx.currentTime, this.#openAtS), noise, random: this.random };
  }

  #applyMaster(): void {
    const graph = this.#graph;
    if (graph)
      graph.master.gain.setTargetAtTime(
        this.#live ? gameVolumeCurve(this.#volume) : 0,
        graph.ctx.currentTime,
        this.#live ? 0.05 : 0.08,
      );
  }

  #ensure(): Graph | null {
    if (this.#graph !== undefined) return this.#graph;
    if (typeof AudioContext === "undefined") return (this.#graph = null);
    try {
      this.#graph = buildGraph(this.createContext());
    } catch {
      return (this.#graph = null);
    }
    this.#installWake();
    return this.#graph;
  }

  #wake(): void {
    const device = this.#graph?.device;
    if (!this.#live || device?.state !== "suspended" || document.hidden) return;
    this.#awakeByMs = performance.now() + wakesWithinMs;
    device.resume().catch(() => {});
  }

  #sleep(): void {
    this.#awakeByMs = -Infinity;
    // A game may have begun meanwhile, which needs the context again.
    this.#graph?.device?.suspend().then(
      () => this.#wake(),
      () => {},
    );
  }

  /** Browsers allow no sound before the rider has pressed something, and a hidden page needs none. */
  #installWake(): void {
    if (!this.#graph?.device) return;
    const wake = () => this.#wake();
    for (const type of ["pointerdown", "keydown", "touchstart"]) addEventListener(type, wake, { passive: true });
    document.addEventListener("visibilitychange", () => (document.hidden ? this.#sleep() : this.#wake()));
  }
}

function buildGraph(ctx: BaseAudioContext): Graph {
  const limiter = new DynamicsCompressorNode(ctx, { threshold: -14, knee: 8, ratio: 4, attack: 0.003, release: 0.18 });
  limiter.connect(ctx.destination);
  const master = new GainNode(ctx, { gain: 0 });
  master.connect(limiter);
  const bus = (gain: number) => {
    const node = new GainNode(ctx, { gain });
    node.connect(master);
    return node;
  };
  const rate = Math.min(ctx.sampleRate, 24_000);
  const random = steadyNoise(12_345);
  return {
    ctx,
    device: ctx instanceof AudioContext ? ctx : null,
    master,
    fx: bus(0.9),
    loops: bus(0.9),
    music: bus(0.55),
    verb: buildVerb(ctx, master),
    noise: bufferOf(ctx, Float32Array.from({ length: Math.floor(1.7 * rate) }, random), rate),
    bank: new SampleBank(ctx),
  };
}

function buildVerb(ctx: BaseAudioContext, master: GainNode): GainNode | null {
  try {
    const buffer = ctx.createBuffer(2, Math.round(1.3 * ctx.sampleRate), ctx.sampleRate);
    for (const channel of [0, 1]) buffer.getChannelData(channel).set(gameReverbImpulse(ctx.sampleRate, 1.3, channel));
    const verb = new GainNode(ctx, { gain: 0.5 });
    connected(verb, new ConvolverNode(ctx, { buffer }), master);
    return verb;
  } catch (error) {
    console.warn("Spielklang: kein Hall", error);
    return null;
  }
}

function startLoop({ ctx, noise, loops }: Graph, name: LoopName): NoiseLoop {
  const source = new AudioBufferSourceNode(ctx, { buffer: noise, loop: true });
  const filter = new BiquadFilterNode(ctx, {
    type: name === "wind" ? "bandpass" : "lowpass",
    Q: name === "wind" ? 0.7 : 0.9,
  });
  const gain = new GainNode(ctx, { gain: 0 });
  connected(source, filter, gain, loops);
  source.start();
  const hz = droneHz[name];
  if (hz !== undefined) {
    const drone = new GainNode(ctx, { gain: 0.3 });
    drone.connect(filter);
    // Two tones that are a little apart, so that they beat slowly.
    for (const frequency of [hz, 1.007 * hz]) {
      const tone = new OscillatorNode(ctx, { type: "triangle", frequency });
      tone.connect(drone);
      tone.start();
    }
  }
  return { gain, filter, level: 0 };
}

/** The sounds that the stage and all games share. */
export const gameSound = new GameSound();

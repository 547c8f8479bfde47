import { pageTurn } from "../../core/inSlices";
import { reverbImpulse } from "../synth/reverb";
import { duckEnvelope, groupGain, mixerGroups, type MixerGroup, type MixerVolumes } from "./curves";

const glideS = 0.06;
const duckFallS = 0.9;
const sleepsAfterMs = 900;

/** Mixes all sounds of a ride: three groups with their volumes, and one reverb. Sleeps while no ride uses it. */
export class SoundMixer {
  readonly master: GainNode;
  /** Input of the reverb. */
  readonly verb: GainNode;
  readonly offline: boolean;
  readonly #groups: Readonly<Record<MixerGroup, GainNode>>;
  readonly #vol: MixerVolumes = { fx: 0, ambient: 0, music: 0 };
  #paused = false;
  /** Whether the groups' gains are up to date, so that `tick` has nothing to do. */
  #settled = false;
  #duckStartS = -1e9;
  #duckHoldS = 0;
  #duckOverS = -1e9;
  #users = 0;
  #sleepTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(readonly ctx: BaseAudioContext) {
    this.offline = typeof OfflineAudioContext !== "undefined" && ctx instanceof OfflineAudioContext;
    const limiter = new DynamicsCompressorNode(ctx, {
      threshold: -14,
      knee: 10,
      ratio: 5,
      attack: 0.003,
      release: 0.25,
    });
    limiter.connect(ctx.destination);
    this.master = new GainNode(ctx, { gain: 0 });
    this.master.connect(limiter);
    const group = () => {
      const gain = new GainNode(ctx, { gain: 0 });
      gain.connect(this.master);
      return gain;
    };
    this.#groups = { fx: group(), ambient: group(), music: group() };
    this.verb = new GainNode(ctx, { gain: 0.35 });
    const room = new ConvolverNode(ctx);
    this.verb.connect(room).connect(this.#groups.fx);
    const furnish = () => {
      room.buffer = reverbImpulse(ctx, 1.8);
    };
    if (this.offline) {
      furnish();
      return;
    }
    // Making the reverb takes a while, so it is left to the page's next turn. That still comes before a loading ride
    // makes any sound.
    void pageTurn().then(furnish);
    this.#installWake();
  }

  get running(): boolean {
    return this.offline || this.ctx.state === "running";
  }
  get now(): number {
    return this.ctx.currentTime;
  }
  /** How far other sounds are lowered for a signal, 0 to 1. */
  get ducking(): number {
    return this.now >= this.#duckOverS ? 0 : duckEnvelope(this.now, this.#duckStartS, this.#duckHoldS, duckFallS);
  }

  input(group: MixerGroup): GainNode {
    return this.#groups[group];
  }

  acquire(): void {
    this.#users++;
    clearTimeout(this.#sleepTimer);
    this.master.gain.setTargetAtTime(1, this.now, 0.15);
    this.wake();
  }

  release(): void {
    this.#users = Math.max(0, this.#users - 1);
    if (this.#users > 0) return;
    this.master.gain.setTargetAtTime(0, this.now, 0.12);
    clearTimeout(this.#sleepTimer);
    this.#sleepTimer = setTimeout(() => {
      if (this.#users > 0 || this.ctx.state !== "running") return;
      this.#suspend((error) => console.warn("Klang: Anhalten fehlgeschlagen", error));
    }, sleepsAfterMs);
  }

  setVolumes({ fx, ambient, music }: Readonly<MixerVolumes>): void {
    const vol = this.#vol;
    if (vol.fx === fx && vol.ambient === ambient && vol.music === music) return;
    vol.fx = fx;
    vol.ambient = ambient;
    vol.music = music;
    this.#settled = false;
  }

  setPaused(isPaused: boolean): void {
    if (isPaused === this.#paused) return;
    this.#paused = isPaused;
    this.#settled = false;
  }

  /** Lowers other sounds for `holdS` seconds. A call during that time can only make it longer. */
  duck(holdS = 1.2): void {
    const { now } = this;
    const endS = Math.max(this.#duckStartS + this.#duckHoldS, now + holdS);
    if (this.ducking < 1) this.#duckStartS = now;
    this.#duckHoldS = endS - this.#duckStartS;
    this.#duckOverS = endS + duckFallS;
  }

  /** Updates the groups' gains, once a frame. Most frames change nothing, and each change leaves garbage. */
  tick(): void {
    const { now, ducking } = this;
    if (this.#settled && ducking === 0) return;
    this.#settled = ducking === 0;
    for (const group of mixerGroups) {
      this.#groups[group].gain.setTargetAtTime(groupGain(group, this.#vol[group], ducking, this.#paused), now, glideS);
    }
  }

  wake(): void {
    if (this.#users === 0 || this.ctx.state !== "suspended" || !(this.ctx instanceof AudioContext) || document.hidden)
      return;
    // Before the rider's first press, this may fail; the next press asks again.
    this.ctx.resume().catch(() => {});
  }

  /**
   * Suspends the context, which takes a moment. A ride that starts meanwhile finds it still running, and would be
   * silent if it weren't woken again afterwards.
   */
  #suspend(onFault: (error: unknown) => void): void {
    if (this.ctx instanceof AudioContext) this.ctx.suspend().then(() => this.wake(), onFault);
  }

  /** Browsers allow no sound before the rider has pressed something, and a hidden page needs none. */
  #installWake(): void {
    const wake = () => this.wake();
    for (const type of ["pointerdown", "keydown", "touchstart"]) addEventListener(type, wake, { passive: true });
    document.addEventListener("visibilitychange", () => (document.hidden ? this.#suspend(() => {}) : this.wake()));
  }
}

/** Null after a failure: then rides are silent. */
let mixer: SoundMixer | null | undefined;

/** The mixer of all rides, made on first use and never closed. */
export function getSoundMixer(): SoundMixer | null {
  return mixer === undefined ? (mixer = open()) : mixer;
}

function open(): SoundMixer | null {
  if (typeof AudioContext === "undefined") return null;
  try {
    return new SoundMixer(new AudioContext({ latencyHint: "interactive" }));
  } catch (error) {
    console.warn("Klang: kein AudioContext verfügbar", error);
    return null;
  }
}

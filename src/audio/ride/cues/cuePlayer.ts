import { rideEvents, type RideEvent, type RideEventBus } from "../../../core/rideEvents";
import type { Emitter, Unsubscribe } from "../../../core/emitter";
import { progressStore, type UnlockEvent } from "../../../training/progress/progressStore";
import { soundIdsWithPrefix } from "../../catalog/soundCatalog";
import { dbToGain } from "../../mixer/curves";
import { steadyNoise } from "../../synth/reverb";
import { bufferOf, panned, playVoice } from "../../synth/voice";
import type { SoundFrameState } from "../soundFrame";
import type { SoundKit, SoundPart } from "../soundKit";
import { cueForms, cueSample } from "./cueForms";
import {
  cueForEvent,
  cueRow,
  CueThrottle,
  makeCue,
  pickByPrefix,
  pointsNote,
  pointsStreak,
  unlockCue,
  type CueId,
  type SoundCue,
} from "./cueTable";

const batchS = 0.3;
const busS = 3.5;
const cueSampleIds = [...soundIdsWithPrefix("so_jingle_"), ...soundIdsWithPrefix("so_ui_")];

interface CueSources {
  events: Pick<RideEventBus, "on">;
  unlocked: Pick<Emitter<UnlockEvent>, "on">;
}

/** Answers what happens in a ride with short sounds. */
export class CuePlayer implements SoundPart {
  readonly #kit: SoundKit;
  readonly #throttle = new CueThrottle();
  readonly #listening: readonly Unsubscribe[];
  #phase: SoundFrameState["phase"] | null = null;
  /** What was unlocked a moment ago and is announced together: true for a level, false for a badge. */
  #unlocks: boolean[] = [];
  #unlocksDueS = 0;
  #streak = 0;
  #pointsAtS = -Infinity;
  #noise: AudioBuffer | null = null;
  #disposed = false;

  constructor(
    kit: SoundKit,
    { events, unlocked }: CueSources = { events: rideEvents, unlocked: progressStore.unlocked },
  ) {
    this.#kit = kit;
    this.#listening = [
      events.on((event) => this.onEvent(event)),
      unlocked.on(({ type }) => this.onUnlock(type === "level")),
    ];
    if (kit.settings().cues) void kit.bank.preload(cueSampleIds);
  }

  onEvent(event: RideEvent): void {
    const cue = this.#accepting ? cueForEvent(event) : null;
    if (cue) this.#fire(cue);
  }

  onUnlock(isLevel: boolean): void {
    if (!this.#accepting) return;
    if (this.#unlocks.length === 0) this.#unlocksDueS = this.#kit.mix.now + batchS;
    this.#unlocks.push(isLevel);
  }

  frame({ phase }: Pick<SoundFrameState, "phase">): void {
    this.#phase = phase;
    if (this.#unlocks.length === 0 || this.#kit.mix.now < this.#unlocksDueS) return;
    const id = unlockCue(this.#unlocks);
    this.#unlocks = [];
    if (id && this.#accepting) this.#fire(makeCue(id));
  }

  dispose(): void {
    this.#disposed = true;
    for (const stop of this.#listening) stop();
    this.#unlocks = [];
  }

  get #accepting(): boolean {
    const { settings, mix } = this.#kit;
    return (
      !this.#disposed &&
      this.#phase !== null &&
      this.#phase !== "loading" &&
      this.#phase !== "paused" &&
      settings().cues &&
      mix.running
    );
  }

  #fire(cue: SoundCue): void {
    if (!this.#throttle.allow(cue.id, this.#kit.mix.now)) return;
    try {
      this.#play(cue);
    } catch (error) {
      console.warn("Klang: Rückmeldung fehlgeschlagen", cue.id, error);
    }
  }

  #play(cue: SoundCue): void {
    const { mix, random } = this.#kit;
    const { now } = mix;
    const { duckS, trimDb } = cueRow(cue.id);
    if (duckS) mix.duck(duckS);
    if (cue.id === "points") {
      this.#streak = pointsStreak(this.#pointsAtS, now, this.#streak);
      this.#pointsAtS = now;
    }
    const recording = this.#recording(cue.id);
    if (recording) {
      const { at, gain, send, pan = 0 } = cueSample(cue);
      const src = new AudioBufferSourceNode(mix.ctx, { buffer: recording });
      src.connect(this.#bus(gain, pan, send, recording.duration + 2.5));
      src.start(now + 0.01 + at);
      return;
    }
    const { pan = 0, send, voices } = cueForms[cue.id](cue, { random, pointsNote: pointsNote(this.#streak) });
    const out = {
      ctx: mix.ctx,
      dest: this.#bus(dbToGain(trimDb), pan, send, busS),
      t: now + 0.01,
      noise: this.#noiseBuffer(),
      random,
    };
    for (const voice of voices) playVoice(out, voice);
  }

  #recording(id: CueId): AudioBuffer | null {
    const { samples } = cueRow(id);
    const sampleId = samples ? pickByPrefix(cueSampleIds, samples, this.#kit.random()) : null;
    return sampleId === null ? null : this.#kit.bank.get(sampleId);
  }

  #bus(gain: number, pan: number, send: number, lifeS: number): GainNode {
    const { mix, later } = this.#kit;
    const bus = panned(mix.ctx, mix.input("fx"), gain, pan);
    const room = new GainNode(mix.ctx, { gain: send });
    bus.connect(room).connect(mix.verb);
    later(() => {
      for (const node of [bus, room]) node.disconnect();
    }, lifeS);
    return bus;
  }

  #noiseBuffer(): AudioBuffer {
    const { ctx } = this.#kit.mix;
    const rate = Math.min(ctx.sampleRate, 24_000);
    const noise = steadyNoise(4242);
    return (this.#noise ??= bufferOf(ctx, Float32Array.from({ length: Math.round(1.6 * rate) }, noise), rate));
  }
}

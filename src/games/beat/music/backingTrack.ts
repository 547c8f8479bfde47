import { pentatonicStep } from "../../../audio/synth/notes";
import { gameSound, type GameSound } from "../../sound/gameSound";
import { beatConstants } from "../beatLevels";

/** What the backing music needs to know of a run. */
export interface BeatMusicState {
  t: number;
  p: { bpm: number; duration: number };
  feverT: number;
  combo: number;
  sections: readonly { t0: number }[];
}

export interface BackingStep {
  kick: boolean;
  snare: boolean;
  hat: boolean;
  openHat: boolean;
  bass: number | null;
  pad: readonly number[] | null;
  lead: number | null;
}

const introSteps = 32;
const melody = [0, 2, 4, 3, 5, 4, 2, 1];
/**
 * How far ahead the music is scheduled, in seconds and in frames. Whichever is longer counts: on slow machines, the
 * frames.
 */
const [plannedS, plannedFrames] = [0.15, 2];

/** Game time at which the grid of sixteenth notes begins: eight beats before the first note. */
export const gridOriginS = (bpm: number): number => beatConstants.firstNoteS - 480 / bpm;
export const stepAt = (t: number, bpm: number): number => Math.floor((t - gridOriginS(bpm)) / (15 / bpm));

/** Root of the chord in this sixteenth, as a MIDI note. There is one chord per bar. */
export const beatBassRoot = (step: number): number => 33 + [0, -4, 3, -2][((Math.floor(step / 16) % 4) + 4) % 4];
/** MIDI note that a hit plays: each lane has its own, which fits the chord of that moment. */
export const beatHitNote = (lane: number, step: number): number => pentatonicStep(beatBassRoot(step) + 48, lane);

export function backingStep(step: number, intensity: number, fever: boolean, intro: boolean): BackingStep {
  const i = step % 16;
  const root = beatBassRoot(step);
  const isEven = i % 2 === 0;
  const beat: BackingStep = {
    kick: i % 4 === 0 || (intensity >= 2 && i === 14),
    hat: isEven || (intensity >= 1 && i % 4 === 3),
    snare: false,
    openHat: false,
    bass: null,
    pad: null,
    lead: null,
  };
  if (intro) return beat;
  return {
    ...beat,
    snare: i === 4 || i === 12,
    openHat: i % 4 === 2 && (fever || intensity >= 2),
    bass: isEven ? root + (i === 6 || i === 14 ? 12 : 0) : null,
    pad: i === 0 ? [root + 24, root + 27, root + 31] : null,
    lead: fever && isEven ? pentatonicStep(69, melody[(i / 2 + 3 * (Math.floor(step / 16) % 2)) % 8]) : null,
  };
}

/** How full the music sounds, 0 to 2. Grows later in the run, and during the fever or a long combo. */
export function musicIntensity({ t, sections, feverT, combo }: BeatMusicState): number {
  const isLater = sections.length > 1 && t >= sections[1].t0;
  return Math.min(2, (isLater ? 1 : 0) + (feverT > 0 || combo >= 16 ? 1 : 0));
}

/**
 * Schedules the backing music a little ahead. The audio clock decides when notes fall, because frames come late and
 * unevenly.
 */
export class BeatMusicPlanner {
  /** Game time up to which notes are scheduled; −1 while nothing plays. */
  #cursor = -1;
  /** Time of the audio clock at which the run's time was 0; null while nothing plays. */
  #startS: number | null = null;

  constructor(private readonly sound: GameSound = gameSound) {}

  reset(): void {
    this.#cursor = -1;
    this.#startS = null;
  }

  /**
   * Schedules the next notes. Called once in each drawn frame of play; `aheadS` is the time that has passed since the
   * last step, `frameS` since the last frame.
   */
  plan(state: BeatMusicState, aheadS = 0, frameS = 0): void {
    const { sound } = this;
    if (!sound.isLive) return;
    const {
      t,
      p: { bpm, duration },
    } = state;
    if (this.#cursor < t - 0.1 || this.#cursor > t + 1) this.#cursor = t;
    const startS = this.#follow(sound.now - t - aheadS);
    const stepS = 15 / bpm;
    const originS = gridOriginS(bpm);
    const horizon = t + Math.max(plannedS, plannedFrames * frameS);
    const intensity = musicIntensity(state);
    for (let step = Math.max(0, Math.floor((this.#cursor - originS) / stepS + 1e-9) + 1); ; step++) {
      const atS = originS + step * stepS;
      if (atS > horizon + 1e-9 || atS > duration) break;
      this.#play(backingStep(step, intensity, state.feverT > 0, step < introSteps), startS + atS - sound.now, stepS);
    }
    // After a long frame, the cursor may already be further ahead than the next, shorter frame asks for.
    this.#cursor = Math.max(this.#cursor, horizon);
  }

  /**
   * Smooths the time at which the run began. Frames come late, never early, so earlier values count more; a large
   * difference is a real jump.
   */
  #follow(startS: number): number {
    const kept = this.#startS;
    const jumps = kept === null || Math.abs(startS - kept) > 0.05;
    return (this.#startS = jumps ? startS : kept + (startS - kept) * (startS < kept ? 0.25 : 0.002));
  }

  #play({ kick, snare, hat, openHat, bass, pad, lead }: BackingStep, delayS: number, stepS: number): void {
    const { sound } = this;
    const at = Math.max(0, delayS);
    if (kick) sound.kick(at);
    if (snare) sound.snare(at);
    if (hat || openHat) sound.hat(at, openHat);
    if (bass !== null) sound.bass(at, bass, 1.7 * stepS);
    if (pad) sound.pad(at, pad, 15 * stepS);
    if (lead !== null) sound.lead(at, lead, 1.6 * stepS);
  }
}

import { pentatonicStep } from "../../../audio/synth/notes";
import { gameSound, type GameSound } from "../../sound/gameSound";
import { beatConstants } from "../beatLevels";

/** What the band needs to know of a run. */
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
/** Handed out ahead: so many seconds, and on slow machines so many frames. */
const [plannedS, plannedFrames] = [0.15, 2];

/** Sixteenths, counted from eight beats before the first note. */
export const gridOriginS = (bpm: number): number => beatConstants.firstNoteS - 480 / bpm;
export const stepAt = (t: number, bpm: number): number => Math.floor((t - gridOriginS(bpm)) / (15 / bpm));

/** One chord to a bar. */
export const beatBassRoot = (step: number): number => 33 + [0, -4, 3, -2][((Math.floor(step / 16) % 4) + 4) % 4];
/** Each lane has a note of the chord that sounds just then. */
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

/** Grows with the run and with whoever plays well. */
export function musicIntensity({ t, sections, feverT, combo }: BeatMusicState): number {
  const isLater = sections.length > 1 && t >= sections[1].t0;
  return Math.min(2, (isLater ? 1 : 0) + (feverT > 0 || combo >= 16 ? 1 : 0));
}

/** Hands the band its beats a little ahead. The sound's own clock decides when they fall: frames come late and unevenly. */
export class BeatMusicPlanner {
  /** Game time up to which beats are handed out; −1 while nothing plays. */
  #cursor = -1;
  /** On the sound's clock: when the run's time was 0. */
  #startS: number | null = null;

  constructor(private readonly sound: GameSound = gameSound) {}

  reset(): void {
    this.#cursor = -1;
    this.#startS = null;
  }

  /** Once in each drawn frame of play; `aheadS` is the time that has passed since the last step, `frameS` since the last frame. */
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
    // After a long frame it is further ahead than the next, shorter one asks for.
    this.#cursor = Math.max(this.#cursor, horizon);
  }

  /** Frames come late, never early: the earliest tell the truth. A large difference is a real jump. */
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

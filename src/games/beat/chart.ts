import { GameRandom } from "../kit/gameRandom";
import { beatConstants, type BeatLevel } from "./beatLevels";
import { noteResults, type BeatNote, type BeatSection } from "./beatState";

const sectionSalt = 20_973;

export function buildBeatSections({ bpm, duration, centers, grades }: BeatLevel, seed: number): BeatSection[] {
  const random = new GameRandom(seed ^ sectionSalt);
  const sections: BeatSection[] = [];
  let t0 = 0;
  while (t0 < duration + 30) {
    const last = sections.at(-1)?.center;
    let center = last === undefined ? centers[Math.floor(centers.length / 2)] : random.pick(centers);
    if (center === last) center = centers[(centers.indexOf(center) + 1) % centers.length];
    sections.push({ t0, center, grade: Math.round(2 * random.range(...grades)) / 2 });
    t0 += (60 / bpm) * (random.chance(0.5) ? 32 : 24);
  }
  return sections;
}

/** Picks lanes bar by bar: at random, one after the other, or to and fro between two. */
class LanePicker {
  #last = -1;
  #repeats = 0;
  #mode = 0;
  #direction = 1;
  #pair = [0, 0];
  #count = 0;

  constructor(private readonly random: GameRandom) {}

  startBar(isWarmUp: boolean): void {
    const { random } = this;
    this.#mode = isWarmUp ? 0 : random.pick([0, 0, 1, 2]);
    this.#direction = random.chance(0.5) ? 1 : -1;
    const lane = random.int(0, 3);
    this.#pair = [lane, (lane + random.int(1, 3)) % 4];
    this.#count = 0;
  }

  next(): number {
    const lane =
      this.#mode === 1
        ? (Math.max(0, this.#last) + this.#direction + 4) % 4
        : this.#mode === 2
          ? this.#pair[this.#count % 2]
          : this.#any();
    this.#count++;
    this.#repeats = lane === this.#last ? this.#repeats + 1 : 0;
    return (this.#last = lane);
  }

  #any(): number {
    const lane = this.random.int(0, 3);
    return lane === this.#last && this.#repeats >= 1 ? (lane + this.random.int(1, 3)) % 4 : lane;
  }
}

export function buildBeatChart({ bpm, duration, density, eighths, chords }: BeatLevel, seed: number): BeatNote[] {
  const random = new GameRandom(seed);
  const lanes = new LanePicker(random);
  const beatS = 60 / bpm;
  const notes: BeatNote[] = [];
  const add = (t: number, lane: number) => notes.push({ t, lane, res: noteResults.open });
  for (let beat = 0; beatConstants.firstNoteS + beat * beatS < duration - 2; beat++) {
    const t = beatConstants.firstNoteS + beat * beatS;
    const isWarmUp = beat < beatConstants.warmUpBeats;
    if (beat % 4 === 0) lanes.startBar(isWarmUp);
    if (beat % 16 >= 14) continue;
    const share = beat % 4 === 0 ? Math.min(1, 1.25 * density) : density;
    if (!random.chance(isWarmUp ? 0.65 * share : share)) continue;
    const lane = lanes.next();
    add(t, lane);
    if (isWarmUp) continue;
    if (random.chance(chords)) add(t, (lane + 2) % 4);
    if (random.chance(eighths)) add(t + beatS / 2, lanes.next());
  }
  return notes.sort((a, b) => a.t - b.t || a.lane - b.lane);
}

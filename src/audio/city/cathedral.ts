/** How often the bell strikes at this moment. `key` stands for the hour, so that none is struck twice. */
export function hourStrike(time: Date): { count: number; key: number } {
  if (time.getMinutes() !== 0) return { count: 0, key: -1 };
  return { count: time.getHours() % 12 || 12, key: Math.floor(time.getTime() / 3_600_000) };
}

/** Loudness of the bells at a distance. Heavy bells carry far: from 3 km on, a fifth is left. */
export function bellDistanceGain(distanceM: number): number {
  if (!(distanceM < 3000)) return 0.22;
  return distanceM <= 200 ? 1 : 1 - 0.78 * Math.sqrt((distanceM - 200) / 2800);
}

/** Tells once when somebody comes near, and again only after they have been far away. */
export class ApproachGate {
  #armed = true;

  constructor(
    private readonly nearM: number,
    private readonly farM: number,
  ) {}

  update(distanceM: number): boolean {
    if (distanceM > this.farM) this.#armed = true;
    if (!this.#armed || !(distanceM < this.nearM)) return false;
    this.#armed = false;
    return true;
  }
}

export interface BellStroke {
  atS: number;
  gain: number;
  /** Index of the bell, the deepest first. */
  bell: number;
}

const pealS = 24;

/** All bells together: each at its own pace, swelling and dying away. */
export function pealStrokes(bells: number): BellStroke[] {
  return Array.from({ length: bells }, (_, bell) => {
    const strokes: BellStroke[] = [];
    for (let t = 0.4 + 0.7 * bell; t < pealS; t += 2.3 + 0.45 * bell)
      strokes.push({ atS: t, gain: 0.75 * Math.min(1, t / 4, (pealS - t) / 5), bell });
    return strokes;
  }).flat();
}

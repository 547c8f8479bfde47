import type { Point, Triple } from "../../mesh/polygons";

export const wheelRadiusM = 3;
/** Height of the ropes above the ground: at both stations, and at the pylon's top. */
const [stationRopeM, pylonRopeM] = [14, 50];

export interface CableLine {
  /** Metres from one station to the other. */
  lengthM: number;
  /** Distance of the pylon from the east station. */
  pylonM: number;
  /** How much higher the west station stands. */
  westY: number;
}

/** One of the two ropes, from east to west: up to the pylon, and over the river with a sag. */
export function ropeLine({ lengthM, pylonM, westY }: CableLine, z: number, isHigh: boolean): Point[] {
  const eastX = lengthM / 2;
  const [riseSteps, spanSteps] = isHigh ? [3, 28] : [1, 8];
  const spanM = lengthM - pylonM;
  const sagM = Math.min(14, 0.012 * spanM);
  const steps = (count: number) => Array.from({ length: count }, (_, i) => (i + 1) / count);
  return [
    [eastX, stationRopeM, z],
    ...steps(riseSteps).map((a): Point => [
      eastX - pylonM * a,
      stationRopeM + (pylonRopeM - stationRopeM) * a - 12 * a * (1 - a),
      z,
    ]),
    ...steps(spanSteps).map((b): Point => [
      eastX - pylonM - spanM * b,
      pylonRopeM + (westY + stationRopeM - pylonRopeM) * b - 4 * sagM * b * (1 - b),
      z,
    ]),
  ];
}

/** Both ropes, joined around the stations' wheels. */
export class CableLoop {
  readonly pts: readonly Point[];
  /** Metres along the loop from the first point to each one, and at last back to the first. */
  readonly cum: readonly number[];
  readonly #found: Triple = [0, 0, 0];

  constructor(line: CableLine, isHigh: boolean) {
    const [out, back] = [wheelRadiusM, -wheelRadiusM].map((z) => ropeLine(line, z, isHigh));
    const halfM = line.lengthM / 2;
    this.pts = [
      ...out,
      ...aroundWheel(-halfM, line.westY + stationRopeM, -1),
      ...back.toReversed(),
      ...aroundWheel(halfM, stationRopeM, 1),
    ];
    const cum = [0];
    this.pts.forEach(([x, y, z], i) => {
      const [nextX, nextY, nextZ] = this.pts[(i + 1) % this.pts.length];
      cum.push(cum[i] + Math.hypot(nextX - x, nextY - y, nextZ - z));
    });
    this.cum = cum;
  }

  /** Length of the whole loop in metres. */
  get umlauf(): number {
    return this.cum[this.cum.length - 1];
  }

  /** Finds the place after a distance along the loop, once around or more. Each call fills the same list. */
  at(distanceM: number): Triple {
    const { pts, cum, umlauf } = this;
    const along = ((distanceM % umlauf) + umlauf) % umlauf;
    let from = 0;
    let to = pts.length - 1;
    while (from < to) {
      const middle = (from + to + 1) >> 1;
      if (cum[middle] <= along) from = middle;
      else to = middle - 1;
    }
    const share = (along - cum[from]) / Math.max(1e-6, cum[from + 1] - cum[from]);
    const a = pts[from];
    const b = pts[(from + 1) % pts.length];
    for (let axis = 0; axis < 3; axis++) this.#found[axis] = a[axis] + (b[axis] - a[axis]) * share;
    return this.#found;
  }
}

/** Points of half a turn around a station's wheel, on the side that looks away from the river. */
function aroundWheel(x: number, y: number, outward: 1 | -1): Point[] {
  return Array.from({ length: 7 }, (_, i): Point => {
    const angle = ((i + 1) * Math.PI) / 8;
    return [x + outward * wheelRadiusM * Math.sin(angle), y, -outward * wheelRadiusM * Math.cos(angle)];
  });
}

import { smoothStep } from "../../core/easing";
import type { RoutePath, Span } from "../records";
import { fbmNoise } from "../space/valueNoise";
import { LineGrid } from "./lineGrid";

const rampM = 90;
const reachM = 260;
const heightM = 34;

interface TunnelAxis {
  line: LineGrid;
  span: Span;
  /** Metres between two points of the line. */
  stepM: number;
}

/** The hills that tunnels lead through. */
export class TunnelHills {
  readonly #axes: readonly TunnelAxis[];

  constructor(
    route: RoutePath,
    readonly seed: number,
  ) {
    this.#axes = route.tunnels.map((span) => axisOf(route, span));
  }

  /** Height of the hill at a place `d` metres from the road. The road itself keeps a cutting. */
  at(x: number, z: number, d: number): number {
    let highest = 0;
    for (const {
      line,
      span: [from, to],
      stepM,
    } of this.#axes) {
      if (!line.nearest(x, z) || line.found.d > reachM) continue;
      const along = from - rampM + (line.found.segment + line.found.t) * stepM;
      const ramp = smoothStep(from - rampM, from + 25, along) * smoothStep(to + rampM, to - 25, along);
      const body =
        smoothStep(17, 45, d) * (1 + 0.5 * smoothStep(45, 160, d)) * (1 - smoothStep(170, reachM, line.found.d));
      if (ramp * body <= 0) continue;
      const noise = 0.85 + 0.3 * (0.5 + 0.5 * fbmNoise(x / 70, z / 70, this.seed + 61, 2));
      highest = Math.max(highest, heightM * ramp * body * noise);
    }
    return highest;
  }
}

function axisOf(route: RoutePath, span: Span): TunnelAxis {
  const lengthM = span[1] - span[0] + 2 * rampM;
  const count = Math.max(2, Math.ceil(lengthM / 10) + 1);
  const stepM = lengthM / (count - 1);
  const points = Array.from({ length: count }, (_, k) => route.pointAt(span[0] - rampM + k * stepM));
  const line = new LineGrid(reachM);
  line.add({ xs: Float64Array.from(points, ({ x }) => x), zs: Float64Array.from(points, ({ z }) => z) }, reachM);
  return { line, span, stepM };
}

import { fract } from "../../core/numbers";

/** Length after which each shore repeats without a seam, in units of the drawing like all lengths here. */
export const shoreLength = 1600;
export const waterline = 560;

export interface Point {
  x: number;
  y: number;
}

/** Pseudo-random number from 0 to 1, always the same for the same `n`. */
const chance = (n: number): number => fract(Math.sin(n * 12.9898 + 4.1) * 43758.5453);

/** Height of steep peaks, 0 to 1. Whole numbers of waves let the shore repeat without a seam. */
function peak(x: number): number {
  const waves = [
    [2, 0.5],
    [5, 0.27],
    [11, 0.13],
    [23, 0.07],
    [47, 0.03],
  ];
  return waves.reduce(
    (sum, [count, share]) =>
      sum + share * (1 - Math.abs(Math.sin(Math.PI * ((count * x) / shoreLength + chance(count))))),
    0,
  );
}

function hill(x: number): number {
  const waves = [
    [1, 0.5],
    [3, 0.3],
    [4, 0.2],
  ];
  return waves.reduce(
    (sum, [count, share]) =>
      sum + share * (0.5 + 0.5 * Math.sin(2 * Math.PI * ((count * x) / shoreLength + chance(count + 60)))),
    0,
  );
}

/** SVG path of a strip of land. It holds the shore twice, so that it can pass by without an end. */
function outline(stepLength: number, heightAt: (x: number, i: number) => number): string {
  const count = shoreLength / stepLength;
  const points = Array.from(
    { length: 2 * count + 1 },
    (_, i) => `${i * stepLength} ${(waterline - heightAt((i % count) * stepLength, i % count)).toFixed(1)}`,
  );
  return `M0 ${waterline}L${points.join("L")}V${waterline}Z`;
}

export const mountains = (): string => outline(8, (x) => 60 + 270 * peak(x));

/** Wooded hills: every second point is the top of a fir. */
export const woods = (): string => outline(5, (x, i) => 18 + 115 * hill(x) ** 1.4 + (i % 2) * (7 + 15 * chance(i)));

const hip = { x: 18, y: -60 };
const crankset = { x: 38, y: 6 };

/** Positions of hip, knee and pedal after this share of a crank's turn. Lengths fit the bike in `Rider`. */
export function leg(turn: number): [Point, Point, Point] {
  const angle = 2 * Math.PI * turn;
  const pedal = { x: crankset.x + 15 * Math.cos(angle), y: crankset.y + 15 * Math.sin(angle) };
  return [hip, joint(hip, pedal, 41, 46), pedal];
}

/** Finds the knee, where two bones of these lengths meet between two points. It bends forwards. */
function joint(from: Point, to: Point, first: number, second: number): Point {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  const span = Math.min(Math.hypot(dx, dy), first + second);
  const along = (first ** 2 - second ** 2 + span ** 2) / (2 * span);
  const aside = Math.sqrt(Math.max(0, first ** 2 - along ** 2));
  return { x: from.x + (along * dx + aside * dy) / span, y: from.y + (along * dy - aside * dx) / span };
}

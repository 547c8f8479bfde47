import type { Place, TurtleStep } from "../records";
import { turtlePoints } from "./turtle";

const tau = 2 * Math.PI;
const toRadians = (degrees: number) => (degrees * Math.PI) / 180;
const turnOf = ({ turn = 0 }: TurtleStep) => turn;
const sum = (values: number[]) => values.reduce((a, b) => a + b, 0);

/** Changes the steps so that they turn once around and end where they start. */
export function closeLoop(seed: number, steps: TurtleStep[], start: Place, headingDeg: number, bendDeg: number): void {
  // Found before the bending, after which nearly every step turns, also the straights.
  const lastArc = steps.findLastIndex((step) => turnOf(step) !== 0);
  if (bendDeg > 0) bendGently(steps, headingDeg, bendDeg);
  turnOnceAround(seed, steps, lastArc);
  stretchFits(seed, steps, start, headingDeg);
}

function turnOnceAround(seed: number, steps: TurtleStep[], lastArc: number): void {
  const turned = sum(steps.map(turnOf));
  const missing = 360 - turned;
  // Rounded, so that the order in which turns are added can't decide about the limit.
  if (Math.abs(Number(missing.toFixed(6))) > 25)
    throw new Error(`Runde ${seed} dreht ${turned.toFixed(1)} Grad statt 360`);
  const arc = steps[lastArc];
  const turn = turnOf(arc) + missing;
  steps[lastArc] = { ...arc, turn, len: arc.len * Math.abs(turn / turnOf(arc)) };
}

function stretchFits(seed: number, steps: TurtleStep[], start: Place, headingDeg: number): void {
  const fits = steps.flatMap(({ fit }, k) => (fit ? [k] : []));
  if (fits.length !== 2) throw new Error("Runde braucht genau zwei fit-Geraden");
  const [first, second] = fits.map((fit) => {
    const heading = toRadians(headingDeg + sum(steps.slice(0, fit).map(turnOf)));
    return { x: Math.cos(heading), z: Math.sin(heading) };
  });
  const across = first.x * second.z - second.x * first.z;
  if (Math.abs(across) < 0.3) throw new Error("fit-Geraden fast parallel");
  const { pts } = turtlePoints(start, headingDeg, steps);
  const gapX = start[0] - pts[pts.length - 2];
  const gapZ = start[1] - pts[pts.length - 1];
  const grow = [(gapX * second.z - gapZ * second.x) / across, (first.x * gapZ - first.z * gapX) / across];
  fits.forEach((fit, i) => {
    steps[fit] = { ...steps[fit], len: steps[fit].len + grow[i] };
  });
  const lengths = fits.map((fit) => steps[fit].len);
  if (Math.min(...lengths) < 40)
    throw new Error(`Runde ${seed}: fit-Geraden zu kurz: ${lengths.map((len) => len.toFixed(0)).join(", ")}`);
}

/** Bends the lap in two and three gentle waves, with the phases that leave its end nearest to where it was. */
function bendGently(steps: TurtleStep[], headingDeg: number, bendDeg: number): void {
  const ends = steps.reduce<number[]>((ways, { len }) => [...ways, (ways.at(-1) ?? 0) + len], []);
  const total = ends[ends.length - 1];
  const turns = steps.map(turnOf);
  const [endX, endZ] = chordEnd(steps, turns, headingDeg);
  let best = { away: Infinity, turns };
  for (let i = 0; i < 16; i++) {
    for (let j = 0; j < 16; j++) {
      const swing = (at: number) =>
        bendDeg *
        (Math.sin((2 * tau * at) / total + (tau * i) / 16) + 0.6 * Math.sin((3 * tau * at) / total + (tau * j) / 16));
      let carry = 0;
      const bent = steps.map(({ fit }, k) => {
        const extra = swing(ends[k]) - swing(ends[k - 1] ?? 0) + carry;
        // Straights made by `fit` stay straight, and hand their share of the turn on to the next step.
        carry = fit ? extra : 0;
        return turns[k] + extra - carry;
      });
      bent[bent.length - 1] += carry;
      const [x, z] = chordEnd(steps, bent, headingDeg);
      const away = Math.hypot(x - endX, z - endZ);
      if (away < best.away) best = { away, turns: bent };
    }
  }
  best.turns.forEach((turn, k) => {
    steps[k] = { ...steps[k], turn };
  });
}

/** Where the steps end, counted from their start: each arc moves by its chord. */
function chordEnd(steps: readonly TurtleStep[], turns: readonly number[], headingDeg: number): Place {
  let x = 0;
  let z = 0;
  let heading = toRadians(headingDeg);
  steps.forEach(({ len }, k) => {
    const half = toRadians(turns[k]) / 2;
    const chord = Math.abs(half) < 1e-9 ? len : (len * Math.sin(half)) / half;
    x += chord * Math.cos(heading + half);
    z += chord * Math.sin(heading + half);
    heading += 2 * half;
  });
  return [x, z];
}

import { lerp } from "../../core/easing";
import { clamp } from "../../core/numbers";

/** A second of the recording. It tells of the moment `s + 1` seconds after the start. */
export interface GhostSample {
  s: number;
  distanceM: number;
  speedMs: number;
  cadenceRpm: number;
  powerW: number;
}

export interface GhostState {
  distM: number;
  speedMs: number;
  cadenceRpm: number;
  powerW: number;
}

const timeOf = ({ s }: GhostSample) => s + 1;

/** Finds where the ghost is at a time of the ride. Fills and returns `state`. */
export function ghostStateAt<State extends GhostState>(
  samples: readonly GhostSample[],
  timeS: number,
  state: State,
): State {
  const first = samples.at(0);
  const last = samples.at(-1);
  if (!first || !last) return fill(state, 0, 0, 0, 0);
  if (timeS <= 0) return fill(state, 0, 0, first.cadenceRpm, 0);
  if (timeS < timeOf(first))
    return fill(state, (first.distanceM * timeS) / timeOf(first), first.speedMs, first.cadenceRpm, first.powerW);
  if (timeS >= timeOf(last)) return fill(state, last.distanceM, 0, 0, 0);
  // One sample a second: the index is nearly known.
  let i = clamp(Math.floor(timeS - 1), 0, samples.length - 2);
  while (i > 0 && timeOf(samples[i]) > timeS) i--;
  while (i < samples.length - 2 && timeOf(samples[i + 1]) <= timeS) i++;
  const [a, b] = [samples[i], samples[i + 1]];
  const share = (timeS - timeOf(a)) / (timeOf(b) - timeOf(a) || 1);
  return fill(
    state,
    lerp(a.distanceM, b.distanceM, share),
    lerp(a.speedMs, b.speedMs, share),
    lerp(a.cadenceRpm, b.cadenceRpm, share),
    lerp(a.powerW, b.powerW, share),
  );
}

function fill<State extends GhostState>(
  state: State,
  distM: number,
  speedMs: number,
  cadenceRpm: number,
  powerW: number,
): State {
  state.distM = distM;
  state.speedMs = speedMs;
  state.cadenceRpm = cadenceRpm;
  state.powerW = powerW;
  return state;
}

/** When the recording reached a distance; null when it never did. */
export function ghostTimeAt(samples: readonly GhostSample[], distanceM: number): number | null {
  if (distanceM <= 0) return 0;
  const last = samples.at(-1);
  if (!last || last.distanceM < distanceM) return null;
  let low = 0;
  let high = samples.length - 1;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (samples[middle].distanceM >= distanceM) high = middle;
    else low = middle + 1;
  }
  const found = samples[low];
  const fromS = low > 0 ? timeOf(samples[low - 1]) : 0;
  const fromM = low > 0 ? samples[low - 1].distanceM : 0;
  if (found.distanceM <= fromM) return timeOf(found);
  return lerp(fromS, timeOf(found), (distanceM - fromM) / (found.distanceM - fromM));
}

/** `s` is how far the rider is behind in time, `m` how far the ghost is ahead on the road. */
export function ghostGap(
  samples: readonly GhostSample[],
  timeS: number,
  distanceM: number,
): { s: number | null; m: number } {
  const reachedS = ghostTimeAt(samples, distanceM);
  const { distM } = ghostStateAt(samples, timeS, { distM: 0, speedMs: 0, cadenceRpm: 0, powerW: 0 });
  return { s: reachedS === null ? null : timeS - reachedS, m: distM - distanceM };
}

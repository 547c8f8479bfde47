import { smoothUnit } from "../../../core/easing";
import type { WalkerSpec } from "../street/cityDetailChunks";

/** Where somebody is on their walk: route distance, pace, and how far they are turned from the route's direction. */
export interface WalkerPlace {
  d: number;
  speed: number;
  yaw: number;
}

/**
 * Finds where a walker is. They go up and down for ever: at each end they stand for a while, turn round and stand
 * again.
 */
export function walkerAt({ d, range, speed, phase, pause }: WalkerSpec, timeS: number, out: WalkerPlace): WalkerPlace {
  const pace = Math.max(0.3, Math.abs(speed));
  const walkS = range / pace;
  const roundS = 2 * (walkS + pause);
  const at = (((timeS + phase) % roundS) + roundS) % roundS;
  const isBack = at >= walkS + pause;
  const legS = isBack ? at - walkS - pause : at;
  const isWalking = legS < walkS;
  const along = isWalking ? pace * legS - range / 2 : range / 2;
  const turn = isWalking ? 0 : Math.PI * turnedAfter(legS - walkS, pause);
  const way = speed < 0 ? -1 : 1;
  out.d = d + way * (isBack ? -along : along);
  out.speed = isWalking ? pace : 0;
  out.yaw = turn + (isBack ? Math.PI : 0) + (way < 0 ? Math.PI : 0);
  return out;
}

function turnedAfter(standingS: number, pause: number): number {
  return smoothUnit((standingS - 0.4 * pause) / Math.max(0.3, 0.45 * pause));
}

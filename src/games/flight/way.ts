import { lerp } from "../../core/easing";
import { clamp } from "../../core/numbers";
import { flightConstants } from "./flightLevels";
import {
  nextRing,
  powerForAltitude,
  riderFtpW,
  ringPower,
  zoneShift,
  type FlightRing,
  type FlightState,
  type FlightStorm,
} from "./flightState";

/** Units of altitude between a storm and the way past it, and how far the glider may be off that way. */
const clearance = 8;
/** Smallest clearance with which the glider can still pass between a storm and the end of the sky. */
const leastClearance = 3;
/** Seconds that legs and glider need to follow. */
const followS = 0.35;

export interface FlightWay {
  ring: FlightRing | null;
  /** The storm to go round before the ring; null when no detour is needed. */
  storm: FlightStorm | null;
  /** Side on which to pass the storm: 1 above it, −1 below it. */
  side: number;
  /** Altitude to fly at now, and how far off is still good. */
  y: number;
  half: number;
  powerW: number;
}

export const noWay = (): FlightWay => ({ ring: null, storm: null, side: 0, y: 0, half: 0, powerW: 0 });

const reachOf = ({ r }: FlightStorm) => r + flightConstants.stormMargin + leastClearance;

/**
 * Finds the altitude and the watts to fly at now: clear of the next storm first, and only then through the ring behind
 * it.
 */
export function findWay(state: FlightState, way: FlightWay): void {
  const ring = (way.ring = nextRing(state));
  const storm = (way.storm = ring && stormBefore(state, ring));
  if (!ring) return;
  way.side = storm ? freeSide(state, storm) : 0;
  const passAt = storm
    ? clamp(storm.y + way.side * (storm.r + flightConstants.stormMargin + clearance), 0, 100)
    : ring.y;
  // No detour is needed if the ring lies far enough on the same side.
  if (!storm || (ring.y - passAt) * way.side >= 0) {
    way.storm = null;
    way.y = ring.y;
    way.half = 0.7 * ring.r;
    way.powerW = ringPower(state, ring);
    return;
  }
  way.y = passAt;
  way.half = clearance;
  way.powerW = powerForAltitude(passAt, state.cfg.ftpW, state.p, zoneShift(state, state.x));
}

function stormBefore({ storms, x, speed, shieldT }: FlightState, ring: FlightRing): FlightStorm | null {
  for (const storm of storms) {
    const isShielded = x + shieldT * speed > storm.x + reachOf(storm);
    if (!storm.hit && !isShielded && storm.x < ring.x && x + followS * speed < storm.x + 0.6 * reachOf(storm))
      return storm;
  }
  return null;
}

/**
 * Side on which to pass a storm: the nearer way out of it or, from its middle, the side on which the straight way
 * passes.
 */
function freeSide(state: FlightState, storm: FlightStorm): number {
  const [lowest, highest] = [storm.y - reachOf(storm), storm.y + reachOf(storm)];
  if (lowest < 0) return 1;
  if (highest > 100) return -1;
  const away = state.alt - storm.y;
  if (Math.abs(away) > 0.3 * storm.r) return Math.sign(away);
  return straightWayAt(state, storm.x) < storm.y ? -1 : 1;
}

/**
 * Altitude at `x` on the straight line from the last ring to the next, on which storms may lie. Without both rings, it
 * is the glider's own.
 */
export function straightWayAt({ rings, x: gliderX, alt }: FlightState, x: number): number {
  const next = rings.findIndex((ring) => ring.x > Math.max(gliderX, x));
  const [from, to] = [rings[next - 1], rings[next]];
  return from ? lerp(from.y, to.y, (x - from.x) / (to.x - from.x)) : alt;
}

/**
 * What the legs should do: 1 is more, −1 is less, 0 is just right. Never 0 while the glider is still on its way into a
 * storm.
 */
export function wantedChange(state: FlightState, { ring, storm, side, powerW }: FlightWay): number {
  if (!ring) return 0;
  const missing = (powerW - state.pSmooth) / riderFtpW(state);
  const enough = 0.03;
  if (!storm) return Math.abs(missing) > enough ? Math.sign(missing) : 0;
  const isClear = (state.alt - storm.y) * side > storm.r + flightConstants.stormMargin;
  return isClear && missing * side < enough ? 0 : side;
}

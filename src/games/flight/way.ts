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

/** Between a storm and the way past it: so much the glider may be off. */
const clearance = 8;
/** Enough where the sky ends. */
const leastClearance = 3;
/** Legs and glider need so long to follow. */
const followS = 0.35;

export interface FlightWay {
  ring: FlightRing | null;
  /** The storm to pass before the ring. Null when nothing is in between. */
  storm: FlightStorm | null;
  /** Pass it above: 1, or below: −1. */
  side: number;
  /** Altitude to fly at now, and how far off is still good. */
  y: number;
  half: number;
  powerW: number;
}

export const noWay = (): FlightWay => ({ ring: null, storm: null, side: 0, y: 0, half: 0, powerW: 0 });

const reachOf = ({ r }: FlightStorm) => r + flightConstants.stormMargin + leastClearance;

/** What to fly at now: clear of the next storm first, and only then through the ring behind it. */
export function findWay(state: FlightState, way: FlightWay): void {
  const ring = (way.ring = nextRing(state));
  const storm = (way.storm = ring && stormBefore(state, ring));
  if (!ring) return;
  way.side = storm ? freeSide(state, storm) : 0;
  const passAt = storm
    ? clamp(storm.y + way.side * (storm.r + flightConstants.stormMargin + clearance), 0, 100)
    : ring.y;
  // The ring may lie far enough on the same side.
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

/** The nearer way out; from its middle, the side on which the straight way passes. */
function freeSide(state: FlightState, storm: FlightStorm): number {
  const [lowest, highest] = [storm.y - reachOf(storm), storm.y + reachOf(storm)];
  if (lowest < 0) return 1;
  if (highest > 100) return -1;
  const away = state.alt - storm.y;
  if (Math.abs(away) > 0.3 * storm.r) return Math.sign(away);
  return straightWayAt(state, storm.x) < storm.y ? -1 : 1;
}

/** Height of the straight way from the last ring to the next: storms leave it free. */
export function straightWayAt({ rings, x: gliderX, alt }: FlightState, x: number): number {
  const next = rings.findIndex((ring) => ring.x > Math.max(gliderX, x));
  const [from, to] = [rings[next - 1], rings[next]];
  return from ? lerp(from.y, to.y, (x - from.x) / (to.x - from.x)) : alt;
}

/** What the legs should do: more is 1, less is −1. It never agrees while the glider is still on its way into a storm. */
export function wantedChange(state: FlightState, { ring, storm, side, powerW }: FlightWay): number {
  if (!ring) return 0;
  const missing = (powerW - state.pSmooth) / riderFtpW(state);
  const enough = 0.03;
  if (!storm) return Math.abs(missing) > enough ? Math.sign(missing) : 0;
  const isClear = (state.alt - storm.y) * side > storm.r + flightConstants.stormMargin;
  return isClear && missing * side < enough ? 0 : side;
}

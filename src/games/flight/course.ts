import { clamp } from "../../core/numbers";
import { GameRandom } from "../kit/gameRandom";
import { flightConstants } from "./flightLevels";
import { fractionForAltitude, ringStates, zoneShift, type FlightState } from "./flightState";

const behindM = 120;
const steepRise = 16;
const [lowest, highest] = [10, 90];

/**
 * Random numbers for the next ring. Each ring has its own, so that the course doesn't depend on how often it is
 * extended.
 */
const ringRandom = ({ seed, genX }: FlightState) => new GameRandom(seed ^ Math.floor(genX * 7919));

export function extendCourse(state: FlightState, untilX: number): void {
  if (state.genX >= untilX) return;
  while (state.genX < untilX) addRing(state);
  forgetPassed(state);
}

function addRing(state: FlightState): void {
  const { p } = state;
  const random = ringRandom(state);
  const follows = state.seriesLeft > 0;
  let gapS: number = flightConstants.seriesGapS;
  let starts = false;
  if (follows) state.seriesLeft--;
  else {
    gapS = random.range(...p.gapS);
    starts = state.rings.length > 2 && random.chance(p.seriesRate);
    if (starts) state.seriesLeft = 3;
  }
  const x = state.genX + gapS * p.speed;
  const shift = zoneShift(state, x);
  const y = ringAltitude(state, shift, gapS, random);
  if (!follows && random.chance(p.stormRate)) placeStorm(state, x, y, random);
  state.rings.push({ x, y, r: p.ringR, state: ringStates.ahead, perfect: false, series: follows || starts });
  state.lastRingY = y;
  state.lastShift = shift;
  if (!follows && !starts && random.chance(0.14)) proposeZone(state, x + 20, random);
  state.genX = x;
}

/**
 * Chooses the altitude of the next ring so that legs can follow: the change in power from ring to ring is limited, wind
 * included.
 */
function ringAltitude(
  { p, lastRingY, lastShift }: FlightState,
  shift: number,
  gapS: number,
  random: GameRandom,
): number {
  const wished = clamp(lastRingY + random.range(-40, 40), lowest, highest);
  const before = fractionForAltitude(p, lastRingY, lastShift);
  const change = Math.min(p.jumpCap, p.jumpRate * gapS);
  const fraction = clamp(fractionForAltitude(p, wished, shift), before - change, before + change);
  return clamp(((fraction - shift - p.lo) / (p.hi - p.lo)) * 100, lowest, highest);
}

/**
 * Puts a storm in the way from the last ring to the next, but off to one side, so that there is room to pass it on the
 * other.
 */
function placeStorm(state: FlightState, x1: number, y1: number, random: GameRandom): void {
  const {
    genX: x0,
    lastRingY: y0,
    p: { stormR },
  } = state;
  const share = random.range(0.46, 0.54);
  const x = x0 + (x1 - x0) * share;
  const shift = zoneShift(state, x0 + 1);
  if ([x, x1, (x0 + x) / 2].some((at) => zoneShift(state, at) !== shift)) return;
  const rise = y1 - y0;
  const lineY = y0 + rise * share;
  const reach = stormR + flightConstants.stormMargin;
  const steep = Math.abs(rise) > steepRise;
  const offset = steep ? random.range(0.75, 1) : random.range(0.25, 0.6);
  let side = steep ? Math.sign(rise) : random.chance(0.5) ? 1 : -1;
  const room = reach * (1 - offset) + 6;
  if (side > 0 && lineY - room < 2) side = -1;
  else if (side < 0 && lineY + room > 98) side = 1;
  if (steep && side !== Math.sign(rise)) return;
  const y = lineY + side * reach * offset;
  if (y >= 4 && y <= 96) state.storms.push({ x, y, r: stormR, hit: false });
}

function proposeZone({ zones }: FlightState, x0: number, random: GameRandom): void {
  const kind = random.chance(0.58) ? "head" : "thermal";
  const x1 = x0 + random.range(160, 260);
  const last = zones.at(-1);
  if (!last || x0 > last.x1 + 140) zones.push({ x0, x1, kind });
}

function forgetPassed(state: FlightState): void {
  const cutX = state.x - behindM;
  if (state.rings.length > 40 && state.rings[0].x < cutX) state.rings = state.rings.filter(({ x }) => x >= cutX);
  if (state.storms.length > 20 && state.storms[0].x < cutX) state.storms = state.storms.filter(({ x }) => x >= cutX);
  if (state.zones.length > 8 && state.zones[0].x1 < cutX) state.zones = state.zones.filter(({ x1 }) => x1 >= cutX);
}

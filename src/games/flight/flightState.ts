import { clamp } from "../../core/numbers";
import type { GameConfig, GameState } from "../records";
import { flightConstants, type FlightLevel } from "./flightLevels";

export const ringStates = { ahead: 0, hit: 1, missed: 2 } as const;

export interface FlightRing {
  x: number;
  y: number;
  r: number;
  /** One of `ringStates`. */
  state: number;
  perfect: boolean;
  /** One of four in quick succession. */
  series: boolean;
}

export interface FlightStorm {
  x: number;
  y: number;
  r: number;
  /** Whether the glider has met it already: each storm counts once. */
  hit: boolean;
}

export interface WindZone {
  x0: number;
  x1: number;
  kind: "head" | "thermal";
}

export type FlightTag = "ring" | "level" | "shield" | "miss" | "zap" | "crash" | "shieldOn" | "end";

export interface FlightState extends GameState<FlightTag> {
  cfg: GameConfig;
  p: FlightLevel;
  seed: number;
  /** Metres flown. */
  x: number;
  alt: number;
  /** Climb in altitude units per second. */
  vy: number;
  pSmooth: number;
  targetAlt: number;
  speed: number;
  /** Dodging: down is −1, up is 1. */
  nudge: number;
  /** What the wind adds to the power needed, as a share of FTP. It comes and goes gently. */
  shift: number;
  crank: number;
  rings: FlightRing[];
  storms: FlightStorm[];
  zones: WindZone[];
  /** Metres up to which the course is generated. */
  genX: number;
  lastRingY: number;
  lastShift: number;
  seriesLeft: number;
  combo: number;
  bestCombo: number;
  ringsHit: number;
  ringsPassed: number;
  perfects: number;
  missLow: number;
  missHigh: number;
  crashes: number;
  zaps: number;
  shields: number;
  /** Seconds for which the shield still lasts. */
  shieldT: number;
  /** Seconds left in which no further storm counts, after a crash. */
  invulnT: number;
  grade: number;
  gradeGoal: number;
  zone: WindZone | null;
}

/** FTP by which the rider's watts are measured. A setting far too low would send the glider to the ceiling. */
export const riderFtpW = ({ cfg }: Pick<FlightState, "cfg">): number => Math.max(50, cfg.ftpW);

export const altitudeForPower = (fraction: number, { lo, hi }: FlightLevel): number =>
  clamp((fraction - lo) / (hi - lo), 0, 1) * 100;

/** Share of FTP that holds an altitude. */
export const fractionForAltitude = ({ lo, hi }: FlightLevel, altitude: number, shift: number): number =>
  lo + (altitude / 100) * (hi - lo) + shift;

export const powerForAltitude = (altitude: number, ftpW: number, level: FlightLevel, shift = 0): number =>
  ftpW * fractionForAltitude(level, clamp(altitude, 0, 100), shift);

export function zoneAt({ zones }: Pick<FlightState, "zones">, x: number): WindZone | null {
  for (const zone of zones) if (x >= zone.x0 && x < zone.x1) return zone;
  return null;
}

/** Speed in m/s at which the plane settles in this wind. */
export const cruiseSpeed = ({ speed }: FlightLevel, wind: WindZone | null): number =>
  speed * (wind?.kind === "head" ? 0.82 : wind ? 1.08 : 1);

const shiftOf = (zone: WindZone | null) =>
  !zone ? 0 : zone.kind === "head" ? flightConstants.headShift : flightConstants.thermalShift;

export const zoneShift = (state: Pick<FlightState, "zones">, x: number): number => shiftOf(zoneAt(state, x));

export function nextRing({ rings, x }: FlightState): FlightRing | null {
  for (const ring of rings) if (ring.state === ringStates.ahead && ring.x > x) return ring;
  return null;
}

/** Watts that bring the glider through a ring, wind included. */
export const ringPower = (state: FlightState, { x, y }: FlightRing): number =>
  powerForAltitude(y, state.cfg.ftpW, state.p, zoneShift(state, x));

/** Multiplier of the points for a ring, 1 to 5. Grows with the number of rings in a row. */
export const ringLevel = (combo: number): number => Math.min(5, 1 + Math.floor(combo / 3));
export const ringPoints = (combo: number, perfect: boolean): number => 100 * ringLevel(combo) + (perfect ? 50 : 0);

export const stormHit = ({ x, y, r }: FlightStorm, atX: number, altitude: number): boolean =>
  (x - atX) ** 2 + (y - altitude) ** 2 < (r + flightConstants.stormMargin) ** 2;

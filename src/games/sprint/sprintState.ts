import { clamp } from "../../core/numbers";
import { interpolateTable } from "../kit/numbers";
import type { GameConfig, GameState } from "../records";
import { sprintConstants, type SprintLevel } from "./sprintLevels";

export interface SprintRacer {
  /** 0 is the rider; also the index in `racers`. */
  id: number;
  isPlayer: boolean;
  /** Where they want to ride: 0 to 3, from the left. */
  lane: number;
  /** Where they are between the lanes. */
  laneY: number;
  /** Metres from the start. */
  x: number;
  v: number;
  /** Watts that drove them in the last step. */
  power: number;
  /** Share of the drag that somebody ahead takes off them. */
  draft: number;
  /** Race time at which they crossed the line; null before that. */
  finishT: number | null;
  form: number;
  /** Seconds from green to the first pedal stroke. */
  react: number;
  /** Share of the distance at which they kick for the line. */
  kickAt: number;
  /** How far the cranks have turned, in radians. */
  crank: number;
  wheel: number;
  /** Seconds before an opponent changes lane again. */
  laneCool: number;
  /** Race time at which the kick began. */
  kickT: number | null;
}

export interface HeatResult {
  /** Ids, the fastest first. */
  order: readonly number[];
  /** Each racer's time in seconds, by id. */
  times: readonly number[];
  /** Points and place are the rider's own. */
  points: number;
  place: number;
}

export type SprintPhase = "lights" | "race" | "between" | "done";

export type SprintTag =
  | "gear"
  | "go"
  | "botKick"
  | "lane"
  | "sling"
  | "laneBlocked"
  | "boost"
  | "blocked"
  | "finish"
  | "overtake"
  | "overtaken"
  | "heatEnd"
  | "end";

export interface SprintState extends GameState<SprintTag> {
  cfg: GameConfig;
  p: SprintLevel;
  seed: number;
  phase: SprintPhase;
  phaseT: number;
  /** Seconds between the fifth light and green. */
  holdT: number;
  heat: number;
  /** Seconds since the lights went green. */
  raceT: number;
  racers: SprintRacer[];
  results: HeatResult[];
  /** The cadence in rpm that the current speed and gear would need on the road. */
  cadence: number;
  /** Share of the power that counts at this cadence. */
  eff: number;
  /** Advice to shift: 1 to a harder gear, −1 to an easier one. */
  shiftHint: -1 | 0 | 1;
  hintWant: -1 | 0 | 1;
  hintT: number;
  /** Seconds for which the boost still lasts. */
  boostT: number;
  boostUsed: boolean;
  /** Charge of the slingshot, 0 to 1. */
  sling: number;
  slingT: number;
  /** Charge that the current slingshot fired with. */
  slingPow: number;
  /** Seconds until the rider may be told again that they are blocked. */
  blockedT: number;
  pSmooth: number;
  draftMeters: number;
  wins: number;
  /** Index of the gear, from 0. */
  gear: number;
  /** Place that the rider knows of, and seconds since they were last told of a change. */
  place: number;
  placeT: number;
  /** Efficiency summed up over time, and the seconds that went into it. */
  effSum: number;
  effN: number;
  /** Number of heats in which the rider used the boost. */
  boosts: number;
}

const { lanes, bikeLengthM, draftReachM, mostDraft, lightEveryS, lights } = sprintConstants;

export const heatDistance = ({ p: { distances }, heat }: SprintState): number =>
  distances[Math.min(heat, distances.length - 1)];

/** How many red lights burn. */
export const startLightCount = ({ phase, phaseT }: SprintState): number =>
  phase === "lights" ? Math.min(lights, Math.floor(phaseT / lightEveryS)) : 0;

/** Who rides next in the same lane, ahead or beside. */
export function racerAhead({ racers }: Pick<SprintState, "racers">, racer: SprintRacer): SprintRacer | null {
  let ahead: SprintRacer | null = null;
  for (const other of racers) {
    if (other === racer || Math.abs(other.laneY - racer.laneY) > 0.5 || gapTo(racer, other) <= -0.9) continue;
    if (!ahead || other.x < ahead.x) ahead = other;
  }
  return ahead;
}

/** Metres from the front wheel to the rear wheel of somebody ahead; `Infinity` without anybody ahead. */
export const gapTo = (racer: SprintRacer, ahead: SprintRacer | null): number =>
  ahead ? ahead.x - racer.x - bikeLengthM : Infinity;
export const gapAhead = (state: Pick<SprintState, "racers">, racer: SprintRacer): number =>
  gapTo(racer, racerAhead(state, racer));

export const draftFraction = (gapM: number): number =>
  gapM >= 0 && gapM <= draftReachM ? mostDraft * (1 - gapM / draftReachM) : 0;

/** Whose slipstream the rider is in. */
export const draftLeader = (state: SprintState): SprintRacer | null =>
  state.racers[0].draft > 0 ? racerAhead(state, state.racers[0]) : null;

export function laneFree({ racers }: Pick<SprintState, "racers">, racer: SprintRacer, lane: number): boolean {
  if (lane < 0 || lane >= lanes) return false;
  for (const other of racers)
    if (other !== racer && Math.abs(other.laneY - lane) < 0.6 && Math.abs(other.x - racer.x) < 2.2) return false;
  return true;
}

const placeKey = ({ finishT, x }: SprintRacer) => (finishT === null ? -x : finishT - 1e6);

/** Place of a racer, from 1. In a tie, the racer in question comes first. */
export function racerPlace({ racers }: Pick<SprintState, "racers">, racer: SprintRacer): number {
  const own = placeKey(racer);
  let place = 1;
  for (const other of racers) if (placeKey(other) < own) place++;
  return place;
}

/** Whom the rider should think of: the next one ahead, or else the next one behind. */
export function nearestRival({ racers }: SprintState): SprintRacer | null {
  const [player] = racers;
  let rival: SprintRacer | null = null;
  for (const other of racers) {
    if (other === player || other.finishT !== null) continue;
    const isCloser =
      !rival ||
      (other.x >= player.x ? rival.x < player.x || other.x < rival.x : rival.x < player.x && other.x > rival.x);
    if (isCloser) rival = other;
  }
  return rival;
}

/** Gap to a rival in seconds; negative when the rider leads. */
export const rivalGapS = ({ x, v }: SprintRacer, rival: SprintRacer): number =>
  (rival.x - x) / Math.max(3, rival.x >= x ? v : rival.v);

/** Ratio of the current gear. The list of ratios may be short or empty. */
export const gearRatio = ({ cfg: { gearRatios }, gear }: Pick<SprintState, "cfg" | "gear">): number =>
  gearRatios[clamp(gear, 0, gearRatios.length - 1)] ?? 2;

/** Index of the gear for the start: easy enough for a standing start, without a shift in the first seconds. */
export function startGearIndex(gearRatios: readonly number[]): number {
  const first = gearRatios.findIndex((ratio) => ratio >= 1.2);
  return first >= 0 ? first : Math.max(0, gearRatios.length - 1);
}

export const cadenceFromSpeed = (speedMs: number, ratio: number, wheelM: number): number =>
  (Math.max(speedMs, 1.2) / (ratio * wheelM)) * 60;

const efficiencies = [
  [0, 0.4],
  [30, 0.55],
  [60, 0.85],
  [80, 1],
  [110, 1],
  [125, 0.9],
  [150, 0.55],
  [190, 0.3],
] as const;
export const cadenceEfficiency = (rpm: number): number => interpolateTable(efficiencies, rpm);

const heatPoints = [100, 60, 35, 15];
/** Points for a place, and 20 more for each second faster than a mean of 10 m/s. */
export const heatPointsFor = (place: number, finishT: number, distanceM: number): number =>
  heatPoints[place - 1] + Math.max(0, Math.round((distanceM / 10 - finishT) * 20));

/** Metres to the right of the middle of the road. */
export const laneOffset = (laneY: number): number => (laneY - 1.5) * 1.5;

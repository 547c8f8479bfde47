import { lerp } from "../../core/easing";
import { clamp } from "../../core/numbers";
import { speedForPower } from "../../core/ridePhysics";
import type { RiderModel } from "../../core/riderModel";
import type { GameConfig, GameState } from "../records";
import { avalancheConstants, streakMilestones, type AvalancheLevel } from "./avalancheLevels";

export const obstacleStates = { ahead: 0, jumped: 1, hit: 2 } as const;

export interface AvalancheObstacle {
  x: number;
  kind: "rock" | "log";
  /** One of `obstacleStates`. */
  state: number;
}

/** Ice stops the avalanche for a while, wind pushes the rider. */
export type AvalancheItem = "freeze" | "wind";

export interface AvalanchePickup {
  x: number;
  kind: "gem" | AvalancheItem;
  /** Whether it hangs in the air, where only a jumping rider reaches it. */
  high: boolean;
  taken: boolean;
}

export type AvalancheTag =
  | "rumble"
  | "hop"
  | "land"
  | "crash"
  | "clear"
  | "perfect"
  | "streak"
  | "gem"
  | "item"
  | "itemBonus"
  | "escape"
  | "caught"
  | "summit"
  | AvalancheItem;

/** Distances are metres along the course, which ends at `length`. */
export interface AvalancheState extends GameState<AvalancheTag> {
  cfg: GameConfig;
  p: AvalancheLevel;
  /** Physics of the rider; the speed of the avalanche is computed with them as well. */
  rider: RiderModel;
  length: number;
  /** Grades in % and altitudes in metres, one for each metre of the course. */
  grades: Float32Array;
  alts: Float32Array;
  x: number;
  v: number;
  /** The front of the avalanche. */
  avX: number;
  avV: number;
  avStarted: boolean;
  /** Seconds since the last jump began, and since it ended. */
  hopT: number;
  landT: number;
  item: AvalancheItem | null;
  /** Seconds for which the avalanche stays frozen, and for which the tail wind goes on. */
  freezeT: number;
  windT: number;
  itemsUsed: number;
  gems: number;
  clears: number;
  crashes: number;
  streak: number;
  bestStreak: number;
  obstacles: AvalancheObstacle[];
  pickups: AvalanchePickup[];
  result: "caught" | "summit" | null;
  /** Seconds since the result was decided. */
  endT: number;
  finishGap: number;
  /** Grade sent to the trainer, in %. */
  grade: number;
  crank: number;
  wheel: number;
  /** Power as a share of FTP, smoothed. */
  effort: number;
  cadence: number;
  bonus: number;
  /** Whether the avalanche has been so close that escaping it earns a bonus. */
  nearArmed: boolean;
}

type Course = Pick<AvalancheState, "grades" | "alts" | "length">;

export function avalancheGradeAt({ grades, length }: Course, x: number): number {
  if (x >= length) return 1;
  const at = clamp(x, 0, length - 1);
  const metre = Math.floor(at);
  return lerp(grades[metre], grades[metre + 1], at - metre);
}

export function avalancheAltitudeAt({ alts, length }: Course, x: number): number {
  if (x < 0) return alts[0] + 0.02 * x;
  if (x >= length) return alts[length] + 0.01 * (x - length);
  const metre = Math.floor(x);
  return lerp(alts[metre], alts[metre + 1], x - metre);
}

/** Metres between the road and the wheels. */
export function hopHeight(hopT: number): number {
  const { hopDurationS, hopApexM } = avalancheConstants;
  if (hopT >= hopDurationS) return 0;
  const share = hopT / hopDurationS;
  return 4 * hopApexM * share * (1 - share);
}

export const avalancheGap = ({ x, avX }: Pick<AvalancheState, "x" | "avX">): number => x - avX;

export function nextObstacle({ obstacles, x }: Pick<AvalancheState, "obstacles" | "x">): AvalancheObstacle | null {
  for (const obstacle of obstacles) if (obstacle.state === obstacleStates.ahead && obstacle.x > x) return obstacle;
  return null;
}

/** Points for clearing an obstacle with a jump that is number `streak` in a row. */
export const clearBonus = (streak: number): number =>
  50 + 25 * streakMilestones.filter((milestone) => streak >= milestone).length;

/** Watts that move a rider up the pass as fast as the avalanche. They grow during the run. */
export const avalanchePower = ({ t, p, cfg }: Pick<AvalancheState, "t" | "p" | "cfg">): number =>
  cfg.ftpW *
  p.avPower *
  (1 + p.avRamp * clamp((t - avalancheConstants.releaseS) / Math.max(30, 0.8 * p.duration), 0, 1));

/** The rider's watts, smoothed. */
export const riddenPower = ({ effort, cfg }: Pick<AvalancheState, "effort" | "cfg">): number =>
  effort * Math.max(50, cfg.ftpW);

/** The speed that the avalanche aims for. It hurries when it is far behind, and eases off right behind the rider. */
export function avalancheSpeed(state: AvalancheState): number {
  const { rider, avX, avStarted, freezeT, result } = state;
  if (!avStarted || freezeT > 0 || result) return 0;
  const speed = speedForPower(rider, avalanchePower(state), avalancheGradeAt(state, Math.max(0, avX)));
  const gap = avalancheGap(state);
  if (gap > 60) return speed * (1 + Math.min(0.35, 0.008 * (gap - 60)));
  return gap < 12 ? 0.96 * speed : speed;
}

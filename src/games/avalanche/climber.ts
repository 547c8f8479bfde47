import type { ScriptedInput } from "../preview/gameScript";
import { avalancheConstants } from "./avalancheLevels";
import { avalancheAction } from "./avalancheRules";
import { avalancheGap, nextObstacle, type AvalancheState } from "./avalancheState";

export interface Climber {
  /** Power as a share of the FTP. */
  power: number;
  /** Seconds before an obstacle at which they jump; undefined if they never jump. */
  jumpS?: number;
  /** Metres to the avalanche below which they use an extra that they picked up. */
  itemGapM?: number;
}

/**
 * Acts for a simulated rider, for tests and pictures: sets power and cadence, and calls `press` for jumps and extras.
 */
export function climb(
  state: AvalancheState,
  input: ScriptedInput,
  { power, jumpS, itemGapM = 0 }: Climber,
  press = (name: "confirm" | "special") => avalancheAction(state, name),
): void {
  input.powerW = power * state.cfg.ftpW;
  input.cadenceRpm = 85;
  const obstacle = nextObstacle(state);
  if (jumpS && obstacle && state.hopT >= avalancheConstants.hopDurationS && obstacle.x - state.x <= jumpS * state.v)
    press("confirm");
  if (state.item && state.avStarted && avalancheGap(state) < itemGapM) press("special");
}

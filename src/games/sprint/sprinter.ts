import { clamp } from "../../core/numbers";
import type { ControllerAction } from "../../core/records";
import type { ScriptedInput } from "../preview/gameScript";
import { sprintAction } from "./sprintRules";
import { gapTo, heatDistance, laneFree, racerAhead, type SprintRacer, type SprintState } from "./sprintState";

export interface SprintStyle {
  /** Power as a share of the FTP. */
  power: number;
  /** When they shift: as soon as their legs feel it, when the display tells them, or never. */
  shifts: "keen" | "told" | "never";
  /** Follows a wheel without haste, and flings past it before the line. */
  drafts?: boolean;
  /** Power from 100 m before the line on, as a share of the FTP. */
  kick?: number;
  /** Metres before the line at which the boost fires. */
  boostAtM?: number;
}

const kickM = 100;

type Press = (name: ControllerAction) => void;

/** Creates a simulated racer for one run, for tests and pictures. `press` is told what they do. */
export function createSprinter({
  power,
  shifts,
  drafts,
  kick = power,
  boostAtM = 0,
}: SprintStyle): (state: SprintState, input: ScriptedInput, press?: Press) => void {
  let waitS = 0;
  let lastT = 0;
  return (state, input, press = (name) => sprintAction(state, name)) => {
    const dt = state.t - lastT;
    lastT = state.t;
    waitS -= dt;
    const leftM = heatDistance(state) - state.racers[0].x;
    input.powerW = state.cfg.ftpW * (leftM < kickM ? kick : drafts && isClose(state) ? 0.7 * power : power);
    input.cadenceRpm = state.phase === "race" ? state.cadence : 0;
    if (state.phase !== "race" || state.racers[0].finishT !== null) return;
    if (waitS <= 0) {
      const gear = clamp(input.gear + shiftOf(state, shifts), 0, state.cfg.gearRatios.length - 1);
      if (gear !== input.gear) waitS = 0.3;
      input.gear = gear;
    }
    if (!state.boostUsed && leftM < boostAtM) press("special");
    if (drafts) steer(state, leftM, press);
  };
}

const isClose = (state: SprintState) => gapTo(state.racers[0], racerAhead(state, state.racers[0])) < 0.8;

function shiftOf({ cadence, shiftHint }: SprintState, shifts: SprintStyle["shifts"]): number {
  if (shifts === "told") return shiftHint;
  return shifts === "never" ? 0 : cadence > 104 ? 1 : cadence < 82 ? -1 : 0;
}

function steer(state: SprintState, leftM: number, press: Press): void {
  const [player] = state.racers;
  if (player.lane !== player.laneY) return;
  const ahead = racerAhead(state, player);
  const gapM = gapTo(player, ahead);
  if (gapM < 9) {
    if (state.sling > 0.2 && leftM < kickM) pass(state, player, press);
  } else if (leftM > kickM) {
    const wheel = state.racers.find(
      (other) => Math.abs(other.lane - player.lane) === 1 && gapTo(player, other) > 0.5 && gapTo(player, other) < 7,
    );
    if (wheel && laneFree(state, player, wheel.lane)) press(wheel.lane < player.lane ? "left" : "right");
  }
}

function pass(state: SprintState, player: SprintRacer, press: Press): void {
  if (laneFree(state, player, player.lane - 1)) press("left");
  else if (laneFree(state, player, player.lane + 1)) press("right");
}

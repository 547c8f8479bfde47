import { clamp } from "../../core/numbers";
import { translate } from "../../i18n/translate";
import { GameRandom } from "../kit/gameRandom";
import { hash01 } from "../kit/numbers";
import { sprintConstants } from "./sprintLevels";
import { gapAhead, gapTo, laneFree, type SprintRacer, type SprintState } from "./sprintState";

/** How an opponent rides a heat. Powers are factors of their own base power. */
export interface SprintBotProfile {
  /** Power in the first seconds, and afterwards. */
  start: number;
  cruise: number;
  /** Share of the distance at which they kick, how hard, and for how many seconds. */
  kickAt: number;
  kick: number;
  holdS: number;
  /** Chance per second of looking for a wheel to follow. */
  drafty: number;
}

/** By racer id. The first stands for the rider, who rides as they like. */
export const botProfiles: readonly SprintBotProfile[] = [
  { start: 1, cruise: 1, kickAt: 1, kick: 1, holdS: 0, drafty: 0 },
  { start: 1.25, cruise: 0.94, kickAt: 0.74, kick: 1.42, holdS: 14, drafty: 0.4 },
  { start: 1.32, cruise: 1.02, kickAt: 0.52, kick: 1.2, holdS: 30, drafty: 0.1 },
  { start: 1.28, cruise: 0.93, kickAt: 0.66, kick: 1.34, holdS: 18, drafty: 0.9 },
];

export const botNames = ["", "Kira", "Mats", "Juno"] as const;
export const racerName = (id: number): string => (id === 0 ? translate("Du") : botNames[id]);

const newRacer = (id: number, crank: number): SprintRacer => ({
  id,
  isPlayer: id === 0,
  lane: 0,
  laneY: 0,
  x: 0,
  v: 0,
  power: 0,
  draft: 0,
  finishT: null,
  form: 1,
  react: 0,
  kickAt: 1,
  crank,
  wheel: 0,
  laneCool: 0,
  kickT: null,
});

/** Creates the racers of the current heat, in their lanes. */
export function createRacers({ seed, heat, p: { spread } }: Pick<SprintState, "seed" | "heat" | "p">): SprintRacer[] {
  const random = new GameRandom(seed + 101 * heat);
  const ownLane = random.int(0, sprintConstants.lanes - 1);
  const racers = [newRacer(0, random.range(0, 6))];
  for (let id = 1; id < botProfiles.length; id++) {
    const [form, react] = [1 + random.range(-spread, spread), random.range(0.15, 0.45)];
    const kickAt = botProfiles[id].kickAt + random.range(-0.06, 0.06);
    racers.push({ ...newRacer(id, random.range(0, 6)), form, react, kickAt });
  }
  for (const racer of racers)
    racer.lane = racer.laneY = racer.isPlayer ? ownLane : racer.id <= ownLane ? racer.id - 1 : racer.id;
  return racers;
}

/** Returns the watts that an opponent pedals now, and adds an event when their kick begins. */
export function botPowerW(state: SprintState, bot: SprintRacer, distanceM: number): number {
  const { raceT, cfg, p } = state;
  if (raceT < bot.react) return 0;
  if (bot.kickT === null && bot.x / distanceM > bot.kickAt) {
    bot.kickT = raceT;
    state.events.push({ kind: "info", tag: "botKick", x: bot.x, y: bot.laneY, vibrateMs: 0, value: bot.id });
  }
  return cfg.ftpW * p.botPower * bot.form * Math.min(1, (raceT - bot.react) / 1.5) * effort(bot, raceT);
}

function effort({ id, kickT }: SprintRacer, raceT: number): number {
  const { start, cruise, kick, holdS } = botProfiles[id];
  if (kickT === null) return raceT < 6 ? start : cruise;
  return cruise + (kick - cruise) * clamp(1 - (raceT - kickT - holdS) / 4, 0, 1);
}

/** Opponents pull out when they are stuck, and look for a wheel to follow until they go for the line. */
export function steerBot(state: SprintState, bot: SprintRacer, distanceM: number): void {
  if (bot.laneCool > 0) return;
  const gapM = gapAhead(state, bot);
  const progress = bot.x / distanceM;
  if (gapM < 1.6 && progress > 0.35) pullOut(state, bot);
  else if (
    gapM > sprintConstants.draftReachM &&
    progress < bot.kickAt - 0.1 &&
    hash01(bot.id * 7.3 + Math.floor(state.raceT)) < botProfiles[bot.id].drafty
  )
    seekWheel(state, bot);
}

function pullOut(state: SprintState, bot: SprintRacer): void {
  const side = laneFree(state, bot, bot.lane - 1) ? -1 : laneFree(state, bot, bot.lane + 1) ? 1 : 0;
  if (side !== 0) changeLane(bot, bot.lane + side, 1.2);
}

function seekWheel(state: SprintState, bot: SprintRacer): void {
  for (const other of state.racers) {
    const gapM = gapTo(bot, other);
    if (gapM <= 1 || gapM >= 6 || Math.abs(other.lane - bot.lane) !== 1 || !laneFree(state, bot, other.lane)) continue;
    changeLane(bot, other.lane, 2);
    return;
  }
}

function changeLane(bot: SprintRacer, lane: number, coolS: number): void {
  bot.lane = lane;
  bot.laneCool = coolS;
}

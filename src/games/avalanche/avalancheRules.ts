import { approach } from "../../core/easing";
import { clamp, finiteOr, roundTo } from "../../core/numbers";
import type { ControllerAction } from "../../core/records";
import { integrateSpeed } from "../../core/ridePhysics";
import { moveToward } from "../kit/numbers";
import type { GameConfig, GameEvent, GameInput, GameLogic } from "../records";
import { avalancheConstants, avalancheLevels, streakMilestones } from "./avalancheLevels";
import {
  avalancheGap,
  avalancheGradeAt,
  avalancheSpeed,
  clearBonus,
  hopHeight,
  obstacleStates,
  type AvalancheItem,
  type AvalancheObstacle,
  type AvalanchePickup,
  type AvalancheState,
  type AvalancheTag,
} from "./avalancheState";
import { avalancheAltitudes, avalancheCourseLength, avalancheGradeProfile, avalancheThings } from "./course";

const {
  releaseS,
  hopDurationS,
  perfectHopS,
  perfectToleranceS,
  clearHeightM,
  highGemM,
  freezeDurationS,
  tailwindDurationS,
  tailwindMs,
  tailwindReliefPct,
  wheelRadiusM,
  crashSpeedShare,
  nearMissArmM,
  nearMissReleaseM,
} = avalancheConstants;
const extraBonus = 100;

export function createAvalanche(cfg: GameConfig): AvalancheState {
  const p = avalancheLevels[cfg.difficulty];
  const rider = { massKg: cfg.massKg, cdaM2: 0.38, crr: 0.005, drivetrainEff: 0.975, posture: "upright" };
  const grades = avalancheGradeProfile(p, cfg);
  const length = avalancheCourseLength(grades, rider, cfg.ftpW, p.duration);
  return {
    t: 0,
    over: false,
    score: 0,
    events: [],
    cfg,
    p,
    rider,
    length,
    grades,
    alts: avalancheAltitudes(grades, length),
    ...avalancheThings(length, p, cfg.seed),
    x: 0,
    v: 0,
    avX: -p.startGap,
    avV: 0,
    avStarted: false,
    hopT: hopDurationS,
    landT: 9,
    item: null,
    freezeT: 0,
    windT: 0,
    itemsUsed: 0,
    gems: 0,
    clears: 0,
    crashes: 0,
    streak: 0,
    bestStreak: 0,
    result: null,
    endT: 0,
    finishGap: 0,
    grade: grades[0],
    crank: 0,
    wheel: 0,
    effort: 0,
    cadence: 0,
    bonus: 0,
    nearArmed: false,
  };
}

export function stepAvalanche(state: AvalancheState, input: GameInput, dt: number): void {
  if (state.over) return;
  state.t += dt;
  if (state.result) {
    stepAvalancheEnd(state, dt);
    return;
  }
  const fromX = state.x;
  const grade = avalancheGradeAt(state, fromX);
  ride(state, input, grade, dt);
  runClocks(state, dt);
  chase(state, dt);
  const height = hopHeight(state.hopT);
  for (const obstacle of state.obstacles) {
    if (obstacle.state === obstacleStates.ahead && passed(state, obstacle.x, fromX))
      meetObstacle(state, obstacle, height);
  }
  for (const pickup of state.pickups) if (!pickup.taken) meetPickup(state, pickup, fromX, height);
  payEscape(state);
  const felt = clamp(grade - (state.windT > 0 ? tailwindReliefPct : 0), state.cfg.minGradePct, state.cfg.maxGradePct);
  state.grade = moveToward(state.grade, felt, 1.5, dt);
  updateAvalancheScore(state);
  endRun(state);
}

const passed = ({ x }: AvalancheState, at: number, fromX: number) => fromX - 0.01 <= at && at <= x;

function feelEffort(state: AvalancheState, { powerW }: GameInput, dt: number): void {
  state.effort = approach(state.effort, finiteOr(powerW, 0) / Math.max(50, state.cfg.ftpW), dt, 0.8);
}

function ride(state: AvalancheState, input: GameInput, grade: number, dt: number): void {
  state.v = integrateSpeed(state.rider, state.v, input.powerW, grade, dt, state.windT > 0 ? tailwindMs : 0);
  state.x += state.v * dt;
  state.cadence = approach(state.cadence, finiteOr(input.cadenceRpm, 0), dt, 0.4);
  feelEffort(state, input, dt);
  state.crank += (state.cadence / 60) * 2 * Math.PI * dt;
  state.wheel += (state.v / wheelRadiusM) * dt;
}

function runClocks(state: AvalancheState, dt: number): void {
  const flying = state.hopT < hopDurationS;
  state.hopT += dt;
  if (flying && state.hopT >= hopDurationS) {
    state.landT = 0;
    tellAtRider(state, "info", "land", 30);
  }
  state.landT += dt;
  state.freezeT = Math.max(0, state.freezeT - dt);
  state.windT = Math.max(0, state.windT - dt);
}

function chase(state: AvalancheState, dt: number): void {
  if (!state.avStarted && state.t > releaseS) {
    state.avStarted = true;
    tell(state, "bad", "rumble", state.avX, 0, 400);
  }
  state.avV = moveToward(state.avV, avalancheSpeed(state), 2.5, dt);
  state.avX += state.avV * dt;
}

function meetObstacle(state: AvalancheState, obstacle: AvalancheObstacle, height: number): void {
  if (height <= clearHeightM) {
    obstacle.state = obstacleStates.hit;
    state.crashes++;
    state.streak = 0;
    state.v *= crashSpeedShare;
    tell(state, "bad", "crash", obstacle.x, 0, 320);
    return;
  }
  obstacle.state = obstacleStates.jumped;
  state.clears++;
  state.streak++;
  state.bestStreak = Math.max(state.bestStreak, state.streak);
  const perfect = Math.abs(state.hopT - perfectHopS) <= perfectToleranceS;
  const points = clearBonus(state.streak) + (perfect ? 25 : 0);
  state.bonus += points;
  tell(state, perfect ? "great" : "good", perfect ? "perfect" : "clear", obstacle.x, height, 40, points);
  if (streakMilestones.includes(state.streak)) tell(state, "great", "streak", obstacle.x, height, 90, state.streak);
}

function meetPickup(state: AvalancheState, pickup: AvalanchePickup, fromX: number, height: number): void {
  const { x, kind, high } = pickup;
  if (passed(state, x, fromX) && (!high || height >= highGemM)) {
    pickup.taken = true;
    if (kind === "gem") {
      state.gems++;
      tell(state, "pickup", "gem", x, high ? 1.6 : 0.6, 0);
    } else takeItem(state, kind, x);
  } else if (high && x < state.x - 1) pickup.taken = true;
}

function takeItem(state: AvalancheState, kind: AvalancheItem, x: number): void {
  if (state.item) {
    state.bonus += extraBonus;
    tell(state, "pickup", "itemBonus", x, 0.8, 40, extraBonus);
  } else {
    state.item = kind;
    tell(state, "pickup", "item", x, 0.8, 80);
  }
}

function payEscape(state: AvalancheState): void {
  if (!state.avStarted) return;
  const gap = avalancheGap(state);
  if (gap > 0 && gap < nearMissArmM) state.nearArmed = true;
  else if (state.nearArmed && gap > nearMissReleaseM) {
    state.nearArmed = false;
    state.bonus += extraBonus;
    tellAtRider(state, "great", "escape", 120, extraBonus);
  }
}

export function updateAvalancheScore(state: AvalancheState): void {
  state.score = Math.floor(clamp(state.x, 0, state.length)) + 20 * state.gems + state.bonus;
}

function endRun(state: AvalancheState): void {
  const gap = avalancheGap(state);
  if (gap <= 0) {
    state.result = "caught";
    state.avX = state.x;
    state.v = state.streak = 0;
    tellAtRider(state, "bad", "caught", 700);
  } else if (state.x >= state.length) {
    state.result = "summit";
    state.finishGap = gap;
    state.bonus += 1000 + Math.round(5 * gap);
    updateAvalancheScore(state);
    tellAtRider(state, "great", "summit", 500, Math.round(gap));
  }
}

/** The rider rolls out on the summit while the avalanche comes to rest. Whoever was caught stays where they are. */
export function stepAvalancheEnd(state: AvalancheState, dt: number): void {
  state.endT += dt;
  state.hopT += dt;
  state.landT += dt;
  if (state.result === "summit") {
    state.v = moveToward(state.v, 0, 2.2, dt);
    state.x += state.v * dt;
    state.wheel += (state.v / wheelRadiusM) * dt;
    state.crank += (state.v / 6) * 2 * Math.PI * dt;
    state.avV = moveToward(state.avV, 0, 6, dt);
    state.avX += state.avV * dt;
    state.grade = moveToward(state.grade, 0, 3, dt);
  }
  state.over = state.endT >= (state.result === "summit" ? 2.6 : 1.5);
}

export function avalancheAction(state: AvalancheState, name: ControllerAction): void {
  if (state.over || state.result) return;
  if ((name === "confirm" || name === "up") && state.hopT >= hopDurationS) {
    state.hopT = 0;
    tellAtRider(state, "info", "hop", 0);
  }
  if (name === "special" && state.item) useItem(state, state.item);
}

function useItem(state: AvalancheState, item: AvalancheItem): void {
  if (item === "freeze") state.freezeT = freezeDurationS;
  else state.windT = tailwindDurationS;
  state.itemsUsed++;
  state.item = null;
  tellAtRider(state, "power", item, 150);
}

function tell(
  state: AvalancheState,
  kind: GameEvent["kind"],
  tag: AvalancheTag,
  x: number,
  y: number,
  vibrateMs: number,
  value?: number,
): void {
  state.events.push({ kind, tag, x, y, vibrateMs, value });
}

const tellAtRider = (
  state: AvalancheState,
  kind: GameEvent["kind"],
  tag: AvalancheTag,
  vibrateMs: number,
  value?: number,
) => tell(state, kind, tag, state.x, 0, vibrateMs, value);

export const avalancheLogic: GameLogic<AvalancheState> = {
  create: createAvalanche,
  step: stepAvalanche,
  wait: feelEffort,
  action: avalancheAction,
  target: ({ grade }) => ({ kind: "ride", gradePct: roundTo(grade, 0.1) }),
};

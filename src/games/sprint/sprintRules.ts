import { approach } from "../../core/easing";
import { finiteOr, roundTo } from "../../core/numbers";
import type { ControllerAction } from "../../core/records";
import { integrateSpeed } from "../../core/ridePhysics";
import { rollingResistance, type RiderModel } from "../../core/riderModel";
import { GameRandom } from "../kit/gameRandom";
import { moveToward } from "../kit/numbers";
import type { GameConfig, GameEvent, GameInput, GameLogic } from "../records";
import { botPowerW, createRacers, steerBot } from "./opponents";
import { sprintConstants, sprintDifficulties } from "./sprintLevels";
import {
  cadenceEfficiency,
  cadenceFromSpeed,
  draftFraction,
  gapTo,
  gearRatio,
  heatDistance,
  heatPointsFor,
  laneFree,
  racerAhead,
  racerPlace,
  startGearIndex,
  type SprintRacer,
  type SprintState,
  type SprintTag,
} from "./sprintState";

const {
  lanes,
  bikeLengthM,
  mostDraft,
  lightEveryS,
  lights,
  betweenS,
  boostS,
  boostFactor,
  slingChargeS,
  slingS,
  slingPower,
  slingDrainPerS,
  longestHeatS,
} = sprintConstants;
const fullTurn = 2 * Math.PI;
const wheelRadiusM = 0.34;

export function createSprint(cfg: GameConfig): SprintState {
  const state: SprintState = {
    t: 0,
    over: false,
    score: 0,
    events: [],
    cfg,
    p: sprintDifficulties[cfg.difficulty],
    seed: cfg.seed >>> 0,
    phase: "lights",
    phaseT: 0,
    holdT: 0,
    heat: 0,
    raceT: 0,
    racers: [],
    results: [],
    cadence: 0,
    eff: 1,
    shiftHint: 0,
    hintWant: 0,
    hintT: 0,
    boostT: 0,
    boostUsed: false,
    sling: 0,
    slingT: 0,
    slingPow: 0,
    blockedT: 0,
    pSmooth: 0,
    draftMeters: 0,
    wins: 0,
    gear: 9,
    place: 1,
    placeT: 0,
    effSum: 0,
    effN: 0,
    boosts: 0,
  };
  startHeat(state);
  return state;
}

function startHeat(state: SprintState): void {
  enter(state, "lights");
  state.holdT = new GameRandom(state.seed + 7 * state.heat).range(0.3, 1);
  state.raceT = state.boostT = state.sling = state.slingT = state.hintT = state.placeT = 0;
  state.shiftHint = state.hintWant = 0;
  state.boostUsed = false;
  state.place = 1;
  state.racers = createRacers(state);
  tell(state, "info", "gear", 0, startGearIndex(state.cfg.gearRatios));
}

function enter(state: SprintState, phase: SprintState["phase"]): void {
  state.phase = phase;
  state.phaseT = 0;
}

export function stepSprint(state: SprintState, { powerW, cadenceRpm, gear }: GameInput, dt: number): void {
  if (state.over) return;
  const power = finiteOr(powerW, 0);
  state.t += dt;
  state.phaseT += dt;
  state.pSmooth = approach(state.pSmooth, power, dt, 0.4);
  state.gear = gear;
  state.racers[0].crank += (finiteOr(cadenceRpm, 0) / 60) * fullTurn * dt;
  if (state.phase === "lights") waitForGreen(state, dt);
  else if (state.phase === "race") race(state, power, dt);
  else rollOut(state, dt);
}

function waitForGreen(state: SprintState, dt: number): void {
  turnOpponents(state, 3 * dt);
  state.cadence = state.shiftHint = 0;
  state.eff = cadenceEfficiency(cadenceFromSpeed(0, gearRatio(state), state.cfg.wheelM));
  if (state.phaseT < lights * lightEveryS + state.holdT) return;
  enter(state, "race");
  tell(state, "info", "go", 200);
}

function turnOpponents({ racers }: SprintState, angle: number): void {
  for (const racer of racers) if (!racer.isPlayer) racer.crank += angle;
}

function race(state: SprintState, powerW: number, dt: number): void {
  state.raceT += dt;
  state.boostT = Math.max(0, state.boostT - dt);
  state.slingT = Math.max(0, state.slingT - dt);
  state.blockedT = Math.max(0, state.blockedT - dt);
  const distanceM = heatDistance(state);
  for (const racer of state.racers) moveRacer(state, racer, powerW, distanceM, dt);
  watchPlace(state, dt);
  if (isHeatOver(state)) endHeat(state, distanceM);
}

function moveRacer(state: SprintState, racer: SprintRacer, powerW: number, distanceM: number, dt: number): void {
  racer.laneCool = Math.max(0, racer.laneCool - dt);
  racer.laneY = moveToward(racer.laneY, racer.lane, 3.2, dt);
  const ahead = racerAhead(state, racer);
  racer.draft = racer.finishT === null ? draftFraction(gapTo(racer, ahead)) : 0;
  racer.power = racer.isPlayer ? ridePlayer(state, racer, powerW, dt) : rideBot(state, racer, distanceM, dt);
  racer.v = integrateSpeed(modelOf(state, racer), racer.v, racer.power, 0, dt);
  const before = racer.x;
  racer.x = roomToMove(state, racer, ahead, before + racer.v * dt);
  racer.wheel += (racer.v / wheelRadiusM) * dt;
  if (racer.finishT !== null || racer.x < distanceM) return;
  racer.finishT = state.raceT - (racer.x - distanceM) / Math.max(0.1, racer.v);
  if (racer.isPlayer) tellOf(state, racer, "info", "finish", 0);
}

const model: RiderModel = {
  massKg: 0,
  cdaM2: 0,
  crr: rollingResistance.asphalt,
  drivetrainEff: 0.975,
  posture: "fixed",
};

/**
 * Physics of a racer. All weigh the same, so that legs decide. One record serves everybody: it is filled hundreds of
 * times a second.
 */
function modelOf({ cfg: { massKg } }: SprintState, { draft }: SprintRacer): RiderModel {
  model.massKg = massKg;
  model.cdaM2 = 0.3 * (1 - draft);
  return model;
}

/** Returns the power that drives the rider. */
function ridePlayer(state: SprintState, player: SprintRacer, powerW: number, dt: number): number {
  state.cadence = cadenceFromSpeed(player.v, gearRatio(state), state.cfg.wheelM);
  state.eff = cadenceEfficiency(state.cadence);
  updateShiftHint(state, dt);
  const isRacing = player.finishT === null;
  if (isRacing && state.raceT > 3) {
    state.effSum += state.eff * dt;
    state.effN += dt;
  }
  if (isRacing && player.draft > 0.05) {
    state.draftMeters += player.v * dt;
    state.sling = Math.min(1, state.sling + (dt * player.draft) / mostDraft / slingChargeS);
  } else {
    state.sling = Math.max(0, state.sling - slingDrainPerS * dt);
  }
  return (
    powerW *
    state.eff *
    (state.boostT > 0 ? boostFactor : 1) *
    (1 + (slingPower * state.slingPow * state.slingT) / slingS)
  );
}

function rideBot(state: SprintState, bot: SprintRacer, distanceM: number, dt: number): number {
  steerBot(state, bot, distanceM);
  bot.crank += (bot.v / (2.6 * state.cfg.wheelM)) * fullTurn * dt;
  return bot.finishT === null ? botPowerW(state, bot, distanceM) : 0.4 * state.cfg.ftpW;
}

/** Returns how far a racer gets. Nobody rides through the wheel in front of them. */
function roomToMove(state: SprintState, racer: SprintRacer, ahead: SprintRacer | null, wantedM: number): number {
  if (!ahead || ahead.x <= racer.x || Math.abs(ahead.laneY - racer.laneY) >= 0.5) return wantedM;
  const lastM = Math.max(racer.x, ahead.x - bikeLengthM - 0.15);
  if (wantedM <= lastM) return wantedM;
  racer.v = Math.min(racer.v, ahead.v);
  if (racer.isPlayer && state.blockedT <= 0) {
    state.blockedT = 1.2;
    tellOf(state, racer, "bad", "blocked", 120);
  }
  return lastM;
}

/**
 * Updates the advice to shift. It comes only once it has been true for a while, and then holds a little longer than it
 * must.
 */
function updateShiftHint(state: SprintState, dt: number): void {
  const { cadence, shiftHint, gear, raceT } = state;
  const wantsHarder = cadence > (shiftHint === 1 ? 108 : 115);
  const wantsEasier = raceT > 4 && gear > 0 && cadence < (shiftHint === -1 ? 75 : 65);
  const want = wantsHarder ? 1 : wantsEasier ? -1 : 0;
  state.hintT = want === state.hintWant ? state.hintT + dt : 0;
  state.hintWant = want;
  state.shiftHint = want === shiftHint || state.hintT >= 3 ? want : 0;
}

function watchPlace(state: SprintState, dt: number): void {
  const [player] = state.racers;
  state.placeT += dt;
  if (player.finishT !== null) return;
  const place = racerPlace(state, player);
  if (place === state.place || (state.raceT >= 3 && state.placeT <= 0.6)) return;
  if (state.raceT >= 3) {
    const isBetter = place < state.place;
    tellOf(state, player, isBetter ? "good" : "info", isBetter ? "overtake" : "overtaken", isBetter ? 60 : 0, place);
    state.placeT = 0;
  }
  state.place = place;
}

function isHeatOver({ racers, raceT }: SprintState): boolean {
  let lastT = 0;
  for (const { finishT } of racers) lastT = Math.max(lastT, finishT ?? Infinity);
  return raceT >= lastT + 0.8 || raceT >= (racers[0].finishT ?? Infinity) + 4 || raceT > longestHeatS;
}

function endHeat(state: SprintState, distanceM: number): void {
  const { racers, raceT } = state;
  const times = racers.map((racer) => (racer.finishT ??= raceT + (distanceM - racer.x) / Math.max(1, racer.v)));
  // Sorting keeps the order of equal times: the rider wins a dead heat.
  const order = racers.map(({ id }) => id).sort((a, b) => times[a] - times[b]);
  const place = 1 + order.indexOf(0);
  const points = heatPointsFor(place, times[0], distanceM);
  state.score += points;
  if (place === 1) state.wins++;
  state.results.push({ order, times, points, place });
  tell(state, place === 1 ? "great" : place === 2 ? "good" : "info", "heatEnd", place === 1 ? 400 : 150, place);
  enter(state, "between");
}

function rollOut(state: SprintState, dt: number): void {
  for (const racer of state.racers) {
    racer.v = moveToward(racer.v, 0, 3, dt);
    racer.x += racer.v * dt;
    racer.wheel += (racer.v / wheelRadiusM) * dt;
    if (!racer.isPlayer) racer.crank += (racer.v / 3) * dt;
  }
  if (state.phaseT < betweenS) return;
  state.heat++;
  if (state.heat < state.p.distances.length) {
    startHeat(state);
    return;
  }
  enter(state, "done");
  state.over = true;
  tell(state, "info", "end", 0);
}

const laneMoves: Readonly<Partial<Record<ControllerAction, -1 | 1>>> = { left: -1, up: -1, right: 1, down: 1 };

export function sprintAction(state: SprintState, name: ControllerAction): void {
  if (state.over || state.phase !== "race" || state.racers[0].finishT !== null) return;
  const side = laneMoves[name];
  if (side) changeLane(state, state.racers[0], side);
  else if (name === "special" && !state.boostUsed) boost(state);
}

/** Moves the rider to the next lane. Out of a slipstream, this flings them forward. */
function changeLane(state: SprintState, player: SprintRacer, side: -1 | 1): void {
  const lane = player.lane + side;
  if (lane < 0 || lane >= lanes) return;
  if (!laneFree(state, player, lane)) {
    tellOf(state, player, "bad", "laneBlocked", 150);
    return;
  }
  player.lane = lane;
  state.events.push({ kind: "info", tag: "lane", x: player.x, y: lane, vibrateMs: 0 });
  if (player.draft <= 0.04 || state.sling <= 0.2) return;
  state.slingPow = state.sling;
  state.slingT = slingS;
  state.sling = 0;
  tellOf(state, player, "power", "sling", 80, state.slingPow);
}

function boost(state: SprintState): void {
  state.boostUsed = true;
  state.boostT = boostS;
  state.boosts++;
  tellOf(state, state.racers[0], "power", "boost", 120);
}

function tell(state: SprintState, kind: GameEvent["kind"], tag: SprintTag, vibrateMs: number, value?: number): void {
  state.events.push({ kind, tag, x: 0, y: 0, vibrateMs, value });
}

function tellOf(
  state: SprintState,
  { x, laneY }: SprintRacer,
  kind: GameEvent["kind"],
  tag: SprintTag,
  vibrateMs: number,
  value?: number,
): void {
  state.events.push({ kind, tag, x, y: laneY, vibrateMs, value });
}

/** The slipstream is a tail wind for the trainer. */
function windMs({ phase, racers: [{ draft, v }] }: SprintState): number {
  return phase === "race" ? roundTo(-draft * v * 1.2, 0.5) : 0;
}

export const sprintLogic: GameLogic<SprintState> = {
  create: createSprint,
  step: stepSprint,
  action: sprintAction,
  target: (state) => ({ kind: "ride", gradePct: 0, windMs: windMs(state) }),
};

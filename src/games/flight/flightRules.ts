import { approach } from "../../core/easing";
import { clamp, finiteOr, roundTo } from "../../core/numbers";
import type { ControllerAction } from "../../core/records";
import { moveToward } from "../kit/numbers";
import type { GameConfig, GameEvent, GameInput, GameLogic } from "../records";
import { extendCourse } from "./course";
import { flightConstants, flightLevels } from "./flightLevels";
import {
  altitudeForPower,
  cruiseSpeed,
  powerForAltitude,
  riderFtpW,
  ringLevel,
  ringPoints,
  ringStates,
  stormHit,
  zoneAt,
  zoneShift,
  type FlightRing,
  type FlightState,
  type FlightTag,
} from "./flightState";

const startAltitude = 40;
const courseAheadM = 600;
const [lowest, highest] = [-4, 104];

export function createFlight(cfg: GameConfig): FlightState {
  const p = flightLevels[cfg.difficulty];
  const state: FlightState = {
    t: 0,
    over: false,
    score: 0,
    events: [],
    cfg,
    p,
    seed: cfg.seed >>> 0,
    x: 0,
    alt: startAltitude,
    vy: 0,
    pSmooth: powerForAltitude(startAltitude, cfg.ftpW, p),
    targetAlt: startAltitude,
    speed: p.speed,
    nudge: 0,
    shift: 0,
    crank: 0,
    rings: [],
    storms: [],
    zones: [],
    genX: 60,
    lastRingY: startAltitude,
    lastShift: 0,
    seriesLeft: 0,
    combo: 0,
    bestCombo: 0,
    ringsHit: 0,
    ringsPassed: 0,
    perfects: 0,
    missLow: 0,
    missHigh: 0,
    crashes: 0,
    zaps: 0,
    shields: 0,
    shieldT: 0,
    invulnT: 0,
    grade: 0,
    gradeGoal: flightConstants.baseGradePct,
    zone: null,
  };
  extendCourse(state, courseAheadM);
  return state;
}

export function stepFlight(state: FlightState, input: GameInput, dt: number): void {
  if (state.over) return;
  state.t += dt;
  fly(state, input, dt);
  extendCourse(state, state.x + courseAheadM);
  state.shieldT = Math.max(0, state.shieldT - dt);
  state.invulnT = Math.max(0, state.invulnT - dt);
  for (const ring of state.rings) if (ring.state === ringStates.ahead && ring.x <= state.x) passRing(state, ring);
  meetStorms(state);
  steerTrainer(state, dt);
  if (state.t < state.p.duration) return;
  state.over = true;
  tellAtGlider(state, "info", "end", 200);
}

function fly(state: FlightState, { powerW, cadenceRpm, held }: GameInput, dt: number): void {
  const { p } = state;
  state.pSmooth = approach(state.pSmooth, finiteOr(powerW, 0), dt, 0.45);
  state.crank += (finiteOr(cadenceRpm, 0) / 60) * 2 * Math.PI * dt;
  state.zone = zoneAt(state, state.x);
  state.shift = moveToward(state.shift, zoneShift(state, state.x), 0.15, dt);
  state.nudge = moveToward(state.nudge, (held.has("up") ? 1 : 0) - (held.has("down") ? 1 : 0), 5, dt);
  const fraction = state.pSmooth / riderFtpW(state) - state.shift;
  state.targetAlt = clamp(altitudeForPower(fraction, p) + flightConstants.dodge * state.nudge, lowest, highest);
  state.vy = moveToward(state.vy, clamp((state.targetAlt - state.alt) * 1.9, -42, 42), 120, dt);
  state.alt = clamp(state.alt + state.vy * dt, lowest, highest);
  state.speed = moveToward(state.speed, cruiseSpeed(p, state.zone), 6, dt);
  state.x += state.speed * dt;
}

function passRing(state: FlightState, ring: FlightRing): void {
  state.ringsPassed++;
  const off = Math.abs(state.alt - ring.y);
  if (off > ring.r) missRing(state, ring);
  else hitRing(state, ring, off <= 0.3 * ring.r);
}

function hitRing(state: FlightState, ring: FlightRing, perfect: boolean): void {
  const levelBefore = ringLevel(state.combo);
  ring.state = ringStates.hit;
  ring.perfect = perfect;
  state.combo++;
  state.bestCombo = Math.max(state.bestCombo, state.combo);
  state.ringsHit++;
  if (perfect) state.perfects++;
  const points = ringPoints(state.combo, perfect);
  state.score += points;
  tell(state, perfect ? "great" : "good", "ring", ring.x, ring.y, perfect ? 90 : 50, points);
  const level = ringLevel(state.combo);
  if (level > levelBefore) tellAtGlider(state, "info", "level", 0, level);
  if (state.combo % 5 !== 0 || state.shields >= flightConstants.mostShields) return;
  state.shields++;
  tellAtGlider(state, "pickup", "shield", 0);
}

function missRing(state: FlightState, ring: FlightRing): void {
  ring.state = ringStates.missed;
  const below = state.alt < ring.y;
  if (below) state.missLow++;
  else state.missHigh++;
  const hurts = state.combo >= 3;
  tell(state, hurts ? "bad" : "info", "miss", ring.x, ring.y, hurts ? 120 : 0, below ? -1 : 1);
  state.combo = 0;
}

function meetStorms(state: FlightState): void {
  for (const storm of state.storms) {
    if (storm.hit || !stormHit(storm, state.x, state.alt)) continue;
    storm.hit = true;
    if (state.shieldT > 0) {
      state.score += 50;
      state.zaps++;
      tell(state, "great", "zap", storm.x, storm.y, 60, 50);
    } else if (state.invulnT <= 0) {
      state.crashes++;
      state.combo = 0;
      state.score = Math.max(0, state.score - flightConstants.crashPenalty);
      state.invulnT = flightConstants.graceS;
      tellAtGlider(state, "bad", "crash", 350, -flightConstants.crashPenalty);
    }
  }
}

function steerTrainer(state: FlightState, dt: number): void {
  const { baseGradePct, thermalGradePct, gradeRatePctS } = flightConstants;
  const wind = state.zone?.kind;
  const added = wind === "head" ? state.p.headGrade : wind === "thermal" ? thermalGradePct : 0;
  state.gradeGoal = clamp(baseGradePct + added, state.cfg.minGradePct, state.cfg.maxGradePct);
  state.grade = moveToward(state.grade, state.gradeGoal, gradeRatePctS, dt);
}

function tell(
  state: FlightState,
  kind: GameEvent["kind"],
  tag: FlightTag,
  x: number,
  y: number,
  vibrateMs: number,
  value?: number,
): void {
  state.events.push({ kind, tag, x, y, vibrateMs, value });
}

const tellAtGlider = (state: FlightState, kind: GameEvent["kind"], tag: FlightTag, vibrateMs: number, value?: number) =>
  tell(state, kind, tag, state.x, state.alt, vibrateMs, value);

/** Raises a shield when its button is pressed. It clears the storms that the glider meets. */
export function flightAction(state: FlightState, name: ControllerAction): void {
  if (state.over || name !== "special" || state.shields < 1 || state.shieldT > 0) return;
  state.shields--;
  state.shieldT = flightConstants.shieldS;
  tellAtGlider(state, "power", "shieldOn", 80);
}

export const flightLogic: GameLogic<FlightState> = {
  create: createFlight,
  step: stepFlight,
  action: flightAction,
  target: ({ grade }) => ({ kind: "ride", gradePct: roundTo(grade, 0.1) }),
};

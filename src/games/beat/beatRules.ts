import { approach } from "../../core/easing";
import { clamp, finiteOr, roundTo } from "../../core/numbers";
import type { ControllerButton } from "../../core/records";
import { moveToward } from "../kit/numbers";
import type { GameConfig, GameEvent, GameInput, GameLogic } from "../records";
import { beatConstants, beatFeverButtons, beatLaneButtons, beatLevels } from "./beatLevels";
import {
  bandCentreAt,
  comboMultiplier,
  hitPoints,
  noteResults,
  sectionAt,
  type BeatState,
  type BeatTag,
} from "./beatState";
import { buildBeatChart, buildBeatSections } from "./chart";

const { judgingDelayS, hitWindowS, perfectWindowS, feverS, gradeRatePctS, proudCombo } = beatConstants;
const betweenLanes = 1.5;

const withinLimits = (gradePct: number, { minGradePct, maxGradePct }: GameConfig) =>
  clamp(gradePct, minGradePct, maxGradePct);

export function createBeat(cfg: GameConfig): BeatState {
  const p = beatLevels[cfg.difficulty];
  const sections = buildBeatSections(p, cfg.seed);
  const [{ center, grade }] = sections;
  return {
    t: 0,
    over: false,
    score: 0,
    events: [],
    cfg,
    p,
    notes: buildBeatChart(p, cfg.seed),
    first: 0,
    sections,
    cad: center,
    bandC: center,
    inBand: true,
    bandTime: 0,
    combo: 0,
    bestCombo: 0,
    perfect: 0,
    good: 0,
    miss: 0,
    fever: 0,
    feverT: 0,
    feverUses: 0,
    feverIdle: 0,
    lanePress: [9, 9, 9, 9],
    grade: withinLimits(grade, cfg),
    roll: 0,
    hits: 0,
    offSum: 0,
  };
}

/** Song time by which presses are judged, a little in the past: hands answer what the ears heard a moment ago. */
export const judgedTime = ({ t }: BeatState): number => t - judgingDelayS;

export function stepBeat(state: BeatState, { cadenceRpm }: GameInput, dt: number): void {
  if (state.over) return;
  const { p, cfg, lanePress } = state;
  state.t += dt;
  const cadence = finiteOr(cadenceRpm, 0);
  state.cad = approach(state.cad, cadence, dt, 0.8);
  state.roll += (cadence / 60) * dt;
  state.bandC = bandCentreAt(state.sections, state.t);
  state.inBand = Math.abs(state.cad - state.bandC) <= p.band;
  burnFever(state, dt);
  for (let lane = 0; lane < lanePress.length; lane++) lanePress[lane] += dt;
  if (state.inBand) {
    state.bandTime += dt;
    state.score += 8 * comboMultiplier(state.combo) * dt * (state.feverT > 0 ? 2 : 1);
  }
  passNotes(state);
  state.grade = moveToward(state.grade, withinLimits(sectionAt(state.sections, state.t).grade, cfg), gradeRatePctS, dt);
  if (state.t < p.duration) return;
  state.over = true;
  state.score = Math.round(state.score);
  tell(state, "info", "end", 0, 200);
}

function burnFever(state: BeatState, dt: number): void {
  if (state.feverT > 0) {
    state.feverT = Math.max(0, state.feverT - dt);
    if (state.feverT === 0) tell(state, "info", "feverEnd", 0, 0);
  } else if (state.fever >= 1) state.feverIdle += dt;
}

function passNotes(state: BeatState): void {
  const { notes } = state;
  while (state.first < notes.length && notes[state.first].res !== noteResults.open) state.first++;
  const lostBefore = judgedTime(state) - hitWindowS;
  for (let i = state.first; i < notes.length && notes[i].t <= lostBefore; i++) {
    const note = notes[i];
    if (note.res !== noteResults.open) continue;
    note.res = noteResults.missed;
    state.miss++;
    tellLane(state, "bad", "miss", note.lane, 0, state.combo >= proudCombo ? 160 : 60, state.combo);
    state.combo = 0;
  }
}

/** Judges a press by the nearest note of its lane, if one is near enough. */
export function judgeLane(state: BeatState, lane: number, aheadS = 0): void {
  if (state.over) return;
  state.lanePress[lane] = 0;
  const now = judgedTime(state) + aheadS;
  const note = nearestOpen(state, lane, now);
  if (!note) {
    tellLane(state, "info", "empty", lane, 0, 0);
    return;
  }
  const lateS = now - note.t;
  const perfect = Math.abs(lateS) <= perfectWindowS;
  note.res = perfect ? noteResults.perfect : noteResults.good;
  const before = comboMultiplier(state.combo);
  state.combo++;
  state.bestCombo = Math.max(state.bestCombo, state.combo);
  state.offSum += lateS;
  state.hits++;
  if (perfect) state.perfect++;
  else state.good++;
  const points = hitPoints(perfect, state.combo, state.inBand, state.feverT > 0);
  state.score += points;
  fillFever(state, perfect ? 0.045 : 0.02);
  tellLane(state, perfect ? "great" : "good", "hit", lane, lateS, perfect ? 45 : 25, points);
  const multiplier = comboMultiplier(state.combo);
  if (multiplier > before) tellLane(state, "great", "stage", lane, 0, 90, multiplier);
  if (state.combo % 25 === 0) tellLane(state, "great", "combo", lane, 0, 120, state.combo);
}

function nearestOpen({ notes, first }: BeatState, lane: number, now: number) {
  let nearest: (typeof notes)[number] | undefined;
  let leastS: number = hitWindowS;
  for (let i = first; i < notes.length && notes[i].t <= now + hitWindowS; i++) {
    const note = notes[i];
    const offS = Math.abs(now - note.t);
    if (note.lane !== lane || note.res !== noteResults.open || offS > leastS || (nearest && offS === leastS)) continue;
    nearest = note;
    leastS = offS;
  }
  return nearest;
}

function fillFever(state: BeatState, by: number): void {
  if (state.feverT > 0 || state.fever >= 1) return;
  state.fever = Math.min(1, state.fever + by);
  if (state.fever >= 1) tell(state, "info", "feverReady", betweenLanes, 80);
}

export function igniteFever(state: BeatState): void {
  if (state.over || state.fever < 1 || state.feverT > 0) return;
  state.fever = 0;
  state.feverT = feverS;
  state.feverUses++;
  tell(state, "power", "fever", betweenLanes, 200);
}

export function beatButton(state: BeatState, id: ControllerButton, down: boolean, aheadS = 0): void {
  if (!down) return;
  const lane = beatLaneButtons.findIndex((buttons) => buttons.includes(id));
  if (lane >= 0) judgeLane(state, lane, aheadS);
  else if (beatFeverButtons.includes(id)) igniteFever(state);
}

function tell(state: BeatState, kind: GameEvent["kind"], tag: BeatTag, x: number, vibrateMs: number): void {
  state.events.push({ kind, tag, x, y: 0, vibrateMs });
}

function tellLane(
  state: BeatState,
  kind: GameEvent["kind"],
  tag: BeatTag,
  lane: number,
  lateS: number,
  vibrateMs: number,
  value?: number,
): void {
  state.events.push({ kind, tag, x: lane, y: lateS, vibrateMs, value, lane });
}

export const beatLogic: GameLogic<BeatState> = {
  create: createBeat,
  step: stepBeat,
  action() {},
  button: beatButton,
  target: ({ grade }) => ({ kind: "ride", gradePct: roundTo(grade, 0.1) }),
};

import { clamp } from "../../../../core/numbers";
import { seededRandom } from "../../../../core/random";
import { FloatingTexts } from "../../../kit/floatingTexts";
import { hash01 } from "../../../kit/numbers";
import { ParticlePool } from "../../../kit/particles";
import type { GameView } from "../../../records";
import { createSprintDisplay, sprintUnit, type SprintDisplay } from "../../hud/sprintDisplay";
import { sprintConstants } from "../../sprintLevels";
import { heatDistance, laneOffset, racerPlace, type SprintState } from "../../sprintState";
import { sprintBackdrop, type SprintPictures } from "../art/sprintBackdrop";
import { sprintPalette, type SprintPalette } from "../art/sprintPalettes";
import { roadM, sprintHorizon, type SprintCamera } from "../camera";
import { PolygonBatch } from "../polygonBatch";

/** What one run's picture remembers from frame to frame. The game's state is only read. */
export interface SprintScene {
  w: number;
  h: number;
  /** Unit of the display, in pixels. */
  u: number;
  calm: boolean;
  time: number;
  dt: number;
  isPreview: boolean;
  /** Painted pictures; undefined until they are ready, and where nothing can be painted. */
  pictures: SprintPictures | undefined;
  dark: boolean;
  palette: SprintPalette;
  camera: SprintCamera;
  /** Metres from the rider back to the camera. */
  back: number;
  /**
   * By racer: where they are a little after their last step, in metres along the road and to the right of its middle.
   */
  at: number[];
  aside: number[];
  /** 0 in the saddle, 1 on the pedals. */
  standing: Float64Array;
  /** 0 sits up, 1 lies flat behind the bars. */
  low: Float64Array;
  /** How hard each pushes, 0 to 1. */
  effort: Float64Array;
  /** 1 for the winner, once they're over the line. */
  joy: Float64Array;
  /** Ids, the farthest first. */
  order: number[];
  /** The part of the land that is being drawn now, in metres along the road. */
  slice: { nearM: number; farM: number };
  /** Small things that are far away wait here to be filled together. */
  batch: PolygonBatch;
  /** Particles thrown up by wheels, and confetti in front of everything. */
  sparks: ParticlePool;
  confetti: ParticlePool;
  texts: FloatingTexts;
  display: SprintDisplay;
  /** Strengths of effects, which fade from about 1 to 0. */
  shake: number;
  flash: number;
  punch: number;
  /** Seconds since the green light. */
  goS: number;
  /** Seconds until the slipstream may be announced again. */
  draftTextS: number;
  lastDraft: number;
  lastLeftM: number;
  lastLights: number;
  isRecordShown: boolean;
  /** Seconds until the crowd is heard again. */
  cheerS: number;
  /** Feet of the finish arch on the screen, while it shows. */
  arch: { left: number; right: number; y: number; isShown: boolean };
  /** Who the rider is fighting with near the line: a racer's id, or −1. */
  duelId: number;
  /** How much the crowd cheers, 0 to 1. */
  excitement: number;
  random: () => number;
}

export function createSprintScene(): SprintScene {
  return {
    w: 1280,
    h: 720,
    u: 20,
    calm: false,
    time: 0,
    dt: 0,
    isPreview: false,
    pictures: undefined,
    dark: false,
    palette: sprintPalette(false),
    camera: { x: -4.5, lat: 0, hgt: roadM.cameraHeight, f: 0, cx: 640, hy: 288, near: -3.8 },
    back: 4.5,
    at: [0, 0, 0, 0],
    aside: [0, 0, 0, 0],
    standing: new Float64Array(4),
    low: new Float64Array(4),
    effort: new Float64Array(4),
    joy: new Float64Array(4),
    order: [0, 1, 2, 3],
    slice: { nearM: 0.5, farM: 0.5 },
    batch: new PolygonBatch(),
    sparks: new ParticlePool(400),
    confetti: new ParticlePool(320),
    texts: new FloatingTexts(),
    display: createSprintDisplay(),
    shake: 0,
    flash: 0,
    punch: 0,
    goS: 99,
    draftTextS: 0,
    lastDraft: 0,
    lastLeftM: 9999,
    lastLights: 0,
    isRecordShown: false,
    cheerS: 0,
    arch: { left: 0, right: 0, y: 0, isShown: false },
    duelId: -1,
    excitement: 0,
    random: seededRandom(7),
  };
}

const eased = (value: number, goal: number, rate: number, dt: number) =>
  value + (goal - value) * Math.min(1, rate * dt);

export const isRacing = ({ phase, racers }: SprintState): boolean => phase === "race" && racers[0].finishT === null;
/** Metres that the rider has to go. */
export const leftM = (scene: SprintScene, state: SprintState): number => heatDistance(state) - scene.at[0];
/** What is left of the slingshot, from 1 to 0. */
export const slingLeft = ({ slingT }: SprintState): number => clamp(slingT / sprintConstants.slingS, 0, 1);

export function advanceScene(scene: SprintScene, state: SprintState, view: GameView): void {
  const { w, h, time, calm, preview, dark } = view;
  const dt = Math.max(0, view.dt);
  scene.w = w;
  scene.h = h;
  scene.u = sprintUnit(w, h);
  scene.calm = calm;
  scene.time = time;
  scene.dt = dt;
  scene.isPreview = preview;
  scene.pictures = sprintBackdrop.current;
  scene.dark = dark;
  scene.palette = sprintPalette(dark);
  ageEffects(scene, dt);
  placeRacers(scene, state, view.aheadS);
  moveBodies(scene, state);
  moveCamera(scene, state, dt);
}

function ageEffects(scene: SprintScene, dt: number): void {
  scene.sparks.update(dt);
  scene.confetti.update(dt);
  scene.texts.update(dt);
  scene.shake = Math.max(0, scene.shake - dt);
  scene.flash = Math.max(0, scene.flash - 1.5 * dt);
  scene.punch = Math.max(0, scene.punch - 0.8 * dt);
  scene.draftTextS = Math.max(0, scene.draftTextS - dt);
  scene.goS += dt;
}

function placeRacers(scene: SprintScene, { racers, phase }: SprintState, aheadS: number): void {
  const { at, aside, order } = scene;
  const ahead = phase === "race" || phase === "between" ? aheadS : 0;
  for (const { id, x, v, laneY, lane } of racers) {
    at[id] = x + v * ahead;
    aside[id] = laneOffset(laneY + clamp(lane - laneY, -3.2 * ahead, 3.2 * ahead));
  }
  // Few swap places between two frames, so this is the quickest way to sort them.
  for (let i = 1; i < order.length; i++) {
    for (let j = i; j > 0 && at[order[j]] > at[order[j - 1]]; j--) {
      const nearer = order[j - 1];
      order[j - 1] = order[j];
      order[j] = nearer;
    }
  }
}

function moveBodies({ standing, low, effort, joy, dt }: SprintScene, state: SprintState): void {
  const slowly = Math.min(1, dt / 0.35);
  const quickly = Math.min(1, 7 * dt);
  for (let id = 0; id < standing.length; id++) {
    standing[id] += (standingOf(state, id) - standing[id]) * slowly;
    low[id] += (lowOf(state, id) - low[id]) * slowly;
    effort[id] += (effortOf(state, id) - effort[id]) * slowly;
    joy[id] += ((hasWon(state, id) ? 1 : 0) - joy[id]) * quickly;
  }
}

/** How low a racer bends: the faster, the lower, and lowest in the slipstream. */
function lowOf({ phase, racers }: SprintState, id: number): number {
  const { v, draft, finishT } = racers[id];
  if (phase === "lights") return 0.45;
  if (finishT !== null) return 0.1;
  return draft > 0.08 ? 1 : Math.max(0.45, Math.min(0.85, (v - 3) / 7));
}

const pushOf = ({ racers, pSmooth, cfg }: SprintState, id: number): number =>
  (id === 0 ? pSmooth : racers[id].power) / Math.max(50, cfg.ftpW);

const effortOf = (state: SprintState, id: number): number =>
  state.phase === "race" && state.racers[id].finishT === null
    ? Math.max(0, Math.min(1, (pushOf(state, id) - 0.6) / 0.7))
    : 0;

const hasWon = (state: SprintState, id: number): boolean =>
  state.racers[id].finishT !== null && racerPlace(state, state.racers[id]) === 1;

/** How far a racer stands up, 0 to 1. Those who push hard do. */
function standingOf(state: SprintState, id: number): number {
  const { phase, raceT, racers, boostT, slingT } = state;
  const { v, finishT, kickT } = racers[id];
  if (phase !== "race" || finishT !== null) return 0;
  const isKicking = id === 0 ? boostT > 0 || slingT > 0.8 : kickT !== null && raceT - kickT < 5;
  if (isKicking || (raceT < 3.5 && v > 0.5)) return 1;
  return clamp((pushOf(state, id) - 1.2) / 0.3, 0, 1);
}

/** How strongly speed shows in the picture: 0 up to 8 m/s, 1 from 18 m/s on. */
export const rushOf = ({ racers }: SprintState): number => clamp((racers[0].v - 8) / 10, 0, 1);

function moveCamera(scene: SprintScene, state: SprintState, dt: number): void {
  const { camera, w, h, calm } = scene;
  const isFirst = camera.f === 0;
  const rush = rushOf(state);
  const atLights = state.phase === "lights";
  const lat = 0.7 * scene.aside[0];
  const back = atLights ? 3.8 : 4.5 + 0.6 * rush + (state.boostT > 0 ? 0.4 : 0);
  const zoom = atLights ? 1.06 : 1 - 0.1 * rush - Math.min(1, 2 * scene.punch) * (calm ? 0.02 : 0.07);
  const f = Math.min(1.02 * h, 1.25 * w) * zoom;
  camera.lat = isFirst ? lat : eased(camera.lat, lat, 3, dt);
  scene.back = isFirst ? back : eased(scene.back, back, 1.6, dt);
  camera.f = isFirst ? f : eased(camera.f, f, 4, dt);
  camera.x = scene.at[0] - scene.back;
  camera.near = camera.x + roadM.nearest + 0.02;
  camera.hgt = roadM.cameraHeight + (calm ? 0 : Math.sin(9 * scene.time) * 0.012 * rush);
  camera.cx = w / 2;
  camera.hy = sprintHorizon(w, h);
}

/** Pixels by which the world is thrown aside; `seed` tells its two directions apart. */
export function shakeOffset(
  { calm, shake, time, u }: SprintScene,
  state: SprintState,
  rate: number,
  seed: number,
): number {
  if (calm) return 0;
  const strength = shake + 0.06 * rushOf(state) ** 2 + (state.boostT > 0 ? 0.08 : 0);
  return (hash01(rate * time + seed) - 0.5) * strength * 1.2 * u;
}

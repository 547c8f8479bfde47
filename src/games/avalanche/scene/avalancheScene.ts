import { approach, lerp } from "../../../core/easing";
import { clamp, finiteOr } from "../../../core/numbers";
import { seededRandom } from "../../../core/random";
import { FloatingTexts } from "../../kit/floatingTexts";
import { hash01 } from "../../kit/numbers";
import { ParticlePool } from "../../kit/particles";
import type { GameDevice, GameView } from "../../records";
import {
  avalancheBackdrop,
  avalancheShades,
  type AvalancheBackdrop,
  type AvalancheShades,
} from "../art/avalancheBackdrop";
import { avalancheConstants } from "../avalancheLevels";
import { avalancheAltitudeAt, avalancheGap, type AvalancheState } from "../avalancheState";
import {
  avalancheDanger,
  avalancheThreat,
  avalancheView,
  verticalExaggeration,
  type AvalancheView,
} from "../avalancheView";
import { avalancheFrontX } from "./frontPlace";
import { plantPines, type RoadsidePines } from "./pineRows";

const profilePoints = 80;
const { wheelRadiusM, hopDurationS, perfectHopS } = avalancheConstants;

/** Something that the avalanche carries along. Lengths are metres, `y` is above the road. */
export interface AvalancheDebris {
  x: number;
  y: number;
  /** How far below the road its ground lies: pines stand on the slope. */
  d: number;
  vx: number;
  vy: number;
  rot: number;
  vr: number;
  /** A pine's height, or a lump's radius. */
  r: number;
  kind: "snow" | "pine" | "rock";
  life: number;
  /** Index of a pine's picture, or seed for the shape of a lump. */
  seed: number;
}

/** What one run's picture remembers from frame to frame. Its random effects repeat exactly for the same frames. */
export interface AvalancheScene extends AvalancheView {
  w: number;
  h: number;
  dark: boolean;
  calm: boolean;
  device: GameDevice;
  time: number;
  dt: number;
  shades: AvalancheShades;
  backdrop: AvalancheBackdrop | undefined;
  /** Whether the game is being played: false in previews, and in every phase but `play`. */
  isLive: boolean;
  /** Whether this is a preview or the intro, where nobody plays: the picture then moves by itself, lap after lap. */
  isIntro: boolean;
  lap: number;

  // Values of the game, advanced to the moment of the frame, which lies between two steps.
  x: number;
  avX: number;
  hopT: number;
  landT: number;
  crank: number;
  wheel: number;

  zoom: number;
  /** Horizontal position of the rider, as a share of the picture's width. */
  riderShare: number;
  /** Altitude of the camera, which follows the rider's; NaN before the first frame. */
  cameraAlt: number;
  threat: number;
  danger: number;
  /** The part of the course that is in view, in metres. */
  fromM: number;
  toM: number;
  /** Thickness of the road in pixels. */
  roadT: number;
  /** Where the front of the avalanche is drawn: on the screen in pixels, and along the course in metres. */
  frontX: number;
  frontAtM: number;
  trueFrontX: number;
  isFrontSeen: boolean;

  // Strengths of effects that fade to 0 by themselves, and the seconds since the last crash.
  shake: number;
  flash: number;
  glow: number;
  crashT: number;
  /** Where the last crash was. */
  crashAtM: number;
  /** How fast the rider gets away from the avalanche, in m/s, smoothed. */
  gain: number;
  stand: number;
  /** Heartbeats so far, with fractions. */
  heart: number;
  heartHalves: number;
  isRecordShown: boolean;
  hasCollapsed: boolean;

  particles: ParticlePool;
  flakes: ParticlePool;
  dust: ParticlePool;
  texts: FloatingTexts;
  debris: AvalancheDebris[];
  /** Heights along the whole course, and the pines beside it; empty before the first frame. */
  profile: Float32Array;
  pines: RoadsidePines;
  random: () => number;
}

export function createAvalancheScene(): AvalancheScene {
  // Numbers that aren't known before the first frame.
  const later = Number.NaN;
  return {
    u: later,
    ppm: later,
    riderX: later,
    anchorY: later,
    w: later,
    h: later,
    dark: false,
    calm: false,
    device: "buttons",
    time: later,
    dt: later,
    shades: avalancheShades(false),
    backdrop: undefined,
    isLive: false,
    isIntro: false,
    lap: 0,
    x: later,
    avX: later,
    hopT: later,
    landT: later,
    crank: later,
    wheel: later,
    zoom: 1,
    riderShare: 0.4,
    cameraAlt: later,
    threat: later,
    danger: later,
    fromM: later,
    toM: later,
    roadT: later,
    frontX: later,
    frontAtM: later,
    trueFrontX: later,
    isFrontSeen: false,
    shake: 0,
    flash: 0,
    glow: 0,
    crashT: 9,
    crashAtM: later,
    gain: 0,
    stand: 0,
    heart: 0,
    heartHalves: -1,
    isRecordShown: false,
    hasCollapsed: false,
    particles: new ParticlePool(420),
    flakes: new ParticlePool(140),
    dust: new ParticlePool(28),
    texts: new FloatingTexts(),
    debris: [],
    profile: new Float32Array(0),
    pines: { uphill: [], downhill: [] },
    random: seededRandom(3),
  };
}

export const screenX = (scene: AvalancheScene, x: number): number => scene.riderX + (x - scene.x) * scene.ppm;

/** Screen y of the road at `x` metres along the course. */
export const screenY = (scene: AvalancheScene, state: AvalancheState, x: number): number =>
  scene.anchorY - (avalancheAltitudeAt(state, x) - scene.cameraAlt) * verticalExaggeration * scene.ppm;

/** Updates all that the frame shows: positions, camera, particles and effects. Draws nothing. */
export function advanceScene(scene: AvalancheScene, state: AvalancheState, view: GameView): void {
  const dt = clamp(finiteOr(view.dt, 0), 0, 0.1);
  scene.w = view.w;
  scene.h = view.h;
  scene.time = view.time;
  scene.dt = dt;
  scene.calm = view.calm;
  scene.device = view.device;
  scene.isLive = view.phase === "play" && !view.preview;
  scene.isIntro = view.preview || view.phase === "intro";
  scene.backdrop = avalancheBackdrop.current;
  scene.dark = view.dark;
  scene.shades = avalancheShades(view.dark);
  if (scene.profile.length === 0) surveyCourse(scene, state);

  lookAhead(scene, state, view.aheadS);
  moveCamera(scene, state, dt);
  placeFront(scene, state);
  scene.particles.update(dt);
  scene.flakes.update(dt);
  scene.dust.update(dt);
  scene.texts.update(dt);
  scene.shake = Math.max(0, scene.shake - dt);
  scene.flash = Math.max(0, scene.flash - 0.6 * dt);
  scene.glow = Math.max(0, scene.glow - 0.8 * dt);
  scene.crashT += dt;
  scene.gain = approach(scene.gain, state.v - state.avV, dt, 0.6);
  scene.heart += (dt * (60 + 100 * scene.danger)) / 60;
}

function surveyCourse(scene: AvalancheScene, state: AvalancheState): void {
  scene.profile = Float32Array.from({ length: profilePoints }, (_, i) =>
    avalancheAltitudeAt(state, (i / (profilePoints - 1)) * state.length),
  );
  scene.pines = plantPines(state.length);
}

/** Advances the game's values to the moment of the frame, which lies between two steps of the game. */
function lookAhead(scene: AvalancheScene, state: AvalancheState, aheadS: number): void {
  if (scene.isIntro) {
    rideOn(scene, state);
    return;
  }
  const s = state.over ? 0 : finiteOr(aheadS, 0);
  scene.x = state.x + state.v * s;
  scene.avX = state.avX + (state.result === "caught" ? 0 : state.avV * s);
  scene.hopT = state.hopT + s;
  scene.landT = state.landT + s;
  scene.crank = state.crank + (state.cadence / 60) * 2 * Math.PI * (state.result ? 0 : s);
  scene.wheel = state.wheel + (state.v / wheelRadiusM) * s;
}

/**
 * Moves the rider behind the intro and on preview tiles, where nobody plays: they ride on, jump by themselves and start
 * again after a while.
 */
function rideOn(scene: AvalancheScene, state: AvalancheState): void {
  const { time, calm } = scene;
  const loopM = clamp(state.length - state.x - 40, 1, 400);
  const rolledM = calm ? 0 : state.v * time;
  const lap = Math.floor(rolledM / loopM);
  if (lap !== scene.lap) scene.pines = plantPines(state.length);
  scene.lap = lap;
  scene.x = state.x + rolledM - lap * loopM;
  scene.avX = state.avX + rolledM - lap * loopM;
  scene.hopT = scene.landT = 9;
  for (const obstacle of state.obstacles) {
    const sinceS = (scene.x - obstacle.x) / Math.max(1, state.v) + perfectHopS;
    if (sinceS < 0 || sinceS > 1) continue;
    scene.hopT = sinceS;
    if (sinceS > hopDurationS) scene.landT = sinceS - hopDurationS;
  }
  scene.crank = 9.2 * time;
  scene.wheel = 14 * time;
}

function moveCamera(scene: AvalancheScene, state: AvalancheState, dt: number): void {
  const { w, h } = scene;
  const isWide = w > h;
  scene.danger = state.avStarted && !state.result ? avalancheDanger(avalancheGap(state)) : 0;
  scene.threat = avalancheThreat(state);
  let zoom = 1 - (isWide ? 0.3 : 0.38) * scene.danger;
  let share = isWide ? 0.4 + 0.16 * scene.danger : 0.42 + 0.18 * scene.danger;
  if (state.result === "summit") [zoom, share] = [1.04, 0.45];
  else if (state.result === "caught") [zoom, share] = [0.82, 0.55];
  else if (scene.isIntro) [zoom, share] = [0.9, isWide ? 0.5 : 0.42];
  const isFirst = Number.isNaN(scene.cameraAlt);
  const turn = isFirst ? 1 : Math.min(1, 1.6 * dt);
  scene.zoom = lerp(scene.zoom, zoom, turn);
  scene.riderShare = lerp(scene.riderShare, share, turn);
  avalancheView(w, h, scene.zoom, scene.riderShare, scene);
  scene.fromM = scene.x - scene.riderX / scene.ppm - 2;
  scene.toM = scene.x + (w - scene.riderX) / scene.ppm + 2;
  scene.roadT = Math.max(3, 0.26 * scene.ppm);
  const altitude = avalancheAltitudeAt(state, scene.x);
  scene.cameraAlt = isFirst ? altitude : lerp(scene.cameraAlt, altitude, Math.min(1, 5 * dt));
}

function placeFront(scene: AvalancheScene, state: AvalancheState): void {
  scene.trueFrontX = screenX(scene, scene.avX);
  scene.frontX = avalancheFrontX(state, scene, scene.w, scene.threat, scene.trueFrontX);
  scene.frontAtM = scene.x + (scene.frontX - scene.riderX) / scene.ppm;
  scene.isFrontSeen = scene.frontX > -4 * scene.ppm && !(state.result === "summit" && state.endT > 1);
}

/** Offset of the shaking picture in pixels: large after a crash or another blow, small while the avalanche is near. */
export function shakeOffset(
  { time, shake, danger, threat, calm, isLive, u }: AvalancheScene,
  state: AvalancheState,
  axis: 0 | 1,
): number {
  if (calm) return 0;
  const amount = Math.max(shake, 0.3 * danger, isLive && state.avStarted ? 0.12 * threat : 0);
  return amount > 0 ? (hash01((axis === 0 ? 61 : 53) * time + axis) - 0.5) * amount * 1.4 * u : 0;
}

import { clamp } from "../../../core/numbers";
import { seededRandom } from "../../../core/random";
import { FloatingTexts } from "../../kit/floatingTexts";
import { hash01 } from "../../kit/numbers";
import { ParticlePool } from "../../kit/particles";
import type { GameView } from "../../records";
import { noGliderSprites, type GliderSprites } from "../art/gliderArt";
import { flightLayout, type FlightLayout } from "../flightLayout";
import { riderFtpW, ringLevel, type FlightState } from "../flightState";
import { noWay, type FlightWay } from "../way";
import { newTrail, type Trail } from "./trailPoints";

/** A flash that grows and fades where a ring was flown through. */
export interface RingFlash {
  x: number;
  y: number;
  age: number;
  great: boolean;
}

/** A multiplier that was lost: it breaks and falls. */
export interface LostLevel {
  level: number;
  age: number;
}

export interface Banner {
  text: string;
  colour: string;
  age: number;
  duration: number;
}

/** Dust on the ground, in pixels of the screen. */
interface Puff {
  x: number;
  y: number;
  vx: number;
  vy: number;
  r: number;
  life: number;
  max: number;
}

export interface Landing {
  /** Seconds since the game ended. */
  seconds: number;
  startY: number;
  isDown: boolean;
  cheer: number;
  /** Metres that the land has run on since the end, before it stands still. */
  coastM: number;
  puffs: Puff[];
}

/** What one run's picture remembers from frame to frame. The game's state is only read. */
export interface FlightScene {
  layout: FlightLayout;
  dark: boolean;
  calm: boolean;
  dpr: number;
  time: number;
  /** Where the glider is in this frame: a little further on than at the game's last step. */
  x: number;
  alt: number;
  /** Screen column of `x`, and how far down the picture is moved to follow the glider. */
  column: number;
  follow: number;
  zoom: number;
  /** The glider on the screen; `size` pixels are one of its units. */
  gliderX: number;
  gliderY: number;
  size: number;
  pitch: number;
  speedOffset: number;
  propAngle: number;
  /** How fast the propeller turns, in rad/s. */
  propSpeed: number;
  /** Seconds left of shaking, of a red and of a white flash; the pulse runs from 1 to 0. */
  shakeS: number;
  redS: number;
  whiteS: number;
  pulse: number;
  particles: ParticlePool;
  texts: FloatingTexts;
  flashes: RingFlash[];
  banner: Banner | null;
  /** Where to fly now. */
  way: FlightWay;
  level: number;
  lost: LostLevel;
  /** Opacity of rings, winds and storms, which fade once the time is up. */
  courseAlpha: number;
  /** Screen y below the panels and the notice of wind or storm, where banners show. */
  bannerTop: number;
  isRecordShown: boolean;
  trail: Trail;
  sparkS: number;
  landing: Landing;
  glider: GliderSprites;
  random: () => number;
}

const newLanding = (): Landing => ({ seconds: 0, startY: 0, isDown: false, cheer: 0, coastM: 0, puffs: [] });

export function createFlightScene(): FlightScene {
  return {
    layout: flightLayout(1280, 720, true),
    dark: false,
    calm: false,
    dpr: 1,
    time: 0,
    x: 0,
    alt: 40,
    column: 0,
    follow: 0,
    zoom: 1,
    gliderX: 0,
    gliderY: 0,
    size: 1,
    pitch: 0,
    speedOffset: 0,
    propAngle: 0,
    propSpeed: 10,
    shakeS: 0,
    redS: 0,
    whiteS: 0,
    pulse: 0,
    particles: new ParticlePool(420),
    texts: new FloatingTexts(),
    flashes: [],
    banner: null,
    way: noWay(),
    level: 1,
    lost: { level: 0, age: 9 },
    courseAlpha: 1,
    bannerTop: 0,
    isRecordShown: false,
    trail: newTrail(),
    sparkS: 0,
    landing: newLanding(),
    glider: noGliderSprites(),
    random: seededRandom(1),
  };
}

export const screenX = (scene: FlightScene, x: number): number => scene.column + (x - scene.x) * scene.layout.ppx;
export const screenY = ({ layout }: FlightScene, altitude: number): number =>
  layout.bandBottom - (altitude + 8) * layout.ppu;
/** Screen y of an altitude after all that the camera does, for displays that stay in their place. */
export const shownY = (scene: FlightScene, altitude: number): number =>
  (screenY(scene, altitude) - scene.gliderY) * scene.zoom + scene.gliderY + scene.follow;

const eased = (value: number, goal: number, rate: number, dt: number) =>
  value + (goal - value) * Math.min(1, rate * dt);

export function advanceScene(scene: FlightScene, state: FlightState, view: GameView, dt: number): void {
  const { w, h } = view;
  const hud = !view.preview;
  if (scene.layout.w !== w || scene.layout.h !== h || scene.layout.hud !== hud) scene.layout = flightLayout(w, h, hud);
  scene.dark = view.dark;
  scene.calm = view.calm;
  scene.dpr = view.dpr;
  scene.time = view.time;
  scene.level = ringLevel(state.combo);
  scene.courseAlpha = state.over && !view.preview ? Math.max(0, scene.courseAlpha - dt / 0.8) : 1;
  ageEffects(scene, dt);
  moveCamera(scene, state, view, dt);
  turnPropeller(scene, state, dt);
}

function ageEffects(scene: FlightScene, dt: number): void {
  scene.particles.update(dt);
  scene.texts.update(dt);
  scene.shakeS = Math.max(0, scene.shakeS - dt);
  scene.redS = Math.max(0, scene.redS - dt);
  scene.whiteS = Math.max(0, scene.whiteS - dt);
  scene.pulse = Math.max(0, scene.pulse - dt / 0.7);
  scene.lost.age += dt;
  for (const flash of scene.flashes) flash.age += dt;
  while (scene.flashes.length > 0 && scene.flashes[0].age > 0.8) scene.flashes.shift();
}

function moveCamera(scene: FlightScene, state: FlightState, { aheadS, phase, preview }: GameView, dt: number): void {
  const { layout } = scene;
  const isFlying = !state.over;
  const ahead = isFlying ? aheadS : 0;
  scene.x = state.x + state.speed * ahead + scene.landing.coastM;
  scene.alt = clamp(state.alt + state.vy * ahead, -4, 104);
  scene.follow = eased(scene.follow, isFlying ? (scene.alt - 50) * layout.ppu * 0.12 : 0, 1.6, dt);
  scene.speedOffset = eased(
    scene.speedOffset,
    clamp(state.speed / state.p.speed - 1, -0.2, 0.1) * layout.w * 0.25,
    1.2,
    dt,
  );
  scene.pitch = eased(scene.pitch, clamp(-state.vy / 70, -0.42, 0.42), 6, dt);
  scene.zoom = scene.pulse > 0 && !scene.calm ? 1 + 0.05 * Math.sin((1 - scene.pulse) * Math.PI) : 1;
  // On wide screens, the card of the intro covers the left side.
  const besideCard = phase === "intro" && !preview && layout.w > layout.h ? 0.3 * layout.w : 0;
  scene.column = layout.planeX - scene.speedOffset + besideCard;
  scene.size = layout.gliderSize;
  scene.gliderX = scene.column;
  scene.gliderY = screenY(scene, scene.alt);
}

function turnPropeller(scene: FlightScene, state: FlightState, dt: number): void {
  const wanted = scene.landing.isDown ? 2 : state.over ? 14 : 6 + 38 * clamp(state.pSmooth / riderFtpW(state), 0, 1.6);
  scene.propSpeed = eased(scene.propSpeed, wanted, 3, dt);
  scene.propAngle += scene.propSpeed * dt;
}

/** Offset of the shaking picture, in pixels. */
export function shakeOffset({ shakeS, calm, time, layout }: FlightScene, seed: number, rate: number): number {
  return shakeS > 0 && !calm ? (hash01(rate * time + seed) - 0.5) * shakeS * 1.8 * layout.u : 0;
}

/** Shows a banner. A short one doesn't replace one that lasts 2 s or more. */
export function showBanner(scene: FlightScene, text: string, colour: string, duration: number): void {
  if (scene.banner && scene.banner.duration >= 2 && duration < 2) return;
  scene.banner = { text, colour, age: 0, duration };
}

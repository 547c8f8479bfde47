import { approach } from "../../core/easing";
import { clamp, finiteOr, fract } from "../../core/numbers";
import { seededRandom } from "../../core/random";
import { formatElapsed, formatNumber } from "../../i18n/format";
import { translate } from "../../i18n/translate";
import { FloatingTexts } from "../kit/floatingTexts";
import { NumberText } from "../kit/numberText";
import { ParticlePool } from "../kit/particles";
import type { GameDevice, GameView } from "../records";
import { beatConstants } from "./beatLevels";
import { beatLayout, type BeatLayout } from "./beatLayout";
import type { HudPlaces } from "./hud/hudPlaces";
import { comboMultiplier, type BeatState } from "./beatState";
import { beatBackdrop, type BeatArt } from "./art/beatBackdrop";
import { beatMultiplierColour, beatTheme, type BeatTheme } from "./art/beatThemes";

/** Texts of the display. They are made anew for each run, because the language may have changed. */
const createWriting = () => ({
  score: new NumberText((points) => formatNumber(points)),
  secondsLeft: new NumberText(formatElapsed),
  gradeTenths: new NumberText((tenths) => `${formatNumber(tenths / 10, 1)} %`),
  combo: new NumberText(String),
  cadence: new NumberText(String),
  /** Cadence in the middle of the target band, and of the band that comes next. */
  wanted: new NumberText(String),
  next: new NumberText(String),
  turns: new NumberText((rpm) => `${rpm} ${translate("U/min")}`),
});

export interface LaneRing {
  lane: number;
  age: number;
  life: number;
  big: boolean;
}

/** What became of a lane's last note. */
export interface Verdict {
  text: string;
  colour: string;
  size: number;
  leftS: number;
  lastsS: number;
}

/** What the picture remembers from frame to frame. Strengths fall back to 0 by themselves. */
export interface BeatScene {
  layout: BeatLayout;
  /** Places of the display's parts; null until their texts are measured. */
  places: HudPlaces | null;
  theme: BeatTheme;
  /** Painted pictures; undefined until they are ready, and where nothing can be painted. */
  art: BeatArt | undefined;
  calm: boolean;
  device: GameDevice;
  /** Seconds on screen, and in the game. */
  time: number;
  t: number;
  /** Seconds since the song ended. */
  overS: number;
  /** Turns of the crank. */
  roll: number;

  particles: ParticlePool;
  texts: FloatingTexts;
  random: () => number;
  shake: number;
  flash: number;
  flashColour: string;
  laneLight: number[];
  lanePerfect: boolean[];
  laneMiss: number[];
  rings: LaneRing[];
  verdicts: Verdict[];
  /** How near the next note of each lane is, from 0 to 1. */
  noteNear: number[];
  hitPulse: number;
  comboPop: number;
  stageFlash: number;
  /** After a miss: how far the colours have drained, and how much the lanes tremble. */
  desaturation: number;
  jitter: number;
  /** Seconds for which the fever's banner still shows. */
  banner: number;

  /**
   * Values that ease between 0 and 1: how lively the road looks, whether a fever is on, the song is over, and the
   * cadence is in its band.
   */
  energy: number;
  fever: number;
  over: number;
  band: number;
  /** 1 on each beat, fading until the next. */
  pulse: number;
  accent: string;
  isRecord: boolean;
  recordS: number;
  lastCombo: number;
  writing: ReturnType<typeof createWriting>;
}

const energies = [0, 0.33, 0.62, 0.85];
export const bannerS = 1.5;
const rollOutS = 1.6;

export function createScene(): BeatScene {
  return {
    layout: beatLayout(1280, 720),
    places: null,
    theme: beatTheme(true),
    art: undefined,
    calm: false,
    device: "buttons",
    time: 0,
    t: 0,
    overS: 0,
    roll: 0,
    particles: new ParticlePool(360),
    texts: new FloatingTexts(),
    random: seededRandom(11),
    shake: 0,
    flash: 0,
    flashColour: "#ffffff",
    laneLight: [0, 0, 0, 0],
    lanePerfect: [false, false, false, false],
    laneMiss: [0, 0, 0, 0],
    rings: [],
    verdicts: Array.from({ length: 4 }, () => ({ text: "", colour: "", size: 1, leftS: 0, lastsS: 1 })),
    noteNear: [0, 0, 0, 0],
    hitPulse: 0,
    comboPop: 0,
    stageFlash: 0,
    desaturation: 0,
    jitter: 0,
    banner: 0,
    energy: 0,
    fever: 0,
    over: 0,
    band: 1,
    pulse: 0,
    accent: beatMultiplierColour(1, false, 0),
    isRecord: false,
    recordS: 0,
    lastCombo: 0,
    writing: createWriting(),
  };
}

const fall = (value: number, rate: number, dt: number) => Math.max(0, value - rate * dt);

export function updateScene(scene: BeatScene, state: BeatState, view: GameView): void {
  const dt = clamp(finiteOr(view.dt, 0), 0, 0.1);
  if (scene.layout.w !== view.w || scene.layout.h !== view.h) {
    scene.layout = beatLayout(view.w, view.h);
    scene.places = null;
  }
  scene.theme = beatTheme(view.dark);
  scene.art = beatBackdrop.current;
  scene.calm = view.calm;
  scene.device = view.device;
  scene.time = view.time;
  if (state.over) scene.overS += dt;
  // The road runs on a little before it stands still.
  const aheadS = state.over ? rollOutS * (1 - Math.exp(-scene.overS / rollOutS)) : view.aheadS;
  scene.t = state.t + aheadS;
  scene.roll = state.roll + (state.cad / 60) * aheadS;
  scene.particles.update(dt);
  scene.texts.update(dt);
  fade(scene, dt);
  ease(scene, state, dt);
}

function fade(scene: BeatScene, dt: number): void {
  const { laneLight, lanePerfect, laneMiss, rings, verdicts } = scene;
  for (let lane = 0; lane < laneLight.length; lane++) {
    laneLight[lane] = fall(laneLight[lane], lanePerfect[lane] ? 2.6 : 4, dt);
    laneMiss[lane] = fall(laneMiss[lane], 3, dt);
    verdicts[lane].leftS = fall(verdicts[lane].leftS, 1, dt);
  }
  let kept = 0;
  for (const ring of rings) {
    ring.age += dt;
    if (ring.age < ring.life) rings[kept++] = ring;
  }
  rings.length = kept;
  scene.shake = fall(scene.shake, 1, dt);
  scene.flash = fall(scene.flash, 1.6, dt);
  scene.hitPulse = fall(scene.hitPulse, 2.5, dt);
  scene.comboPop = fall(scene.comboPop, 5, dt);
  scene.stageFlash = fall(scene.stageFlash, 1.5, dt);
  scene.desaturation = fall(scene.desaturation, 1, dt);
  scene.jitter = fall(scene.jitter, 4, dt);
  scene.banner = fall(scene.banner, 1, dt);
  if (scene.isRecord) scene.recordS += dt;
}

function ease(scene: BeatScene, { feverT, combo, over, inBand, p }: BeatState, dt: number): void {
  const inFever = feverT > 0;
  const multiplier = comboMultiplier(combo);
  const energy = inFever || over ? 1 : energies[multiplier - 1];
  scene.energy = approach(scene.energy, energy, dt, energy < scene.energy ? 0.2 : 0.5);
  scene.fever = approach(scene.fever, inFever ? 1 : 0, dt, 0.35);
  scene.over = approach(scene.over, over ? 1 : 0, dt, 0.25);
  scene.band = approach(scene.band, inBand ? 1 : 0, dt, 0.15);
  scene.accent = beatMultiplierColour(multiplier, inFever, scene.time);
  scene.pulse = Math.exp(-5 * fract(((scene.t - beatConstants.firstNoteS) * p.bpm) / 60));
}

export function addRing(scene: BeatScene, lane: number, big: boolean): void {
  if (scene.rings.length >= 12) scene.rings.shift();
  scene.rings.push({ lane, age: 0, life: big ? 0.42 : 0.28, big });
}

import { translate, translateFormat } from "../../../i18n/translate";
import { clampCentre } from "../../kit/numbers";
import { hudPalette } from "../../kit/palette";
import { particleShapes, type BurstOptions } from "../../kit/particles";
import type { GameEvent } from "../../records";
import { gameSound } from "../../sound/gameSound";
import { avalancheConstants } from "../avalancheLevels";
import type { AvalancheState, AvalancheTag } from "../avalancheState";
import type { AvalancheScene } from "./avalancheScene";

const { streak, ring } = particleShapes;
const { gold, white, tealHi, teal, orange, orangeHi, rose, bad } = hudPalette;
const snowColours = ["#ffffff", "#e3edf9"];
const paleGold = "#ffe39a";
const up = Math.PI / 2;

/** Throws particles at `x` metres along the course, `y` metres above the road. */
function burst({ particles, random }: AvalancheScene, x: number, y: number, options: BurstOptions): void {
  particles.burst(x, y, options, random);
}

/**
 * Adds a floating text where it fits: whole on narrow screens too, even as the camera moves, clear of texts that still
 * show, and low enough to rise without getting behind the panels.
 */
function place(
  { texts, w, h, u, ppm, riderX, anchorY }: AvalancheScene,
  words: string,
  x: number,
  y: number,
  colour: string,
  size: number,
  lastsS?: number,
): void {
  const lineM = (2.2 * u) / ppm;
  const panelsPx = (w > h ? 8.3 : 14.1) * Math.max(u, 13);
  const highest = (anchorY - panelsPx - 4.4 * u) / ppm;
  const way = y < highest ? 1 : -1;
  const free = texts.list.reduce(
    (from, other) => {
      const otherY = other.y + (((3 * u) / ppm) * other.t) / other.max;
      return other.t < 0.8 * other.max && Math.abs(otherY - from) < lineM ? otherY + way * lineM : from;
    },
    Math.min(y, highest),
  );
  const middle = clampCentre(riderX + x * ppm, 0.96 * words.length * size * u, w, 2 * u);
  texts.add(words, (middle - riderX) / ppm, free, colour, size, lastsS);
}

/**
 * Adds a floating text that never covers the rider, who may be in the air: it stands to their right, or above them on
 * upright screens, which are too narrow for that.
 */
function text(
  scene: AvalancheScene,
  words: string,
  x: number,
  y: number,
  colour: string,
  size: number,
  lastsS?: number,
): void {
  const { w, h, u, ppm } = scene;
  const halfM = (0.48 * words.length * size * u) / ppm;
  if (w > h) place(scene, words, Math.max(x, 1.2 + halfM), y, colour, size, lastsS);
  else place(scene, words, x, y + 1.4, colour, size, lastsS);
}

const shake = (scene: AvalancheScene, amount: number) => {
  scene.shake = Math.max(scene.shake, amount);
};
const milestoneColour = (n: number) => (n >= 8 ? rose : n >= 5 ? gold : tealHi);

/** `aheadM` is the distance in metres from the rider to where the event happened. */
type Effect = (scene: AvalancheScene, event: GameEvent, state: AvalancheState, aheadM: number) => void;

const effects: Readonly<Record<AvalancheTag, Effect | null>> = {
  crash(scene, { x }, { v, obstacles }, aheadM) {
    burst(scene, x, 0.3, {
      n: 40,
      speed: 6,
      life: 1.1,
      size: 0.12,
      colors: ["#ffffff", "#dfe9f7", "#b9c9e0"],
      gravity: -9,
      drag: 1.2,
      dir: up,
      spread: 2.5,
    });
    burst(scene, x, 0.3, {
      n: 10,
      speed: 5,
      life: 1,
      size: 0.1,
      colors: ["#8a7a86", "#a1909c"],
      gravity: -12,
      drag: 0.8,
      dir: up,
      spread: 2,
    });
    const isLog = obstacles.some((obstacle) => obstacle.x === x && obstacle.kind === "log");
    burst(scene, x, 0.4, {
      n: 26,
      speed: 7,
      life: 0.9,
      size: 0.13,
      colors: isLog ? scene.shades.theme.wood : scene.shades.theme.rock,
      gravity: -11,
      drag: 0.6,
      shape: streak,
      dir: up,
      spread: 2.4,
    });
    // `v` is already the speed after the crash: this is what was lost.
    place(
      scene,
      `−${Math.round(3.6 * v * (1 / avalancheConstants.crashSpeedShare - 1))} km/h`,
      aheadM + 3.4,
      1.2,
      white,
      1.2,
      1.3,
    );
    place(scene, translate("Autsch!"), aheadM + 3.4, 1.8, bad, 1.7, 1.3);
    shake(scene, 0.45);
    scene.crashT = 0;
    scene.crashAtM = x;
    gameSound.thud(0.6);
  },
  clear(scene, { value = 50 }, _, aheadM) {
    text(scene, `+${value}`, aheadM, 2.6, tealHi, 0.95);
    gameSound.tone(660, { dur: 0.18, type: "triangle", gain: 0.12, to: 990 });
  },
  perfect(scene, { x, y, value = 75 }, _, aheadM) {
    burst(scene, x, y, { n: 1, speed: 0, life: 0.5, size: 0.5, colors: [gold], shape: ring });
    burst(scene, x, y, {
      n: 14,
      speed: 5,
      life: 0.6,
      size: 0.07,
      colors: [gold, white, paleGold],
      shape: streak,
      drag: 2.5,
    });
    text(scene, `${translate("Perfekter Sprung!")} +${value}`, aheadM, 2.8, gold, 1.05, 1.1);
    gameSound.pling(84, true);
  },
  streak(scene, { x, y, value = 3 }, _, aheadM) {
    burst(scene, x, y + 0.5, {
      n: 18 + 2 * value,
      speed: 7,
      life: 0.9,
      size: 0.09,
      colors: [gold, tealHi, white],
      shape: streak,
      drag: 2,
    });
    text(scene, translateFormat("Sprungserie {n}!", { n: value }), aheadM, 3.6, milestoneColour(value), 1.25, 1.4);
    gameSound.combo(value);
  },
  escape(scene, { value = 100 }) {
    text(scene, `${translate("Knapp entkommen!")} +${value}`, 0, 3.3, gold, 1.15, 1.4);
    gameSound.arp(74, [0, 4, 7, 12], 0.06, 0.1);
  },
  gem(scene, { x, y }) {
    burst(scene, x, y, {
      n: 12,
      speed: 4,
      life: 0.6,
      size: 0.07,
      colors: [tealHi, white, teal],
      shape: streak,
      drag: 2,
    });
    gameSound.pickup();
  },
  item(scene, { x, y }, { item }, aheadM) {
    burst(scene, x, y, { n: 1, speed: 0, life: 0.6, size: 0.6, colors: [gold], shape: ring });
    text(scene, translate(item === "wind" ? "Rückenwind: Y" : "Eiskristall: Y"), aheadM, 2.8, gold, 1, 1.4);
    gameSound.arp(76, [0, 5, 12], 0.06, 0.1);
  },
  itemBonus(scene, _, _state, aheadM) {
    text(scene, "+100", aheadM, 2.6, gold, 1);
  },
  freeze(scene) {
    burst(scene, scene.frontAtM + 1, 4, {
      n: 60,
      speed: 8,
      life: 1.2,
      size: 0.12,
      colors: [tealHi, "#ffffff", "#a8e9ff"],
      shape: streak,
      drag: 1.5,
    });
    text(scene, translate("Lawine eingefroren!"), 0, 3.2, tealHi, 1.1, 1.3);
    gameSound.tone(1800, { dur: 0.9, type: "sine", gain: 0.1, to: 600 });
    gameSound.noiseHit({ dur: 0.8, freq: 7000, type: "highpass", gain: 0.15 });
  },
  wind(scene) {
    text(scene, translate("Rückenwind!"), 0, 3.2, orangeHi, 1.1, 1.3);
    gameSound.power();
  },
  rumble(scene) {
    text(scene, translate("Die Lawine rollt!"), -1, 3.5, white, 1.2, 1.6);
    scene.shake = 0.8;
    gameSound.thud(0.8);
    gameSound.noiseHit({ dur: 2.2, freq: 300, type: "lowpass", gain: 0.5, attack: 0.4 });
  },
  caught(scene) {
    scene.flash = 0.4;
    scene.shake = 1.2;
    gameSound.thud(0.9);
    gameSound.noiseHit({ dur: 1.8, freq: 900, to: 120, type: "lowpass", gain: 0.7 });
  },
  summit(scene, _, { x }) {
    burst(scene, x, 3, {
      n: 90,
      speed: 9,
      life: 2,
      size: 0.12,
      colors: [orange, teal, gold, orangeHi, white],
      gravity: -6,
      drag: 1,
      dir: up,
      spread: 2.2,
    });
    scene.glow = 0.7;
    gameSound.success();
  },
  hop(scene, { x }) {
    burst(scene, x - 0.4, 0.05, {
      n: 10,
      speed: 2.5,
      life: 0.5,
      size: 0.08,
      colors: ["#ffffff", "#e3edf9"],
      gravity: -5,
      drag: 2,
      dir: 0.75 * Math.PI,
      spread: 1,
    });
    gameSound.whoosh(true, 0.14);
  },
  land(scene, { x }) {
    burst(scene, x - 0.5, 0.05, {
      n: 9,
      speed: 3,
      life: 0.55,
      size: 0.1,
      colors: snowColours,
      gravity: -6,
      drag: 2,
      dir: 0.85 * Math.PI,
      spread: 0.6,
    });
    burst(scene, x + 0.4, 0.05, {
      n: 7,
      speed: 2.4,
      life: 0.5,
      size: 0.09,
      colors: snowColours,
      gravity: -6,
      drag: 2,
      dir: 0.2 * Math.PI,
      spread: 0.6,
    });
    gameSound.noiseHit({ dur: 0.14, freq: 700, type: "lowpass", gain: 0.14 });
  },
};

export function playAvalancheEvent(scene: AvalancheScene, event: GameEvent<AvalancheTag>, state: AvalancheState): void {
  effects[event.tag]?.(scene, event, state, event.x - state.x);
}

/** Celebrates a new best score, once per run. */
export function celebrateRecord(scene: AvalancheScene, { x }: AvalancheState): void {
  scene.isRecordShown = true;
  text(scene, translate("Bestmarke geknackt!"), 1, 4, gold, 1.4, 1.8);
  burst(scene, x, 2, {
    n: 40,
    speed: 8,
    life: 1.4,
    size: 0.1,
    colors: [gold, white, paleGold],
    gravity: -5,
    drag: 1.2,
    dir: up,
    spread: 2.4,
  });
  scene.glow = Math.max(scene.glow, scene.calm ? 0.2 : 0.45);
  gameSound.levelUp();
}

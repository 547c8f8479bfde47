import { translate } from "../../i18n/translate";
import type { BurstOptions } from "../kit/particles";
import type { GameEvent } from "../records";
import type { GameSound } from "../sound/gameSound";
import { beatColours, feverRainbow, laneColours, stageColours } from "./art/beatThemes";
import { beatShapes } from "./art/shards";
import { laneCentre, roadX } from "./beatLayout";
import { beatConstants } from "./beatLevels";
import { addRing, bannerS, type BeatScene } from "./beatScene";
import type { BeatState, BeatTag } from "./beatState";
import { beatHitNote, stepAt } from "./music/backingTrack";

const { orange, coral, gold, tealHi, off, salmon } = beatColours;
const { shard, streak } = beatShapes;
const up = -Math.PI / 2;
const lanes = [0, 1, 2, 3];

interface Moment {
  scene: BeatScene;
  sound: GameSound;
  event: GameEvent;
  lane: number;
  /** Where the lane meets the hit line. */
  x: number;
  /** Number of the sixteenth note that the music plays at this moment. */
  step: number;
}

const responses: Readonly<Record<BeatTag, ((moment: Moment) => void) | null>> = {
  hit(moment) {
    const { scene, sound, event, lane, step } = moment;
    const perfect = event.kind === "great";
    scene.laneLight[lane] = 1;
    scene.lanePerfect[lane] = perfect;
    scene.hitPulse = Math.min(1.2, scene.hitPulse + (perfect ? 0.6 : 0.3));
    scene.comboPop = 1;
    addRing(scene, lane, perfect);
    sound.pling(beatHitNote(lane, step), perfect);
    if (perfect) showPerfect(moment);
    else showGood(moment);
  },
  miss({ scene, sound, event, lane, x }) {
    const {
      layout: { hitY },
      calm,
    } = scene;
    const breaks = (event.value ?? 0) >= beatConstants.proudCombo;
    scene.laneMiss[lane] = 1;
    sound.miss();
    judge(scene, lane, translate("Daneben"), salmon, 1.15, 0.8);
    if (breaks) addLostCombo(scene, event.value ?? 0);
    if (breaks)
      burst(scene, x, hitY, {
        n: 8,
        speed: 12,
        life: 0.6,
        size: 0.45,
        colors: ["#8a92a3", "#5c6475"],
        gravity: 40,
        drag: 1.5,
        shape: shard,
        dir: up,
        spread: 2.4,
      });
    if (calm) return;
    scene.desaturation = 0.4;
    scene.jitter = 1;
    if (breaks) scene.shake = Math.max(scene.shake, 0.3);
  },
  empty({ scene, lane }) {
    scene.laneMiss[lane] = Math.max(scene.laneMiss[lane], 0.4);
  },
  stage({ scene, sound, event, step }) {
    const multiplier = event.value ?? 1;
    scene.stageFlash = 1;
    addSkyText(scene, `×${multiplier}`, 1.2, stageColours[multiplier - 1], 1.5, 0.9);
    sound.arp(beatHitNote(0, step), [0, 4, 7, 12], 0.05, 0.09);
    for (const lane of lanes) addRing(scene, lane, false);
  },
  combo({ scene, sound, event, step }) {
    const { layout, calm } = scene;
    addSkyText(scene, `${event.value} ${translate("in Folge!")}`, 3.2, coral, 1.2, 1.2);
    sound.arp(beatHitNote(0, step) - 12, [0, 3, 7, 12, 15], 0.06, 0.1);
    if (!calm) flash(scene, 0.3, coral);
    for (const lane of lanes) {
      burst(scene, roadX(layout, laneCentre(lane), 0), layout.hitY, {
        n: 8,
        speed: 30,
        life: 1,
        size: 0.5,
        colors: [orange, gold, coral, off],
        gravity: 25,
        drag: 1.5,
        shape: shard,
        dir: up,
        spread: 1.2,
      });
    }
  },
  feverReady({ sound }) {
    sound.beep(true);
  },
  fever({ scene, sound }) {
    const {
      layout: { w, hitY },
      calm,
    } = scene;
    scene.texts.list.length = 0;
    scene.banner = bannerS;
    scene.stageFlash = 1;
    sound.power();
    flash(scene, calm ? 0.25 : 0.9, "#fff4e0");
    if (!calm) scene.shake = Math.max(scene.shake, 0.25);
    for (const lane of lanes) addRing(scene, lane, true);
    for (let j = 0; j < 6; j++) {
      burst(scene, w * (0.1 + 0.16 * j), hitY, {
        n: 9,
        speed: 38,
        life: 1.1,
        size: 0.55,
        colors: feverRainbow,
        gravity: 22,
        drag: 1.4,
        shape: j % 2 === 0 ? streak : shard,
        dir: up,
        spread: 1,
      });
    }
  },
  feverEnd({ sound }) {
    sound.whoosh(false, 0.12);
  },
  end({ scene, sound, step }) {
    sound.noiseHit({ dur: 1.6, type: "highpass", freq: 6000, gain: 0.12 });
    sound.arp(beatHitNote(0, step) - 24, [0, 7, 12, 19, 24], 0.09, 0.12);
    flash(scene, scene.calm ? 0.25 : 0.7, gold);
    if (!scene.calm) scene.shake = Math.max(scene.shake, 0.4);
  },
};

export function onBeatEvent(scene: BeatScene, sound: GameSound, event: GameEvent<BeatTag>, { t, p }: BeatState): void {
  const lane = event.lane ?? 0;
  responses[event.tag]?.({
    scene,
    sound,
    event,
    lane,
    x: roadX(scene.layout, laneCentre(lane), 0),
    step: stepAt(t, p.bpm),
  });
}

function showPerfect({ scene, lane, x }: Moment): void {
  const { hitY } = scene.layout;
  const colour = laneColours[lane];
  burst(scene, x, hitY, {
    n: 16,
    speed: 30,
    life: 0.75,
    size: 0.55,
    colors: [colour, off, gold],
    gravity: 34,
    drag: 2,
    shape: shard,
    dir: up,
    spread: 2.6,
  });
  burst(scene, x, hitY, {
    n: 10,
    speed: 46,
    life: 0.4,
    size: 0.5,
    colors: [off, colour],
    drag: 3,
    shape: streak,
    dir: up,
    spread: 3,
  });
  judge(scene, lane, translate("Perfekt"), gold, 1.3, 0.6);
}

function showGood({ scene, event, lane, x }: Moment): void {
  const { hitY } = scene.layout;
  burst(scene, x, hitY, {
    n: 7,
    speed: 18,
    life: 0.5,
    size: 0.42,
    colors: [laneColours[lane], off],
    gravity: 30,
    drag: 2.4,
    shape: shard,
    dir: up,
    spread: 2,
  });
  const isOff = Math.abs(event.y) > 0.03;
  judge(
    scene,
    lane,
    isOff ? `${translate("Gut")}, ${translate(event.y < 0 ? "zu früh" : "zu spät")}` : translate("Gut"),
    tealHi,
    isOff ? 0.85 : 1.15,
    0.7,
  );
}

/** Celebrates a new best score. */
export function celebrateRecord(scene: BeatScene, sound: GameSound): void {
  const {
    layout: { w, u },
    calm,
  } = scene;
  scene.isRecord = true;
  addSkyText(scene, translate("Rekord!"), 2.2, gold, 1.6, 1.6);
  sound.arp(beatHitNote(2, 0), [0, 4, 7, 12, 16, 19], 0.06, 0.12);
  if (!calm) flash(scene, Math.max(scene.flash, 0.4), gold);
  for (let j = 0; j < 5; j++) {
    burst(scene, w * (0.15 + 0.175 * j), 6 * u, {
      n: 8,
      speed: 26,
      life: 1.2,
      size: 0.55,
      colors: [gold, off, coral],
      gravity: 30,
      drag: 1.2,
      shape: shard,
    });
  }
}

const [rocketEveryS, rocketsS] = [0.16, 2.6];

/** Fireworks over the mountains, once the song has ended. */
export function launchRockets(scene: BeatScene, dt: number): void {
  const {
    layout: { w, hy },
    overS,
    random,
  } = scene;
  if (overS > rocketsS || Math.floor(overS / rocketEveryS) === Math.floor((overS - dt) / rocketEveryS)) return;
  const colour = feverRainbow[Math.floor(random() * feverRainbow.length)];
  burst(scene, w * (0.12 + 0.76 * random()), hy * (0.15 + 0.6 * random()), {
    n: 22,
    speed: 22,
    life: 1.2,
    size: 0.5,
    colors: [colour, colour, off],
    gravity: 9,
    drag: 1.7,
    shape: streak,
  });
}

function flash(scene: BeatScene, strength: number, colour: string): void {
  scene.flash = strength;
  scene.flashColour = colour;
}

/** Throws particles, with speeds and sizes in units of the screen. */
function burst(
  { particles, random, layout: { u } }: BeatScene,
  x: number,
  y: number,
  { speed, size, gravity = 0, ...more }: BurstOptions,
): void {
  particles.burst(x, y, { ...more, speed: speed * u, size: size * u, gravity: gravity * u }, random);
}

/** Shows a verdict below its lane; `size` is in units of the display. */
function judge(
  { verdicts }: BeatScene,
  lane: number,
  text: string,
  colour: string,
  size: number,
  lastsS: number,
): void {
  Object.assign(verdicts[lane], { text, colour, size, leftS: lastsS, lastsS });
}

/** Tells how long the lost combo was, where the combo stood a moment ago. */
function addLostCombo(scene: BeatScene, combo: number): void {
  const { cx, wide, hu } = scene.layout;
  addText(scene, `${combo} ${translate("verloren")}`, cx, (wide ? 4.6 : 14.6) * hu, salmon, 1, 1.4);
}

/** Adds a floating text and removes all others: on top of each other, none could be read. */
function addText(
  scene: BeatScene,
  text: string,
  x: number,
  y: number,
  colour: string,
  size: number,
  lastsS: number,
): void {
  const {
    texts,
    layout: { w, h },
  } = scene;
  texts.list.length = 0;
  scene.banner = 0;
  texts.add(text, x / w, y / h, colour, size, lastsS);
}

/** Adds a floating text above the horizon, where no notes are. */
function addSkyText(scene: BeatScene, text: string, up: number, colour: string, size: number, lastsS: number): void {
  const { cx, hy, hu } = scene.layout;
  addText(scene, text, cx, hy - up * hu, colour, size, lastsS);
}

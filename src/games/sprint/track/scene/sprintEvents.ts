import { translate, translateFormat } from "../../../../i18n/translate";
import type { BurstOptions } from "../../../kit/particles";
import { hudPalette, playerColours } from "../../../kit/palette";
import type { GameEvent } from "../../../records";
import { gameSound } from "../../../sound/gameSound";
import { takePhoto } from "../../hud/photoFinish";
import { racerName } from "../../opponents";
import type { SprintState, SprintTag } from "../../sprintState";
import type { SprintScene } from "./sprintScene";

const { gold, bad, good, rose, white, violet, teal, orange, orangeHi, tealHi } = hudPalette;
const party = [orange, teal, gold, violet, white];

/**
 * Shows a floating text. If the same one is still up, it only stays longer. Texts pile up into the sky, where they
 * cover nobody.
 */
export function showText(
  { texts }: SprintScene,
  text: string,
  colour: string,
  size = 1,
  lifeS = 1.1,
  y = 0.36 - 0.065 * (texts.list.length % 3),
): void {
  const known = texts.list.find((shown) => shown.text === text);
  if (known) known.t = Math.min(known.t, 0.2);
  else texts.add(text, 0.5, y, colour, size, lifeS);
}

const shake = (scene: SprintScene, strength: number) => {
  scene.shake = Math.max(scene.shake, strength);
};

type Effect = (scene: SprintScene, event: GameEvent & { value: number }, state: SprintState) => void;

const effects: Readonly<Record<SprintTag, Effect | null>> = {
  gear: null,
  blocked(scene) {
    showText(scene, translate("Blockiert: Spur wechseln"), gold, 0.9, 1.3);
    gameSound.miss();
  },
  laneBlocked(scene) {
    showText(scene, translate("Spur besetzt"), bad, 0.85);
    shake(scene, 0.25);
    gameSound.miss();
  },
  lane() {
    gameSound.whoosh(false, 0.08);
  },
  boost(scene) {
    showText(scene, translate("Antritt!"), orangeHi, 1.2);
    scene.punch = 1;
    scene.flash = Math.max(scene.flash, 0.3);
    gameSound.power();
  },
  sling(scene) {
    showText(scene, translate("Schwung!"), tealHi, 1.15);
    scene.punch = Math.max(scene.punch, 0.7);
    gameSound.whoosh(true, 0.25);
  },
  botKick(scene, { value }, { racers }) {
    const bot = racers.find(({ id }) => id === value);
    if (!bot || racers[0].finishT !== null || Math.abs(bot.x - racers[0].x) > 35) return;
    showText(scene, translateFormat("{name} greift an!", { name: racerName(value) }), playerColours[value], 0.95, 1.4);
    gameSound.whoosh(true, 0.12);
  },
  overtake(scene, { value }) {
    if (value === 1) showText(scene, translate("Führung!"), good, 1.2);
    else showText(scene, translateFormat("Platz {n}", { n: value }), good);
    gameSound.pling(value === 1 ? 79 : 74, true);
  },
  overtaken(scene, { value }) {
    showText(scene, translateFormat("Platz {n}", { n: value }), rose, 0.85);
    gameSound.whoosh(false, 0.14);
  },
  heatEnd(scene, { value }) {
    if (value === 1) celebrateWin(scene);
  },
  go(scene) {
    // Below the start lights.
    showText(scene, translate("Los!"), good, 1.7, 1, 0.45);
    shake(scene, 0.35);
    scene.punch = 1;
    scene.goS = 0;
    gameSound.beep(true);
  },
  finish(scene, _, state) {
    scene.flash = 0.6;
    takePhoto(scene.display.photo, state);
    // The shutter of a camera.
    gameSound.noiseHit({ type: "highpass", freq: 5000, dur: 0.05, gain: 0.25 });
    gameSound.noiseHit({ type: "highpass", freq: 3000, dur: 0.07, gain: 0.2, at: 0.09 });
  },
  end: null,
};

export function playSprintEvent(scene: SprintScene, event: GameEvent<SprintTag>, state: SprintState): void {
  effects[event.tag]?.(scene, { ...event, value: event.value ?? 0 }, state);
}

const confetti = (
  { confetti, random }: SprintScene,
  x: number,
  y: number,
  options: Omit<BurstOptions, "colors">,
  colors: readonly string[] = party,
) => confetti.burst(x, y, { ...options, colors }, random);

function celebrateWin(scene: SprintScene): void {
  const { w, h, arch } = scene;
  gameSound.arp(72, [0, 4, 7, 12, 16], 0.08, 0.12);
  scene.flash = Math.max(scene.flash, 0.4);
  for (let i = 0; i < 5; i++)
    confetti(scene, (0.1 + 0.2 * i) * w, 0.05 * h, {
      n: 40,
      speed: 0.55 * h,
      life: 2.6,
      size: 5,
      gravity: 0.45 * h,
      drag: 1.6,
      dir: Math.PI / 2,
      spread: 2.6,
    });
  if (!arch.isShown) return;
  const fromPost = { n: 50, speed: 0.9 * h, life: 2.4, size: 5, gravity: 0.5 * h, drag: 1.4, spread: 0.6 };
  confetti(scene, arch.left, arch.y, { ...fromPost, dir: -0.4 * Math.PI });
  confetti(scene, arch.right, arch.y, { ...fromPost, dir: -0.6 * Math.PI });
}

/** Celebrates a new best score, once per run. */
export function celebrateRecord(scene: SprintScene, isLive: boolean): void {
  const { w, h } = scene;
  scene.isRecordShown = true;
  showText(scene, translate("Rekord!"), gold, 1.5, 1.8);
  confetti(scene, w / 2, 0.3 * h, { n: 70, speed: 0.7 * h, life: 2.2, size: 5, gravity: 0.5 * h, drag: 1.5 }, [
    gold,
    white,
    orangeHi,
  ]);
  if (isLive) gameSound.arp(76, [0, 4, 7, 12], 0.07, 0.12);
}

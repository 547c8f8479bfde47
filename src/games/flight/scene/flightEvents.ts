import { pentatonicStep } from "../../../audio/synth/notes";
import { translate, translateFormat } from "../../../i18n/translate";
import { particleShapes, type BurstOptions } from "../../kit/particles";
import { hudPalette } from "../../kit/palette";
import type { GameEvent } from "../../records";
import { gameSound } from "../../sound/gameSound";
import { flightComboColour, flightCoral, flightGold } from "../art/flightPalettes";
import { ringLevel, type FlightState, type FlightTag } from "../flightState";
import { showBanner, type FlightScene } from "./flightScene";
import { smokeShape } from "./sparks";

const { streak, ring: ringShape } = particleShapes;
const white = hudPalette.white;
const lightTeal = hudPalette.tealHi;

const burst = (scene: FlightScene, { x, y }: GameEvent, options: BurstOptions) =>
  scene.particles.burst(x, y, options, scene.random);

/** One circle that opens around a place. */
function openRing(scene: FlightScene, { x, y }: GameEvent, color: string, size: number): void {
  scene.particles.add({ x, y, vx: 0, vy: 0, life: 0.7, max: 0.7, size, color, gravity: 0, drag: 0, shape: ringShape });
}

const pulse = (scene: FlightScene) => {
  if (!scene.calm) scene.pulse = 1;
};

/**
 * Lets the lost multiplier break and fall. When the event comes, the state has already reset it, but the scene still
 * knows its level.
 */
function loseLevel({ level, lost }: FlightScene): void {
  if (level < 2) return;
  lost.level = level;
  lost.age = 0;
}

type Effect = (scene: FlightScene, event: GameEvent & { value: number }, state: FlightState) => void;

const effects: Readonly<Record<FlightTag, Effect | null>> = {
  ring(scene, event, { combo, p }) {
    const perfect = event.kind === "great";
    burst(scene, event, {
      n: perfect ? 40 : 24,
      speed: 42,
      life: 1,
      size: 1.5,
      colors: [flightGold, perfect ? white : flightComboColour(ringLevel(combo)), flightCoral],
      shape: streak,
    });
    burst(scene, event, { n: 14, speed: 15, life: 1.3, size: 1, colors: [flightGold, white, lightTeal], gravity: -16 });
    scene.flashes.push({ x: event.x, y: event.y, age: 0, great: perfect });
    if (perfect && !scene.calm) scene.whiteS = 0.1;
    const text = perfect ? translateFormat("Perfekt +{n}", { n: event.value }) : `+${event.value}`;
    scene.texts.add(text, event.x, event.y + p.ringR + 4, perfect ? flightGold : white, perfect ? 1.1 : 1);
    gameSound.pling(pentatonicStep(69, Math.min(9, combo)), perfect);
    gameSound.whoosh(true, 0.1);
  },
  level(scene, event) {
    const colour = flightComboColour(event.value);
    showBanner(scene, translateFormat("Kombo x{n}", { n: event.value }), colour, 1.4);
    openRing(scene, event, colour, 12);
    burst(scene, event, { n: 28, speed: 38, life: 0.9, size: 1.4, colors: [colour, white], shape: streak });
    pulse(scene);
    gameSound.arp(67 + 2 * event.value, [0, 4, 7, 12], 0.06, 0.1);
  },
  miss(scene, { x, y, value }, { p }) {
    const below = value < 0;
    loseLevel(scene);
    scene.texts.add(translate(below ? "Zu tief" : "Zu hoch"), x, y + (below ? 1 : -1) * (p.ringR + 4), "#c9cfdb", 1);
    gameSound.miss();
  },
  crash(scene, event) {
    loseLevel(scene);
    burst(scene, event, { n: 30, speed: 46, life: 1.6, size: 6, colors: ["#8a8f9c"], drag: 3.2, shape: smokeShape });
    burst(scene, event, {
      n: 22,
      speed: 80,
      life: 0.8,
      size: 1.8,
      colors: [flightGold, white, hudPalette.violet],
      shape: streak,
    });
    if (!scene.calm) scene.shakeS = 0.5;
    scene.redS = scene.calm ? 0.12 : 0.3;
    scene.texts.add(String(event.value).replace("-", "−"), event.x, event.y + 10, hudPalette.bad, 1.2);
    gameSound.thud(0.55);
    gameSound.noiseHit({ type: "lowpass", freq: 400, to: 90, dur: 1.4, gain: 0.45, attack: 0.02 });
  },
  zap(scene, event) {
    burst(scene, event, {
      n: 36,
      speed: 46,
      life: 0.8,
      size: 1.5,
      colors: [hudPalette.teal, lightTeal, white],
      shape: streak,
    });
    scene.texts.add(`+${event.value}`, event.x, event.y + 4, lightTeal, 1);
    gameSound.tone(1200, { to: 300, type: "square", dur: 0.25, gain: 0.06, lp: 4000 });
  },
  shield(scene, { x, y }) {
    const text = translate("Schild bereit");
    if (scene.banner) scene.texts.add(text, x, y + 12, lightTeal, 1.1, 1.4);
    else showBanner(scene, text, lightTeal, 1.6);
    gameSound.arp(79, [0, 7, 12], 0.07, 0.08);
  },
  shieldOn(scene, event) {
    openRing(scene, event, hudPalette.teal, 14);
    burst(scene, event, {
      n: 24,
      speed: 34,
      life: 0.8,
      size: 1.4,
      colors: [hudPalette.teal, lightTeal, white],
      shape: streak,
    });
    gameSound.power();
  },
  // The landing itself shows that the flight has ended.
  end: null,
};

export function playFlightEvent(scene: FlightScene, event: GameEvent<FlightTag>, state: FlightState): void {
  effects[event.tag]?.(scene, { ...event, value: event.value ?? 0 }, state);
}

/** Celebrates a new best score, once per run. */
export function celebrateRecord(scene: FlightScene): void {
  scene.isRecordShown = true;
  scene.banner = { text: translate("Rekordflug!"), colour: flightGold, age: 0, duration: 2.4 };
  scene.particles.burst(
    scene.x,
    scene.alt,
    { n: 46, speed: 48, life: 1.2, size: 1.6, colors: [flightGold, white, flightCoral], shape: streak },
    scene.random,
  );
  pulse(scene);
  gameSound.arp(76, [0, 4, 7, 12, 16], 0.07, 0.12);
}

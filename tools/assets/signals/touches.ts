import { chance } from "../kit/chance";
import { samplesOf, type Sound } from "../sound/finished";
import { clack, strike, type Mode } from "../sound/struck";

interface Touch {
  seconds: number;
  /** Blows onto wood, one after the other: when, how high, how strong. */
  blows: readonly (readonly [at: number, hz: number, strength: number])[];
  /** 0 dull, 1 ringing. */
  ring: number;
}

/** Sounds for buttons and switches: a finger taps on small wooden things. */
const touches: Readonly<Record<string, Touch>> = {
  so_ui_back_01: {
    seconds: 0.06,
    blows: [
      [0, 880, 1],
      [0.016, 660, 0.9],
    ],
    ring: 0.1,
  },
  so_ui_click_01: { seconds: 0.03, blows: [[0, 1450, 1]], ring: 0 },
  so_ui_confirm_01: {
    seconds: 0.29,
    blows: [
      [0, 1046.5, 0.8],
      [0.07, 1568, 1],
    ],
    ring: 0.6,
  },
  so_ui_confirm_02: {
    seconds: 0.52,
    blows: [
      [0, 1046.5, 0.8],
      [0.08, 1318.5, 0.9],
      [0.16, 1568, 1],
    ],
    ring: 1,
  },
  so_ui_pop_01: { seconds: 0.1, blows: [[0, 620, 1]], ring: 0.2 },
  so_ui_select_01: { seconds: 0.04, blows: [[0, 1760, 1]], ring: 0 },
  so_ui_tick_01: { seconds: 0.03, blows: [[0, 2350, 1]], ring: 0 },
  so_ui_toggle_01: {
    seconds: 0.11,
    blows: [
      [0, 1100, 0.8],
      [0.042, 1470, 1],
    ],
    ring: 0.1,
  },
};

function touched(name: string, { seconds, blows, ring }: Touch): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  for (const [at, hz, strength] of blows) {
    const modes = [
      [1, 1, 0.05 + 0.42 * ring],
      [3.93, 0.28, 0.03 + 0.1 * ring],
      [9.2, 0.1, 0.012],
    ].map(([ratio, gain, fade]): Mode => ({ hz: hz * ratio, gain, seconds: fade }));
    strike(out, modes, draw, { at, strength, contactS: 0.00015 });
    clack(out, draw, { at, strength: 0.18 * strength, hz: 4000, seconds: 0.0012 });
  }
  return [out];
}

export const touchSounds = Object.fromEntries(
  Object.entries(touches).map(([id, touch]) => [id, () => touched(id, touch)]),
);

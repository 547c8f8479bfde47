import { type LinearColour, srgbToLinear } from "../../../../src/core/colour";
import { smoothStep } from "../../../../src/core/easing";
import { clamp } from "../../../../src/core/numbers";
import type { Pixels } from "../../kit/images";
import { noise3 } from "../../kit/noise";
import { eyeSpotAt } from "../body/eyes";
import { type Colour, paintedEar, paintedFace, type Person } from "./face";
import { eyeField, faceField, unrolledAt } from "./layout";

/** Red, green and blue, 0 to 255. Their luminances are near 0.4, 0.16 and 0.04. */
export const tones = { hell: [213, 159, 129], mittel: [149, 102, 76], dunkel: [81, 52, 40] } as const satisfies Record<
  string,
  Colour
>;
export type Tone = keyof typeof tones;

const size = 1024;
/** Angle of the ears around the neck, in radians from the nose. */
const earAngle = 1.5;

/** The picture of a whole skin, with the open eyes in their own field. */
export function skinPicture(tone: Tone, person: Person): Pixels {
  const data = new Uint8Array(size * size * 3);
  for (let row = 0; row < size; row++) {
    for (let column = 0; column < size; column++) {
      const [u, v] = [(column + 0.5) / size, (row + 0.5) / size];
      const colour = u >= eyeField[0] && v < eyeField[3] ? eyeColour(u, v) : skinColour(u, v, tones[tone], person);
      data.set(
        colour.map((channel) => clamp(Math.round(channel), 0, 255)),
        (row * size + column) * 3,
      );
    }
  }
  return { width: size, height: size, channels: 3, data };
}

/** Mean colour of the bare skin, as linear light. */
export function meanSkin(tone: Tone, person: Person): LinearColour {
  const places = Array.from({ length: 2500 }, (_, i) => [
    ((i % 50) + 0.5) / 50,
    0.7 + (0.28 * Math.floor(i / 50)) / 50,
  ]);
  const lights = places.map(([u, v]) =>
    skinColour(u, v, tones[tone], person).map((channel) => srgbToLinear(channel / 255)),
  );
  return [0, 1, 2].map((i) =>
    Number((lights.reduce((sum, light) => sum + light[i], 0) / lights.length).toFixed(4)),
  ) as LinearColour;
}

function skinColour(u: number, v: number, tone: Colour, person: Person): Colour {
  const isHead = v < faceField[3] + 0.02;
  const { angle, y } = unrolledAt(u, v);
  // Noise is read in space, so that no seam shows where the unrolled head meets itself.
  const [x, high, z] = isHead ? [Math.sin(angle) * 0.085, y, Math.cos(angle) * 0.085] : [u * 1.84, v * 5, 0];
  const even = noise3(x * 50, high * 50, z * 50) - 0.5;
  const blotches = smoothStep(0.66, 0.86, noise3(x * 230, high * 230, z * 230, 1)) * (0.02 + 0.045 * person.age);
  const fine = noise3(x * 900, high * 900, z * 900, 2);
  const bare = tone.map(
    (channel, i) => channel * (1 + 0.05 * even + 0.025 * (fine - 0.5) - blotches * (0.6 + 0.3 * i)),
  ) as unknown as Colour;
  if (!isHead) return bare;
  const face = Math.abs(angle) < 1.5 ? paintedFace(bare, Math.sin(angle) * 0.106, y, fine, person) : bare;
  return paintedEar(face, (Math.abs(angle) - earAngle) * 0.085, y);
}

function eyeColour(u: number, v: number): Colour {
  const { x, y, toLid } = eyeSpotAt(u, v);
  const away = Math.hypot(x, y - 0.0004);
  const iris: Colour = [98 - 5000 * away, 70 - 3000 * away, 44];
  const colour: Colour =
    away < 0.0022 ? [14, 11, 10] : away < 0.0054 ? iris : away < 0.006 ? [44, 34, 28] : [226, 218, 212];
  // Lashes, and the shadow of the upper lid.
  const light = smoothStep(0.0002, 0.0011, toLid) * (0.72 + 0.28 * smoothStep(0.001, 0.0035, toLid));
  return [
    colour[0] * light + 22 * (1 - light),
    colour[1] * light + 16 * (1 - light),
    colour[2] * light + 13 * (1 - light),
  ];
}

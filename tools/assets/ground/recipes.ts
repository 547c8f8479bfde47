import { clamp } from "../../../src/core/numbers";
import { Field } from "../kit/field";
import { greyPixels, jpg, type Pixels } from "../kit/images";
import { rampColour } from "../kit/ramp";
import { evened, normalMap } from "../kit/relief";
import type { Recipes } from "../recipes";
import { photoKind, photoNames } from "./files";
import { type Surface, surfaces } from "./surfaces";

export const recipes: Recipes = Object.fromEntries(
  photoNames.map((file) => [`world/textures/${file}`, () => texture(file)]),
);

// Most surfaces are painted twice as fine as they are stored, or thin blades would get ragged edges.
function texture(file: string): Promise<Uint8Array> {
  const { surface: name, kind, sizePx } = photoKind(file);
  const surface = surfaces[name];
  const { heights, shades, growth } = surface.build(name, sizePx > 1024 ? sizePx : 2 * sizePx, surface.metres);
  const small = (field: Field) => (field.size > sizePx ? field.halved() : field);
  if (kind === "nor_gl")
    return jpg(normalMap(small(heights), surface.reliefCm / 100 / surface.metres), { quality: 58, fullColour: true });
  const photo = surface.isFromAir || surface.isShuffled ? balanced(small(shades)) : withoutPatches(small(shades));
  return jpg(kind === "lum" ? greyPixels(photo) : coloured(photo, growth && small(growth), surface), { quality: 62 });
}

/**
 * Evens out the brightness. None of the picture's 8 × 8 parts may differ much from the mean, or one sees how often it
 * repeats.
 */
function withoutPatches(shades: Field): Field {
  let even = evened(evened(shades));
  for (let round = 0; round < 4 && unevenness(even) > 0.09; round++) even = evened(even, { radius: shades.size >> 5 });
  return even;
}

function unevenness(shades: Field): number {
  let parts = shades;
  while (parts.size > 8) parts = parts.halved();
  const mean = parts.mean();
  return Math.max(...parts.values.map((part) => Math.abs(part / mean - 1)));
}

/**
 * Brings the mean brightness to `mean` and keeps light and dark parts: from the air, and in masonry, they are what
 * counts.
 */
function balanced(shades: Field, mean = 0.47): Field {
  const factor = mean / shades.mean();
  return new Field(shades.size).paint((_u, _v, _old, x, y) => clamp(shades.at(x, y) * factor, 0, 1));
}

/**
 * Tints a photo without changing how bright it is: one of snow is as grey as one of asphalt, since the program brings
 * its own brightness.
 */
function coloured({ size, values }: Field, growth: Field | undefined, surface: Surface): Pixels {
  const data = new Uint8Array(size * size * 3);
  values.forEach((shade, i) => {
    const isGrown = growth !== undefined && growth.values[i] > 0.5;
    const colour = rampColour(isGrown ? surface.growth! : surface.colours, shade);
    const factor = (3 * 255 * shade) / (colour[0] + colour[1] + colour[2]);
    data.set(
      colour.map((channel) => Math.min(255, Math.round(channel * factor))),
      3 * i,
    );
  });
  return { width: size, height: size, channels: 3, data };
}

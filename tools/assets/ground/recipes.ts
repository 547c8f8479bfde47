import { greyPixels, jpg } from "../kit/images";
import { evened, normalMap } from "../kit/relief";
import type { Recipes } from "../recipes";
import { grass } from "./grass";
import type { GroundBuilder } from "./ground";

/** Name of the surface → its builder, and how high it stands out, as a share of the picture's width. */
const surfaces: Record<string, { build: GroundBuilder; depth: number }> = {
  grass_ground: { build: grass, depth: 0.02 },
};

export const recipes: Recipes = Object.fromEntries(Object.entries(surfaces).flatMap(([name, { build, depth }]) => [
  [`world/textures/${name}_lum_1k.jpg`, () => jpg(greyPixels(evened(build(name, 1024).shades)), { quality: 70 })],
  [`world/textures/${name}_nor_gl_1k.jpg`, () => jpg(normalMap(build(name, 1024).heights.halved(), depth), { quality: 75, fullColour: true })],
]));

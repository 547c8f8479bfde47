import { greyPixels, jpg } from "../kit/images";
import { evened, normalMap } from "../kit/relief";
import type { Recipes } from "../recipes";
import { surfaces } from "./surfaces";

// Photos are painted twice as fine as they are stored, or thin blades get ragged edges.
export const recipes: Recipes = Object.fromEntries(Object.entries(surfaces).flatMap(([name, { build, depth }]) => [
  [`world/textures/${name}_lum_1k.jpg`, () => jpg(greyPixels(evened(build(name, 2048).shades.halved())), { quality: 70 })],
  [`world/textures/${name}_nor_gl_1k.jpg`, () => jpg(normalMap(build(name, 1024).heights.halved(), depth), { quality: 75, fullColour: true })],
]));

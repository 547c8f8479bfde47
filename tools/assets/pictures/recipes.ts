import { jpg, png, webp } from "../kit/images";
import type { Recipes } from "../recipes";
import { outdoors, type Outdoors } from "./scenes/outdoors";
import { routes } from "./scenes/routes";
import { icon, layers, symbol } from "./sign/sign";

const wide = [1200, 525] as const;

const painted = (folder: string, scenes: Readonly<Record<string, Outdoors>>, size: readonly [number, number]): Recipes =>
  Object.fromEntries(Object.entries(scenes).map(([name, scene]) => [`${folder}/${name}.webp`, () => webp(outdoors(scene, size), { width: size[0] })]));

const { buchenhoehen, ...others } = routes;

export const recipes: Recipes = {
  ...Object.fromEntries(Object.entries(layers).map(([name, svg]) => [`intro/${name}.webp`, () => webp(svg, { quality: 90 })])),
  "screens/symbol.png": () => png(symbol),
  "icons/icon.png": () => png(icon(256, 0)),
  "icons/icon-192.png": () => png(icon(192, 0)),
  "icons/icon-512.png": () => png(icon(512, 0)),
  "icons/icon-maskable-512.png": () => png(icon(512, 0.25)),
  ...painted("illustrations/strecken", others, wide),
  // The program knows this one by its old ending.
  "illustrations/strecken/buchenhoehen.jpg": () => jpg(outdoors(buchenhoehen, wide), { width: wide[0], quality: 84 }),
};

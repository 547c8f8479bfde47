import { jpg, png, webp } from "../kit/images";
import type { Recipes } from "../recipes";
import { groups, groupSquares } from "./scenes/groups";
import { home } from "./scenes/home";
import { backdrop, notes } from "./scenes/notes";
import { outdoors, type Outdoors } from "./scenes/outdoors";
import { portraits } from "./scenes/portraits";
import { screens } from "./scenes/screens";
import { bikeOnTrainer, controller, grafik } from "./scenes/settings";
import { icon, layers, sign, symbol } from "./sign/sign";

type Size = readonly [width: number, height: number];
const wide: Size = [1200, 525];
const square: Size = [1200, 1200];

const illustrations = (folder: string, scenes: Readonly<Record<string, Outdoors>>, size: Size): Recipes =>
  Object.fromEntries(
    Object.entries(scenes).map(([name, scene]) => [
      `illustrations/${folder}/${name}.webp`,
      () => webp(outdoors(scene, size), { width: size[0] }),
    ]),
  );

const asJpg = (scene: Outdoors, size: Size) => () => jpg(outdoors(scene, size), { width: size[0], quality: 84 });

export const recipes: Recipes = {
  ...Object.fromEntries(
    Object.entries(layers).map(([name, svg]) => [`intro/${name}.webp`, () => webp(svg, { quality: 90 })]),
  ),
  "intro/sign.svg": () => new TextEncoder().encode(`${sign}\n`),
  "icons/icon.png": () => png(icon(256, 0)),
  "icons/icon-192.png": () => png(icon(192, 0)),
  "icons/icon-512.png": () => png(icon(512, 0)),
  "icons/icon-maskable-512.png": () => png(icon(512, 0.25)),
  // Android shows only the middle two thirds of these pictures, cut to the phone's own shape.
  "icons/android-icon.webp": () => webp(icon(432, 0.6), { quality: 90 }),
  "icons/android-start.webp": () => webp(symbol(864, 0.5), { quality: 90 }),

  "screens/symbol.png": () => png(symbol(512, 0.01)),
  ...Object.fromEntries(
    Object.entries(screens).map(([name, scene]) => [`screens/${name}.jpg`, asJpg(scene, [1600, 900])]),
  ),

  ...illustrations("home", home, wide),
  ...illustrations("einstellungen", { controller, trainer: bikeOnTrainer }, [1200, 750]),
  ...illustrations("einstellungen", { grafik }, wide),
  ...illustrations("gruppen", groups, [1200, 675]),
  ...illustrations("gruppen", groupSquares, square),
  ...illustrations("hinweise", notes, square),
  ...illustrations("profil", portraits, square),
  ...illustrations("hintergrund", { app: backdrop }, [900, 1600]),
};

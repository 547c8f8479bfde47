import sharp from "sharp";
import { introMotion } from "../../../src/app/intro/introMotion";
import { gameCatalog } from "../../../src/games/screens/gameCatalog";
import { illustrationAspect } from "../../../src/ui/illustrations";
import { routeCatalog } from "../../../src/world/routes/catalog";
import type { Contract } from "../contract";

const illustrations = [
  "einstellungen/controller",
  "einstellungen/grafik",
  "einstellungen/trainer",
  "gruppen/einladen",
  "gruppen/leer",
  "gruppen/verbinden",
  "gruppen/wartebereich",
  "gruppen/ziel",
  "hintergrund/app",
  "hinweise/geraete-leer",
  "hinweise/offline",
  "hinweise/training-fertig",
  "hinweise/verlauf-leer",
  "home/einstellungen",
  "home/gruppenfahrten",
  "home/mitfahren",
  "profil/frau",
  "profil/mann",
  ...gameCatalog.map(({ id }) => `spiele/${id}`),
  ...routeCatalog.map(({ id }) => `strecken/${id}`),
];

const stagePx = 1024;
const sizes: Readonly<Record<string, readonly [width: number, height: number]>> = {
  "screens/symbol.png": [512, 512],
  "icons/icon.png": [256, 256],
  "icons/icon-192.png": [192, 192],
  "icons/icon-512.png": [512, 512],
  "icons/icon-maskable-512.png": [512, 512],
  "icons/android-icon.webp": [432, 432],
  "icons/android-start.webp": [864, 864],
  ...Object.fromEntries(
    ["left", "right", "road", "wordmark", "logo"].map((name) => [`intro/${name}.webp`, [stagePx, stagePx]]),
  ),
  "intro/sign.svg": [stagePx, stagePx],
  ...Object.fromEntries(
    ["radwelt", "training", "verlauf", "minispiele", "geraete"].map((name) => [`screens/${name}.jpg`, [1600, 900]]),
  ),
};

export const contract: Contract = {
  files: [
    ...Object.keys(sizes),
    ...illustrations.map((name) => `illustrations/${name}.${name === "strecken/buchenhoehen" ? "jpg" : "webp"}`),
  ],
  cheapest: "icons/icon-192.png",
  faultsOf: async (file) => {
    const { width, height, hasAlpha } = await sharp(`assets/${file}`).metadata();
    const found = `is ${width} × ${height}`;
    if (file in sizes) {
      const [wantedWidth, wantedHeight] = sizes[file];
      if (width !== wantedWidth || height !== wantedHeight) return [`${found}, not ${wantedWidth} × ${wantedHeight}`];
      if (/^intro|symbol/.test(file) && !hasAlpha) return ["is not transparent"];
      return /road|logo/.test(file) ? holesInRoad(file) : [];
    }
    const aspect = illustrationAspect(file.replace(/^illustrations\/|\.\w+$/g, ""));
    const [across, down] = aspect.split(" / ").map(Number);
    return [
      ...(Math.abs(width / height / (across / down) - 1) > 0.005 ? [`${found}, not ${aspect}`] : []),
      ...(Math.max(width, height) < 1200 ? [`${found}: too small for a large screen`] : []),
    ];
  },
};

/** Finds places where the intro's light leaves the painted road: it is only seen there. */
async function holesInRoad(file: string): Promise<string[]> {
  const data = await sharp(`assets/${file}`).ensureAlpha().raw().toBuffer();
  return introMotion(stagePx)["tni-road-dot"].frames.flatMap(({ transform }) => {
    const [x, y] = String(transform)
      .match(/[\d.]+(?=px)/g)!
      .map((px) => Math.round(Number(px)));
    return data[4 * (y * stagePx + x) + 3] < 250 ? [`has no road at ${x}, ${y}`] : [];
  });
}

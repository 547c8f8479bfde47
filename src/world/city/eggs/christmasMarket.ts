import { type Group, MeshBasicMaterial, Vector3 } from "three";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { placedInstances, white } from "../placements";
import type { CityExtrasContext } from "../records";
import { addFigure } from "./eggFigure";
import {
  addEggMover,
  type BuildCityEgg,
  eggGroup,
  eggMesh,
  isChristmasSeason,
  lcgRandom,
  ownedMaterial,
  shapeOf,
} from "./eggScene";

const huts = [
  [-6.5, 0.5],
  [-2.2, -0.6],
  [2.2, -0.6],
  [6.5, 0.5],
] as const;
const tiers = [
  { y0: 0.7, y1: 2.6, r: 1.9 },
  { y0: 2, y1: 3.9, r: 1.45 },
  { y0: 3.2, y1: 5.1, r: 1 },
  { y0: 4.4, y1: 6.4, r: 0.6 },
];
const treeZ = -4.2;
/**
 * Heights between which the lantern hangs, and its place. It hangs from the middle of the chain of bulbs: in front of a
 * hut, its glare would lie over the customers' heads.
 */
const lantern = { low: 2.42, high: 2.66, z: 2 };
const stockColors = [0xe0483a, 0xf2d9a0, 0x4f8a4a, 0xe8a83c, 0xf6eedc];
const bulbColors = [0xffd890, 0xff6a5a, 0xffe36a, 0xfff2d8];

/** Huts and a tree full of lights. They always shine, and brightly at night and before Christmas. */
export const buildWeihnachtsmarkt: BuildCityEgg = function* (site, ctx) {
  const { kit, late } = ctx;
  const random = lcgRandom(Math.round(3 * site.d));
  const scene = eggGroup(site, ctx);
  eggMesh(ctx, scene, addMarket, kit.plain, "buden", true);
  if (late()) yield;

  const shine = ownedMaterial(ctx, new MeshBasicMaterial({ name: "city-markt-licht", vertexColors: true }));
  eggMesh(ctx, scene, (to) => addLights(to, random), shine, "lichter");
  shineOnMarket(ctx, scene);
  const least = isChristmasSeason() ? 0.85 : 0.35;
  let last = -1;
  addEggMover(ctx, site, 400, (t) => {
    const level = Math.max(least, 0.35 + 0.65 * kit.night.value);
    const now = Math.round(level * (0.94 + 0.06 * Math.sin(3.1 * t)) * 100) / 100;
    if (now === last) return;
    last = now;
    shine.color.setScalar(now);
  });
  yield;
};

/**
 * Bulbs light nothing by themselves: a lantern throws its pool of light on the ground, and each counter shines on goods
 * and faces like a shop window.
 */
function shineOnMarket(ctx: CityExtrasContext, scene: Group): void {
  const { kit, disposables } = ctx;
  const { low, high, z } = lantern;
  const shape = shapeOf((to) => to.box(-0.1, low, -0.1, 0.1, high, 0.1, 0xffe2a8));
  const mesh = placedInstances(shape, kit.plain, [{ x: 0, y: 0, z, yaw: 0, s: 1, c: 0 }], "city-markt-laterne", white);
  Object.assign(mesh.userData, { lampHead: [0, (low + high) / 2, 0], sight: null });
  scene.add(mesh);
  scene.updateMatrix();
  const shops = huts.flatMap(([x, front]) =>
    [-1, 0, 1].map((along) => new Vector3(x + along, 0, front + 1.6).applyMatrix4(scene.matrix)),
  );
  disposables.push(shape, mesh, { dispose: kit.streetGlow.add({ lamps: [], shops }) });
}

function addMarket(to: ColorMeshBuilder): void {
  for (const [x, z] of huts) {
    const front = z + 1.1;
    to.box(x - 1.5, 0, z - 1.1, x + 1.5, 2.3, front, 0x7b5236);
    to.box(x - 1.35, 0.95, front, x + 1.35, 1.05, front + 0.35, 0xa8784c);
    // Goods on the counter, in a row.
    for (let i = 0; i < 8; i++)
      to.box(
        x - 1.2 + 0.3 * i,
        1.05,
        front + 0.06,
        x - 1.02 + 0.3 * i,
        1.2 + 0.05 * (i % 3),
        front + 0.24,
        [0xc8202a, 0xd6a842, 0xf2efe8, 0x3a7d4a][i % 4],
      );
    to.gable(x - 1.75, x + 1.75, z - 1.4, front + 0.4, 2.3, 0.95, true, 0xa8242a, undefined, undefined, 0x7b5236);
    to.beam([x - 1.6, 2.28, front + 0.38], [x + 1.6, 2.28, front + 0.38], 0.14, 0.14, 0x2d5a2e);
  }
  to.ring(0, treeZ, 0, 0.8, 0.16, 0.14, 7, 0x5a4028);
  for (const { y0, y1, r } of tiers) to.ring(0, treeZ, y0, y1, r, 0, 9, 0x2a5a32, { keepDown: true });
  for (const x of [-7.8, 7.8]) to.ring(x, 2.05, 0, 3.6, 0.05, 0.04, 5, 0x4a4038);
  if (to.isPlain) return;
  const jackets = [0x2f4f86, 0xb8322c, 0x2f6e4a, 0xe8dcc0];
  huts.forEach(([x, z], i) =>
    addFigure(to, x + 0.5 - 0.3 * i, 0, z + 2.3, Math.PI, { top: jackets[i], leg: 0x2e3440, arme: "vorn" }),
  );
}

/** The lit inside of a hut, seen through its hatch: shelves full of things to buy. */
function addStock(to: ColorMeshBuilder, x: number, z: number): void {
  const face = (x0: number, y0: number, x1: number, y1: number, out: number, color: number) => {
    to.panel(
      [
        [x0, y0, z + out],
        [x1, y0, z + out],
        [x1, y1, z + out],
        [x0, y1, z + out],
      ],
      color,
      [0, 0, 1],
    );
  };
  face(x - 1.25, 1.05, x + 1.25, 2, 0, 0xc98338);
  if (to.isPlain) return;
  for (const shelf of [1.32, 1.62]) {
    face(x - 1.25, shelf - 0.03, x + 1.25, shelf, 0.005, 0x6e3f1c);
    for (let i = 0; i < 9; i++) {
      const left = x - 1.18 + 0.27 * i;
      face(
        left,
        shelf,
        left + 0.17,
        shelf + 0.1 + 0.04 * ((3 * i) % 4),
        0.005,
        stockColors[(i + Math.round(10 * shelf)) % stockColors.length],
      );
    }
  }
}

function addLights(to: ColorMeshBuilder, random: () => number): void {
  const bulb = (x: number, y: number, z: number, color: number, size = 0.08) =>
    to.box(x - size / 2, y - size / 2, z - size / 2, x + size / 2, y + size / 2, z + size / 2, color);
  for (const [x, z] of huts) {
    for (let i = 0; i < 9; i++) bulb(x - 1.5 + (3 * i) / 8, 2.2, z + 1.56, 0xffd890);
    to.box(x - 1.2, 1.9, z + 1.03, x + 1.2, 1.96, z + 1.14, 0xffe2a8);
    addStock(to, x, z + 1.11);
  }
  for (let k = 0; k < 40; k++) {
    const { y0, y1, r } = tiers[k % tiers.length];
    const up = random();
    const angle = 2 * Math.PI * random();
    const out = r * (1 - 0.8 * up);
    bulb(
      out * Math.cos(angle),
      y0 + (y1 - y0) * 0.8 * up,
      treeZ + out * Math.sin(angle),
      bulbColors[k % bulbColors.length],
    );
  }
  to.ring(0, treeZ, 6.15, 6.48, 0.05, 0.22, 5, 0xffe36a, { keepDown: true });
  to.ring(0, treeZ, 6.48, 6.8, 0.22, 0, 5, 0xffe36a);
  for (let i = 0; i < 25; i++) {
    const n = -1 + (2 * i) / 24;
    bulb(6.5 * n, 3.4 - 0.7 * (1 - n * n), 2, bulbColors[i % bulbColors.length]);
  }
}

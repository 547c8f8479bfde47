import { MeshStandardMaterial } from "three";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { addExtrudedPolygon, circlePoints } from "./eggFigure";
import { addEggMover, type BuildCityEgg, eggGroup, eggMesh, lcgRandom, ownedMaterial } from "./eggScene";

const heart = 0xd0202e;
const steel = 0xc8ccd2;
const lockColors = [0xd0202e, 0xe8c22a, 0x2f7fd0, 0x3aa055, 0xe0559a, 0xb8bcc4, 0xe07a2a, 0x7a4ab0];
const throwS = 1.8;

/** A great heart among the bridge's padlocks. Somebody throws its key into the river. */
export const buildSchloesser: BuildCityEgg = function* (site, ctx) {
  const { w, kit } = ctx;
  const bridge = w.scenery.citySites().find(({ kind }) => kind === "hohenzollern");
  const scene = eggGroup(site, ctx, bridge?.alt ?? site.alt);
  const lacquer = ownedMaterial(
    ctx,
    new MeshStandardMaterial({ vertexColors: true, metalness: 0.35, roughness: 0.32 }),
  );
  eggMesh(
    ctx,
    scene,
    (to) => {
      addHeart(to);
      addLocks(to, lcgRandom(Math.round(11 * site.d)));
    },
    lacquer,
    "herzschloss",
    true,
  );
  const doves = eggMesh(
    ctx,
    scene,
    (to) => {
      addDove(to.frame(-0.75, 2.08, 0, -Math.PI / 2));
      addDove(to.frame(-0.45, 2.08, 0, Math.PI / 2));
      to.frame();
    },
    kit.plain,
    "turteltauben",
    true,
  );
  const gold = ownedMaterial(
    ctx,
    new MeshStandardMaterial({
      color: 0xf0c860,
      metalness: 1,
      roughness: 0.18,
      emissive: 0xffc850,
      emissiveIntensity: 0.4,
    }),
  );
  const key = eggMesh(
    ctx,
    scene,
    (to) => {
      to.ring(0, 0, 0.04, 0.06, 0.05, 0.05, 10, 0xffffff, { keepDown: true });
      to.box(-0.01, 0.04, 0.04, 0.01, 0.06, 0.19, 0xffffff);
      for (const z of [0.14, 0.175]) to.box(0.01, 0.04, z, 0.045, 0.06, z + 0.015, 0xffffff);
    },
    gold,
    "schluessel",
  );
  key.visible = false;
  let thrownS = -1e6;
  addEggMover(ctx, site, 120, (t, { dist }) => {
    doves.position.y = 0.02 * Math.abs(Math.sin(1.3 * t));
    doves.rotation.y = 0.05 * Math.sin(0.9 * t);
    if (dist < 28 && t - thrownS > 8) thrownS = t;
    const share = (t - thrownS) / throwS;
    key.visible = share >= 0 && share < 1;
    if (!key.visible) return;
    key.position.set(0.3 + 0.8 * share, 1.6 + 4.2 * share - 7 * share * share, -0.2 - 5 * share);
    key.rotation.set(11 * t, 7 * t, 0);
  });
  yield;
};

function addHeart(to: ColorMeshBuilder): void {
  for (const side of [-1, 1]) addExtrudedPolygon(to, circlePoints(0.25 * side, 1.45, 0.29, 12), -0.1, 0.04, heart);
  addExtrudedPolygon(
    to,
    [
      [-0.53, 1.4],
      [0.53, 1.4],
      [0, 0.72],
    ],
    -0.1,
    0.04,
    heart,
  );
  addExtrudedPolygon(to, circlePoints(0, 1.32, 0.06, 10), 0.04, 0.055, 0xd6a842);
  to.box(-0.022, 1.14, 0.04, 0.022, 1.3, 0.055, 0xd6a842);
  const arch = Array.from({ length: 7 }, (_, i) => {
    const angle = (i * Math.PI) / 6;
    return [-0.18 * Math.cos(angle), 1.95 + 0.25 * Math.sin(angle), -0.03 - 0.13 * Math.sin(angle)] as const;
  });
  const path = [[-0.18, 1.62, -0.03] as const, ...arch, [0.18, 1.62, -0.03] as const];
  for (let i = 1; i < path.length; i++) to.beam(path[i - 1], path[i], 0.06, 0.06, steel);
}

function addLocks(to: ColorMeshBuilder, random: () => number): void {
  for (let i = 0; i < (to.isPlain ? 25 : 70); i++) {
    const [x, y] = [-1.4 + 2.8 * random(), 0.4 + 1.55 * random()];
    const half = 0.035 + 0.03 * random();
    if (Math.abs(x) < 0.6 && y > 0.65 && y < 1.8) continue;
    // Where two overlap, their colours would flicker in one plane.
    const z = 0.0003 * i;
    to.box(x - half, y - half, z - 0.03, x + half, y + half, z + 0.03, lockColors[i % lockColors.length]);
    for (const side of [-1, 1])
      to.box(
        x + 0.6 * half * side - 0.007,
        y + half,
        -0.007,
        x + 0.6 * half * side + 0.007,
        y + 1.9 * half,
        0.007,
        0xa8acb4,
      );
    to.box(
      x - 0.6 * half - 0.007,
      y + 1.9 * half,
      -0.007,
      x + 0.6 * half + 0.007,
      y + 1.9 * half + 0.014,
      0.007,
      0xa8acb4,
    );
  }
}

/** A dove that looks along z of the builder's frame. */
function addDove(to: ColorMeshBuilder): void {
  const white = 0xf6f4ee;
  to.ring(0, 0, 0, 0.08, 0.045, 0.07, 7, white, { keepDown: true });
  to.ring(0, 0, 0.08, 0.15, 0.07, 0.03, 7, white);
  to.box(-0.03, 0.05, -0.17, 0.03, 0.075, -0.04, white);
  to.box(-0.028, 0.13, 0.02, 0.028, 0.2, 0.08, white);
  to.box(-0.007, 0.155, 0.08, 0.007, 0.17, 0.105, 0xe0a050);
}

import { MeshBasicMaterial } from "three";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { skinColor } from "./eggFigure";
import {
  addEggMover,
  type BuildCityEgg,
  eggColors,
  eggGroup,
  eggInstances,
  eggMesh,
  instancePose,
  lcgRandom,
  ownedMaterial,
  shapeOf,
} from "./eggScene";

const { red } = eggColors;
/** Steps of the gnomes' stairs from the top down: height, and where each begins behind the scene. */
const steps = [
  { y: 0.45, z: -2.35 },
  { y: 0.3, z: -2.03 },
  { y: 0.15, z: -1.71 },
];
const treadM = 0.32;

/** House gnomes, who work at night. Somebody has strewn peas on their stairs. */
export const buildHeinzel: BuildCityEgg = function* (site, ctx) {
  const { kit, disposables } = ctx;
  const random = lcgRandom(Math.round(13 * site.d));
  const scene = eggGroup(site, ctx);
  eggMesh(
    ctx,
    scene,
    (to) => {
      for (const { y, z } of steps) to.box(-1.1, -0.2, z, 1.1, y, z + treadM, 0x9c958a);
      for (let i = 0; i < 34; i++) {
        const [x, z] = [-1.2 + 2.6 * random(), -2.2 + 2.4 * random()];
        const y = Math.abs(x) <= 1.1 ? (steps.find((step) => z >= step.z && z < step.z + treadM)?.y ?? 0) : 0;
        to.box(x - 0.015, y, z - 0.015, x + 0.015, y + 0.03, z + 0.015, 0x6aa53a);
      }
      to.ring(1.5, 0.4, 0.01, 0.1, 0.09, 0.07, 7, red);
      to.beam([1.5, 0.06, 0.4], [1.74, 0.04, 0.5], 0.07, 0.06, red);
      to.ring(-1.6, 0.2, 0, 0.26, 0.1, 0.13, 8, 0x6b4a2e);
    },
    kit.plain,
    "erbsen",
  );

  const each = kit.isPlain ? 2 : 3;
  const crews = (["wichtel-besen", "wichtel-brot"] as const).map((name) => {
    const geometry = makeGnomeGeometry(name === "wichtel-besen");
    disposables.push(geometry);
    return eggInstances(ctx, scene, geometry, kit.plain, name, each);
  });
  const glow = ownedMaterial(ctx, new MeshBasicMaterial({ vertexColors: true }));
  const lantern = eggMesh(
    ctx,
    scene,
    (to) => {
      to.box(0.55, 0.45, -2.25, 0.65, 0.49, -2.15, 0x2a2a2c);
      to.ring(0.6, -2.2, 0.49, 0.65, 0.045, 0.045, 6, 0xffc870);
      to.ring(0.6, -2.2, 0.65, 0.71, 0.06, 0, 6, 0x2a2a2c);
    },
    glow,
    "laterne",
  );
  const shown = [...crews, lantern];
  for (const one of shown) one.visible = false;

  const { place, angles, put } = instancePose("YXZ", 1.4);
  addEggMover(ctx, site, 150, (t) => {
    const isNight = kit.night.value > 0.45;
    for (const one of shown) one.visible = isNight;
    if (!isNight) return;
    for (let k = 0; k < 2 * each; k++) {
      const hasBroom = k < each;
      const angle = (hasBroom ? 0.45 : 0.8) * t + (Math.PI * k) / each;
      const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
      const hasTripped = k === each && t % 9 < 1.1;
      place.set(2.6 * cos, hasTripped ? 0.05 : Math.abs(Math.sin(11 * t + k)) * 0.04, -0.3 + 0.9 * sin);
      angles.set(hasTripped ? -1.45 : 0, Math.atan2(-2.6 * sin, 0.9 * cos), hasBroom ? 0.15 * Math.sin(8 * t + k) : 0);
      put(crews[hasBroom ? 0 : 1], k % each);
    }
    for (const { instanceMatrix } of crews) instanceMatrix.needsUpdate = true;
  });
  yield;
};

/** A gnome with a broom, or with a loaf of bread. */
export function makeGnomeGeometry(hasBroom: boolean) {
  return shapeOf((to: ColorMeshBuilder) => {
    for (const x of [-0.045, 0.045]) {
      to.box(x - 0.035, 0, -0.04, x + 0.035, 0.04, 0.08, 0x3a2a1c);
      to.box(x - 0.025, 0.04, -0.025, x + 0.025, 0.16, 0.025, 0x4a4a3a);
    }
    to.ring(0, 0, 0.15, 0.36, 0.11, 0.09, 7, 0x6b4a2e, { keepDown: true });
    to.ring(0, 0, 0.21, 0.235, 0.112, 0.11, 7, 0x2a2018);
    to.ring(0, 0, 0.36, 0.46, 0.07, 0.065, 7, skinColor);
    to.ring(0, 0.04, 0.24, 0.41, 0.015, 0.065, 7, 0xf4f1ea, { keepDown: true });
    to.ring(0, 0, 0.44, 0.72, 0.08, 0, 7, red);
    if (hasBroom) {
      to.beam([0.1, 0.3, 0.08], [0.2, 0.02, 0.4], 0.018, 0.018, 0x7b5a3c);
      to.ring(0.2, 0.4, 0, 0.1, 0.06, 0.02, 6, 0xc9a85a);
    } else {
      to.box(-0.08, 0.25, 0.09, 0.08, 0.31, 0.17, 0xb07a3a, { top: 0xc8925a });
    }
    for (const x of [-0.1, 0.1]) to.beam([x, 0.34, 0], [x * 0.9, 0.27, 0.12], 0.035, 0.035, 0x6b4a2e);
  });
}

import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { addFigure } from "./eggFigure";
import { addEggMover, type BuildCityEgg, eggGroup, eggMesh } from "./eggScene";

const sand = 0xb8a478;

/** A child who builds the cathedral from sand. */
export const buildSanddom: BuildCityEgg = function* (site, ctx) {
  const { plain } = ctx.kit;
  const scene = eggGroup(site, ctx);
  eggMesh(
    ctx,
    scene,
    (to) => {
      to.ring(0, 0, -0.1, 0.05, 4.6, 4.2, 14, 0xdcc79a);
      addModel(to);
      to.ring(1.1, 0.9, 0.05, 0.32, 0.12, 0.15, 9, 0xe03a3a);
      to.beam([0.85, 0.07, 1.2], [0.6, 0.1, 1.5], 0.03, 0.03, 0xc9a070);
      to.box(0.48, 0.06, 1.45, 0.66, 0.09, 1.68, 0x3a8ad0);
      addBeachChair(to);
      to.ring(3.2, -2.6, 0, 2.2, 0.03, 0.03, 5, 0xe8e4da);
      to.ring(3.2, -2.6, 1.95, 2.3, 1.5, 0.5, 8, 0xf0c040, { keepDown: true });
      to.ring(3.2, -2.6, 2.3, 2.42, 0.5, 0, 8, 0xe03a3a);
      to.box(-3.2, 0.05, 0.6, -1.4, 0.08, 1.4, 0xe0559a);
    },
    plain,
    "sanddom",
    true,
  );
  const child = eggMesh(
    ctx,
    scene,
    (to) => {
      addFigure(to, 0, 0, 0, 1.2, { top: 0xf0c040, leg: 0x3a8ad0, haar: 0xc8a060, arme: "vorn" }, 0.6);
      to.beam([-0.18, 0.72, 0.08], [-0.5, 0.2, 0.2], 0.025, 0.025, 0xc9a070);
    },
    plain,
    "kind",
    true,
  );
  child.position.set(1.45, 0.06, 0.2);
  addEggMover(ctx, site, 120, (t) => {
    child.rotation.z = Math.max(0, Math.sin(5 * t)) * 0.12;
  });
  yield;
};

/** The cathedral of sand. Its west front looks to -x. */
function addModel(to: ColorMeshBuilder): void {
  const gull = 0xf6f4ee;
  for (const z of [-0.36, 0.36]) {
    to.ring(-0.9, z, 0.03, 0.28, 0.55, 0.34, 9, sand);
    to.box(-1.2, 0.05, z - 0.32, -0.6, 1.3, z + 0.32, sand);
    to.ring(-0.9, z, 1.3, 2.6, 0.34, 0, 6, sand);
  }
  to.box(-0.6, 0.05, -0.34, 0.9, 0.75, 0.34, sand);
  to.gable(-0.6, 0.9, -0.36, 0.36, 0.75, 0.4, true, sand);
  to.box(0, 0.05, -0.7, 0.45, 0.7, 0.7, sand);
  to.gable(0, 0.45, -0.7, 0.7, 0.7, 0.32, false, sand);
  to.apse(0.9, 0, 0, 0.05, 0.7, 0.34, 0.4, sand, sand);
  to.ring(0.22, 0, 1.05, 1.7, 0.09, 0, 6, sand);
  to.ring(-0.9, 0.36, 2.6, 2.68, 0.05, 0.08, 6, gull, { keepDown: true });
  to.box(-1.02, 2.68, 0.31, -0.82, 2.76, 0.41, gull);
  to.box(-1.08, 2.72, 0.33, -1, 2.82, 0.39, gull);
}

function addBeachChair(to: ColorMeshBuilder): void {
  const blue = 0x3a8ad0;
  to.frame(2.6, 0.05, -2, 0.35);
  to.box(-0.6, 0.3, -0.35, 0.6, 0.42, 0.35, 0xf2efe8);
  to.box(-0.62, 0, -0.4, 0.62, 0.3, 0.38, blue);
  to.box(-0.62, 0.42, -0.45, 0.62, 1.5, -0.35, blue);
  for (const x of [-0.65, 0.6]) to.box(x, 0.3, -0.45, x + 0.05, 1.5, 0.3, 0xf2efe8);
  to.box(-0.65, 1.5, -0.45, 0.65, 1.58, 0.35, blue);
  to.frame();
}

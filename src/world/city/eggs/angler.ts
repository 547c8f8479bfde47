import type { CityExtrasContext } from "../records";
import { type CityEggSite, rodM } from "../sites/eggs";
import { addFigure } from "./eggFigure";
import { addEggMover, type BuildCityEgg, eggGroup, eggMesh } from "./eggScene";

const roundS = 16;
/** The rod's tip, over the water behind the scene. */
const tip = [0.05, 3.1, -rodM] as const;
const highestM = 1.9;

/** An angler who catches a boot, again and again. */
export const buildAngler: BuildCityEgg = function* (site, ctx) {
  const { plain } = ctx.kit;
  const scene = eggGroup(site, ctx);
  const lowest = waterBehind(ctx, site) - scene.position.y - 0.3;
  eggMesh(
    ctx,
    scene,
    (to) => {
      const green = 0x4a6a3a;
      to.box(-0.75, 0, 0.05, -0.3, 0.28, 0.35, 0x3a5a6a, { top: 0x2f4a58 });
      addFigure(to, 0, 0, 0, Math.PI, { top: green, leg: 0x4a4438, haar: 0x9a9c9e, arme: "vorn" }, 0.95);
      to.ring(0, 0, 1.62, 1.65, 0.2, 0.2, 9, green, { keepDown: true });
      to.ring(0, 0, 1.65, 1.76, 0.11, 0.09, 9, green);
      to.beam([0.05, 1.05, -0.35], tip, 0.025, 0.025, 0x2a2a2c);
      to.ring(0.75, -0.4, 0, 0.3, 0.12, 0.15, 9, 0xd8d6d0);
      to.ring(-0.9, 0.6, 0, 2.6, 0.03, 0.03, 5, 0x8a8c90);
      for (let i = 0; i < 8; i++) {
        const [a, b] = [i, i + 1].map(
          (k) => [-0.9 + 1.4 * Math.cos((k * Math.PI) / 4), 2.05, 0.6 + 1.4 * Math.sin((k * Math.PI) / 4)] as const,
        );
        for (const way of [-1, 1]) to.panel([a, b, [-0.9, 2.55, 0.6]], i % 2 === 0 ? 0xc8202a : 0xf2efe8, [0, way, 0]);
      }
      addDog(to.frame(0.75, 0, 0.6, 0.8));
      to.frame();
    },
    plain,
    "angler",
    true,
  );
  const boot = eggMesh(
    ctx,
    scene,
    (to) => {
      to.box(-0.06, 0, -0.07, 0.06, 0.3, 0.07, 0x4a3a2a);
      to.box(-0.06, 0, 0.07, 0.06, 0.12, 0.22, 0x4a3a2a);
      to.box(-0.07, -0.03, -0.08, 0.07, 0, 0.23, 0x242428);
    },
    plain,
    "stiefel",
  );
  const line = eggMesh(ctx, scene, (to) => to.box(-0.006, -1, -0.006, 0.006, 0, 0.006, 0xe8e8ec), plain, "schnur");
  line.position.set(...tip);
  addEggMover(ctx, site, 200, (t) => {
    const share = (t % roundS) / roundS;
    const lift = share < 0.5 ? 0 : share < 0.65 ? (share - 0.5) / 0.15 : share < 0.9 ? 1 : (1 - share) / 0.1;
    const swing = lift === 1 ? 0.25 * Math.sin(4 * t) : 0;
    boot.position.set(tip[0] + 0.3 * swing, lowest + (highestM - lowest) * lift, tip[2]);
    boot.rotation.z = swing;
    line.scale.y = Math.max(0.05, tip[1] - boot.position.y - 0.3);
  });
  yield;
};

/** Altitude of the water six metres behind the scene, away from the road. */
function waterBehind({ w: { field }, heightAt }: CityExtrasContext, { x, z, yaw }: CityEggSite): number {
  const [wx, wz] = [x - 6 * Math.sin(yaw), z - 6 * Math.cos(yaw)];
  const river = field.riverClear(wx, wz) < 0 ? field.riverAt(wx, wz)?.alt : undefined;
  return field.waterAt(wx, wz) ?? river ?? heightAt(x, z) - 1;
}

function addDog(to: Parameters<typeof addFigure>[0]): void {
  const coat = 0x3a3a3c;
  to.box(-0.12, 0.28, -0.32, 0.12, 0.52, 0.3, coat);
  for (const x of [-0.08, 0.08])
    for (const z of [-0.25, 0.22]) to.box(x - 0.035, 0, z - 0.035, x + 0.035, 0.3, z + 0.035, coat);
  to.box(-0.09, 0.48, 0.25, 0.09, 0.7, 0.45, coat);
  to.box(-0.05, 0.5, 0.45, 0.05, 0.6, 0.58, 0x2a2a2c);
  to.beam([0, 0.5, -0.3], [0, 0.74, -0.46], 0.05, 0.05, coat);
}

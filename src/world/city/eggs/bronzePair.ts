import { MeshStandardMaterial } from "three";
import { addFigure } from "./eggFigure";
import { addEggMover, type BuildCityEgg, eggGroup, eggMesh, ownedMaterial } from "./eggScene";

const light = 0x7a5d3a;
const dark = 0x5a4428;

/** Two statues. Everybody touches the stout one's nose, for luck. */
export const buildTuennes: BuildCityEgg = function* (site, ctx) {
  const { kit } = ctx;
  const scene = eggGroup(site, ctx);
  eggMesh(
    ctx,
    scene,
    (to) => {
      to.box(-1.1, -0.2, -0.65, 1.1, 0.08, 0.65, 0x9c988f);
      to.box(-0.95, 0.08, -0.5, 0.95, 0.6, 0.5, 0xb4b0a8);
    },
    kit.plain,
    "sockel",
    true,
  );
  const bronze = ownedMaterial(ctx, new MeshStandardMaterial({ vertexColors: true, metalness: 0.7, roughness: 0.48 }));
  eggMesh(
    ctx,
    scene,
    (to) => {
      addFigure(
        to,
        -0.42,
        0.6,
        0,
        -0.25,
        { top: light, leg: dark, haar: dark, haut: light, bauch: true, arme: "vorn" },
        0.93,
      );
      addFigure(to, 0.45, 0.6, 0, 0.25, { top: dark, leg: dark, haar: dark, haut: light, rock: dark }, 1.07);
      to.frame(0.45, 0.6, 0, 0.25, 1.07).ring(0, 0.02, 1.73, 1.81, 0.14, 0.12, 8, dark, { keepDown: true });
      to.frame();
    },
    bronze,
    "figuren",
    true,
  );
  const gold = ownedMaterial(
    ctx,
    new MeshStandardMaterial({
      color: 0xe6c169,
      metalness: 1,
      roughness: 0.2,
      emissive: 0xffd27a,
      emissiveIntensity: 0,
    }),
  );
  // Metres from the middle of the head to its nose. The face is turned a little.
  const out = 0.115;
  const nose = eggMesh(
    ctx,
    scene,
    (to) => to.box(-0.035, -0.0325, -0.055, 0.035, 0.0325, 0.055, 0xffffff),
    gold,
    "nase",
  );
  nose.position.set(-0.42 + out * Math.sin(0.25), 2.088, out * Math.cos(0.25));
  addEggMover(ctx, site, 90, (t, { dist }) => {
    gold.emissiveIntensity = dist > 60 ? 0 : dist < 18 ? 0.35 + 0.35 * Math.max(0, Math.sin(6 * t)) : 0.08;
  });
  yield;
};

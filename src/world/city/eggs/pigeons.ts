import { Color } from "three";
import { smoothUnit } from "../../../core/easing";
import { addFigure } from "./eggFigure";
import {
  addEggMover,
  type BuildCityEgg,
  eggColors,
  eggGroup,
  eggInstances,
  eggMesh,
  instancePose,
  isChimeMinute,
  lcgRandom,
  shapeOf,
} from "./eggScene";

const flightS = 14;
/**
 * Distance in metres at which a rider startles the pigeons. The road passes them at 28 m: they rise while riders still
 * have them ahead.
 */
const startledM = 50;

/** Pigeons around somebody with bread. They rise when a rider comes near, and with the bells. */
export const buildTauben: BuildCityEgg = function* (site, ctx) {
  const {
    kit: { plain, isPlain },
    disposables,
  } = ctx;
  const random = lcgRandom(Math.round(5 * site.d));
  const scene = eggGroup(site, ctx);
  eggMesh(
    ctx,
    scene,
    (to) => {
      const { wood } = eggColors;
      to.box(-1, 0.42, -2.3, 1, 0.48, -1.9, wood);
      to.box(-1, 0.55, -2.36, 1, 0.92, -2.3, wood);
      for (const x of [-0.85, 0.85]) to.box(x - 0.04, 0, -2.32, x + 0.04, 0.42, -1.92, 0x33373a);
      addFigure(
        to,
        0.2,
        0,
        -1.65,
        0,
        { top: 0x6a5a48, leg: 0x4a3e34, rock: 0x5a4a3a, haar: 0x9a9c9e, arme: "vorn" },
        0.95,
      );
      to.box(0.24, 1.0, -1.36, 0.4, 1.2, -1.26, 0xc9a878);
      for (let i = 0; i < 40; i++) {
        const [x, z] = [-3 + 6 * random(), -1 + 4 * random()];
        to.box(x - 0.0125, 0, z - 0.0125, x + 0.0125, 0.025, z + 0.0125, 0xd8c89a);
      }
    },
    plain,
    "taubenfreund",
    true,
  );

  const geometry = makePigeonGeometry();
  disposables.push(geometry);
  const flock = Array.from({ length: isPlain ? 16 : 40 }, () => {
    const tint = random();
    return {
      tint,
      x: -3.5 + 7 * random(),
      z: -0.8 + 4.2 * random(),
      yaw: 2 * Math.PI * random(),
      angle: 2 * Math.PI * random(),
      r: 9 + 9 * random(),
      h: 14 + 12 * random(),
      phase: 10 * random(),
    };
  });
  const birds = eggInstances(ctx, scene, geometry, plain, "tauben", flock.length);
  const colour = new Color();
  flock.forEach(({ tint }, i) =>
    birds.setColorAt(i, colour.setRGB(0.85 + 0.3 * tint, 0.85 + 0.3 * tint, 0.9 + 0.25 * tint)),
  );

  const { place, angles, put } = instancePose("YXZ");
  let risenS = -1e6;
  let lookedS = -1;
  let isChiming = false;
  addEggMover(ctx, site, 260, (t, { dist }) => {
    if (Math.floor(t) !== lookedS) {
      lookedS = Math.floor(t);
      const isNow = isChimeMinute();
      if (isNow && !isChiming && t - risenS > flightS) risenS = t;
      isChiming = isNow;
    }
    if (dist < startledM && t - risenS > 18) risenS = t;
    const inAir = t - risenS;
    for (let i = 0; i < flock.length; i++) {
      const { x, z, yaw, angle, r, h, phase } = flock[i];
      const up = inAir > flightS ? 0 : smoothUnit((inAir - 0.05 * phase) / 1.6) * (1 - smoothUnit((inAir - 11) / 3));
      const s = angle + 0.55 * inAir;
      const groundX = x + 0.3 * Math.sin(0.3 * t + phase);
      const groundZ = z + 0.2 * Math.cos(0.27 * t + phase);
      place.set(
        groundX + (r * Math.cos(s) - groundX) * up,
        up * (h + 1.5 * Math.sin(2 * inAir + phase)),
        groundZ + (6 + 0.6 * r * Math.sin(s) - groundZ) * up,
      );
      const peck = 0.6 * Math.max(0, Math.sin(3 * t + 5 * phase)) ** 6 * (1 - up);
      // In the air they look where they fly.
      const flyYaw = Math.atan2(-Math.sin(s), 0.6 * Math.cos(s));
      angles.set(
        peck - 0.2 * up,
        up > 0.02 ? flyYaw : yaw + Math.sin(0.2 * t + phase),
        0.7 * up * Math.sin(24 * t + i),
      );
      put(birds, i);
    }
    birds.instanceMatrix.needsUpdate = true;
  });
  yield;
};

/** A pigeon that looks along z. */
function makePigeonGeometry() {
  return shapeOf((to) => {
    to.ring(0, 0, 0.05, 0.12, 0.05, 0.08, 6, 0xb8bcc4, { keepDown: true });
    to.ring(0, -0.01, 0.12, 0.19, 0.08, 0.04, 6, 0xb8bcc4);
    to.box(-0.035, 0.1, -0.2, 0.035, 0.125, -0.06, 0x9ea4ae);
    to.beam([0, 0.15, 0.05], [0, 0.23, 0.1], 0.05, 0.05, 0x6e7484);
    to.box(-0.028, 0.21, 0.075, 0.028, 0.265, 0.135, 0x6e7484);
    to.box(-0.008, 0.225, 0.135, 0.008, 0.24, 0.165, 0xd89a5a);
    for (const side of [-1, 1]) {
      to.box(side < 0 ? -0.1 : 0.07, 0.1, -0.12, side < 0 ? -0.07 : 0.1, 0.16, 0.05, 0x9ea4ae);
      to.box(0.03 * side - 0.006, 0, -0.01, 0.03 * side + 0.006, 0.06, 0.02, 0xc0605a);
    }
  });
}

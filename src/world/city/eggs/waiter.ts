import { Group } from "three";
import { clamp } from "../../../core/numbers";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { addFigure, skinColor } from "./eggFigure";
import { addEggMover, type BuildCityEgg, eggColors, eggGroup, eggMesh, shapeOf } from "./eggScene";

const { wood, red } = eggColors;
const jacket = 0x2b3f73;
const hoop = 0x3a3a3e;

/** A waiter who turns to whoever comes near, and lifts his wreath of glasses. */
export const buildKoebes: BuildCityEgg = function* (site, ctx) {
  const { plain } = ctx.kit;
  const scene = eggGroup(site, ctx);
  eggMesh(
    ctx,
    scene,
    (to) => {
      to.ring(1, -0.1, 0, 0.5, 0.3, 0.36, 12, wood);
      to.ring(1, -0.1, 0.5, 1, 0.36, 0.3, 12, wood, { top: 0x6f4628 });
      for (const [y, r] of [
        [0.16, 0.33],
        [0.47, 0.365],
        [0.8, 0.33],
      ])
        to.ring(1, -0.1, y, y + 0.06, r, r, 12, hoop, { keepDown: true });
      for (const [x, z] of [
        [0.9, -0.05],
        [1.1, -0.2],
        [1.05, 0.06],
      ])
        glass(to, x, 1, z);
      addFigure(to, 1.7, 0, -0.35, 1.25, { top: 0x2f6e4a, leg: 0x2e3440, arme: "vorn" });
      addFigure(to, 1.25, 0, 0.6, 2.6, { top: red, leg: 0x3a3a40, rock: 0x3a3a40, arme: "vorn" });
      // The sign hangs before the front edge of the beer hall's awning: further back it would poke through the cloth.
      to.beam([0, 2.36, -1], [0, 2.36, -0.6], 0.05, 0.05, hoop);
      to.ring(0, -0.7, 1.86, 2.31, 0.2, 0.2, 8, 0xc59a3a, { keepDown: true });
    },
    plain,
    "fass",
    true,
  );

  const waiter = new Group();
  waiter.position.set(-0.8, 0, 0.1);
  scene.add(waiter);
  eggMesh(
    ctx,
    waiter,
    (to) => {
      addFigure(to, 0, 0, 0, 0, { top: jacket, leg: 0x22305a, rock: 0x22305a, haar: 0x9a9c9e, einArm: true });
      to.box(-0.2, 0.86, 0.13, -0.06, 1, 0.2, 0x5a3a22);
    },
    plain,
    "koebes",
    true,
  );
  const shoulder = new Group();
  shoulder.position.set(0.24, 1.42, 0);
  waiter.add(shoulder);
  eggMesh(
    ctx,
    shoulder,
    (to) => {
      to.beam([0, 0, 0], [0, -0.3, 0.12], 0.1, 0.11, jacket);
      to.beam([0, -0.3, 0.12], [0, -0.42, 0.34], 0.08, 0.08, skinColor);
    },
    plain,
    "arm",
    true,
  );
  const wreath = eggMesh(ctx, shoulder, makeWreathGeometry(), plain, "kranz", true);
  wreath.position.set(0, -0.4, 0.38);

  let last = -1;
  let lift = 0;
  addEggMover(ctx, site, 120, (t, { lx, lz, dist }) => {
    const stepS = last < 0 ? 0 : clamp(t - last, 0, 0.1);
    last = t;
    const isNear = dist < 30;
    const wanted = clamp(Math.atan2(lx + 0.8, lz - 0.1), -1.1, 1.1);
    waiter.rotation.y += (wanted - waiter.rotation.y) * Math.min(1, 3 * stepS);
    lift += ((isNear ? 1 : 0) - lift) * Math.min(1, 2.5 * stepS);
    const pitch = -0.35 - 1.75 * lift + (isNear ? 0.08 * lift * Math.sin(5 * t) : 0);
    shoulder.rotation.x = pitch;
    wreath.rotation.x = -pitch;
  });
  yield;
};

/** A small glass of beer, with its foam. */
function glass(to: ColorMeshBuilder, x: number, y: number, z: number): void {
  to.ring(x, z, y, y + 0.14, 0.026, 0.027, 6, 0xe0a930);
  to.ring(x, z, y + 0.14, y + 0.18, 0.027, 0.028, 6, 0xf6f2e6);
}

/** A round tray below its handle, with ten glasses. */
export function makeWreathGeometry() {
  return shapeOf((to) => {
    to.ring(0, 0, -0.32, 0.02, 0.014, 0.014, 6, 0x6b6a66);
    to.ring(0, 0, -0.34, -0.3, 0.24, 0.24, 14, 0x6b6a66, { keepDown: true });
    for (let i = 0; i < 10; i++)
      glass(to, 0.175 * Math.cos((i * Math.PI) / 5), -0.3, 0.175 * Math.sin((i * Math.PI) / 5));
  });
}

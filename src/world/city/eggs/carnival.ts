import { Color } from "three";
import type { Point } from "../../mesh/polygons";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { addExtrudedPolygon, addFigure, circlePoints } from "./eggFigure";
import {
  addEggMover,
  type BuildCityEgg,
  eggColors,
  eggGroup,
  eggInstances,
  eggMesh,
  instancePose,
  lcgRandom,
  shapeOf,
} from "./eggScene";

const { red, white, gold, blue, green, pink } = eggColors;
const confetti = [red, white, gold, blue, green, pink];
const sweetColors = [gold, red, blue, green, pink, white];
const deckY = 1.78;

/** A float with a jester's head that throws sweets at the road, and guards who dance before it. */
export const buildKarneval: BuildCityEgg = function* (site, ctx) {
  const {
    kit: { plain, isPlain: isLow },
    disposables,
    late,
  } = ctx;
  const random = lcgRandom(Math.round(7 * site.d));
  const scene = eggGroup(site, ctx);
  eggMesh(
    ctx,
    scene,
    (to) => {
      addTrailer(to);
      addJester(to);
      addTractor(to);
      if (isLow) return;
      for (let i = 0; i < 70; i++) {
        const [x, z] = [-8 + 16 * random(), -2 + 9 * random()];
        to.panel(
          [
            [x, 0.02, z],
            [x + 0.09, 0.02, z],
            [x + 0.09, 0.02, z + 0.09],
            [x, 0.02, z + 0.09],
          ],
          confetti[i % confetti.length],
          [0, 1, 0],
        );
      }
    },
    plain,
    "wagen",
    true,
  );
  if (late()) yield;

  const crew = eggMesh(
    ctx,
    scene,
    (to) => {
      addFigure(to, -2.6, deckY, 0.2, 0, { top: gold, leg: blue, haar: red, arme: "beide" });
      addFigure(to, -1.4, deckY, -0.2, 0.3, { top: white, leg: red, haar: red, arme: "hoch" });
      addFigure(to, -0.3, deckY, 0.3, -0.2, { top: green, leg: white, arme: "hoch" });
    },
    plain,
    "jecken",
    true,
  );

  const guard = makeFunkenGeometry();
  disposables.push(guard);
  const guards = eggInstances(ctx, scene, guard, plain, "funken", isLow ? 4 : 6);
  guards.castShadow = true;
  const guardX = [-2.4, -1.9, -0.2, 0.3, 2, 2.5];

  const sweet = shapeOf((to) => to.box(-0.05, -0.03, -0.035, 0.05, 0.03, 0.035, white));
  disposables.push(sweet);
  const thrown = Array.from({ length: isLow ? 0 : 28 }, () => ({
    x0: -3 + 3.5 * random(),
    x1: -6 + 9 * random(),
    z1: 8.5 + 4.5 * random(),
    phase: random(),
  }));
  const sweets = thrown.length > 0 ? eggInstances(ctx, scene, sweet, plain, "kamelle", thrown.length) : undefined;
  const tint = new Color();
  thrown.forEach((_, i) => sweets!.setColorAt(i, tint.setHex(sweetColors[i % sweetColors.length])));
  if (sweets) sweets.count = 0;

  const { place, angles, put } = instancePose();
  addEggMover(ctx, site, 220, (t, { dist }) => {
    crew.position.y = Math.abs(Math.sin(4.2 * t)) * 0.12;
    crew.rotation.z = 0.025 * Math.sin(2.1 * t);
    for (let j = 0; j < guards.count; j++) {
      place.set(guardX[j], Math.abs(Math.sin(7 * t + j)) * 0.05, 5.2);
      angles.set(0, ((j % 2 === 0 ? -1 : 1) * Math.PI) / 2, 0.45 * Math.sin(7 * t + Math.floor(j / 2)));
      put(guards, j);
    }
    guards.instanceMatrix.needsUpdate = true;
    if (!sweets) return;
    sweets.count = dist <= 70 ? thrown.length : 0;
    for (let i = 0; i < sweets.count; i++) {
      const { x0, x1, z1, phase } = thrown[i];
      const flown = Math.min(1, ((t / 2.4 + phase) % 1) / 0.55);
      place.set(x0 + (x1 - x0) * flown, 3.2 + 3.5 * flown - 6.65 * flown * flown, 0.6 + (z1 - 0.6) * flown);
      // Sweets lie still once they have reached the ground.
      if (flown < 1) angles.set(9 * t + i, 7 * t, 0);
      else angles.set(0, i, 0);
      put(sweets, i);
    }
    sweets.instanceMatrix.needsUpdate = true;
  });
  yield;
};

function addTrailer(to: ColorMeshBuilder): void {
  for (const x of [-3.2, -1.6, 1.6, 3.2]) for (const z of [-1.15, 1.15]) wheel(to, x, z, 0.42, 0.28);
  to.box(-4, 0.6, -1.2, 4, 0.8, 1.2, 0x3a3a3e);
  for (let i = 0; i < 8; i++) to.box(-4 + i, 0.8, -1.3, -3 + i, 1.65, 1.3, i % 2 === 0 ? red : white);
  to.box(-4.08, 1.65, -1.38, 4.08, deckY, 1.38, gold);
  for (const x of [-3.8, -0.4]) {
    to.ring(x, -1.1, deckY, 5, 0.04, 0.04, 5, 0xdadada);
    for (let k = 0; k < 3; k++) {
      const y = 4.9 - 0.55 * k;
      const cloth: Point[] = [
        [x + 0.04, y, -1.1],
        [x + 0.04, y - 0.4, -1.1],
        [x + 0.75, y - 0.2, -1.1],
      ];
      for (const way of [-1, 1]) to.panel(cloth, k % 2 === 0 ? red : white, [0, 0, way]);
    }
  }
}

/** A wheel whose axle lies across the float. */
function wheel(to: ColorMeshBuilder, x: number, z: number, radius: number, wide: number): void {
  addExtrudedPolygon(to, circlePoints(x, radius, radius, 12), z - wide / 2, z + wide / 2, 0x242428);
  for (const side of [-1, 1])
    to.box(
      x - 0.3 * radius,
      0.7 * radius,
      z + (side * wide) / 2 - 0.02,
      x + 0.3 * radius,
      1.3 * radius,
      z + (side * wide) / 2 + 0.02,
      0xc9a227,
    );
}

/** The jester's head, which laughs at whoever rides past. */
function addJester(to: ColorMeshBuilder): void {
  const x = 1.9;
  const flesh = 0xf1c8a0;
  to.ring(x, 0, deckY, 2.5, 0.85, 1.05, 10, flesh);
  to.ring(x, 0, 2.5, 4.3, 1.05, 0.95, 10, flesh);
  to.ring(x, 1.12, 2.95, 3.3, 0.2, 0.16, 7, red, { keepDown: true });
  for (const side of [-1, 1]) {
    to.ring(x + 0.38 * side, 0.9, 3.4, 3.85, 0.2, 0.17, 8, white, { keepDown: true });
    to.box(x + 0.38 * side - 0.08, 3.5, 1.02, x + 0.38 * side + 0.08, 3.74, 1.12, 0x1b2a55);
    to.box(x + 1.0 * side - 0.14, 3, -0.2, x + 1.0 * side + 0.14, 3.6, 0.25, flesh);
    to.box(x + 0.38 * side - 0.24, 3.95, 0.86, x + 0.38 * side + 0.24, 4.02, 1.04, 0x5a3a22);
  }
  for (const [from, to2, y] of [
    [-0.5, -0.2, 2.68],
    [-0.22, 0.22, 2.58],
    [0.2, 0.5, 2.68],
  ])
    to.box(x + from, y, 0.92, x + to2, y + 0.16, 1.1, 0xa8182a);
  to.ring(x, 0, 4.25, 4.6, 1.04, 1.04, 12, gold, { keepDown: true });
  for (const [tip, color] of [
    [[0.75, 5.7, 0.1], red],
    [[1.9, 6.15, -0.1], white],
    [[3.05, 5.7, 0.1], red],
  ] as const) {
    to.beam([x, 4.55, 0], tip, 0.42, 0.42, color);
    to.ring(tip[0], tip[2], tip[1] - 0.02, tip[1] + 0.28, 0.17, 0.1, 7, gold, { keepDown: true });
  }
}

function addTractor(to: ColorMeshBuilder): void {
  const paint = 0x2f7d3a;
  for (const z of [-0.85, 0.85]) {
    wheel(to, -5.6, z, 0.75, 0.4);
    wheel(to, -7.1, z, 0.45, 0.28);
  }
  to.box(-7.6, 0.75, -0.45, -6, 1.5, 0.45, paint);
  to.box(-6.1, 0.75, -0.7, -5, 1.7, 0.7, paint);
  to.box(-6, 1.7, -0.65, -5.05, 2.5, 0.65, 0x9fc4d8);
  to.box(-6.1, 2.5, -0.75, -4.95, 2.62, 0.75, paint);
  to.ring(-7, 0.3, 1.5, 2.3, 0.06, 0.06, 5, 0x2a2a2c);
  to.beam([-5, 0.7, 0], [-4, 0.7, 0], 0.12, 0.12, 0x3a3a3e);
}

/** A guard in red and white, with a three-cornered hat. */
export function makeFunkenGeometry() {
  return shapeOf((to) => {
    addFigure(to, 0, 0, 0, 0, { top: red, leg: white, haar: white });
    for (const side of [-1, 1]) to.beam([-0.17 * side, 1.44, 0.115], [0.17 * side, 0.92, 0.115], 0.05, 0.02, white);
    to.ring(0, 0, 1.74, 1.84, 0.17, 0.15, 3, 0x1b1b1d, { keepDown: true });
    to.box(-0.02, 1.84, -0.02, 0.02, 1.98, 0.03, white);
  });
}

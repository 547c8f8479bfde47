import type { HeightAt } from "../../../../landscape/buildSite";
import type { Point } from "../../../../mesh/polygons";
import type { StoneMeshBuilder } from "../../../stone/stoneMeshBuilder";
import type { LandmarkBuilderSet } from "../../kit/assembleLandmark";
import { lantern } from "../../kit/details";
import { landmarkPalette, landmarkTiles } from "../../kit/landmarkPalette";
import { roundTower } from "../../kit/towers";
import { crenellations, roundArchOpening, wallWithOpenings } from "../../kit/walls";
import { castleOutline, floorY } from "./castleHill";
import { archRing, lamplight } from "./castleWindows";

const { stone, stoneLight, stoneDark, slate: slateGrey, roofRed, dark, iron, woodDark } = landmarkPalette;
const { rubble, fine, slate, plain, pave, boards } = landmarkTiles;
const wallTop = 9;
const halfThick = 0.9;

/** The ring wall with its walk and battlements. */
export function buildCurtain(b: StoneMeshBuilder): void {
  for (let i = 1; i < castleOutline.length; i++) {
    const [[x, z], [toX, toZ]] = [castleOutline[i - 1], castleOutline[i]];
    const length = Math.hypot(toX - x, toZ - z);
    b.frame(x, 0, z, Math.atan2(toZ - z, toX - x));
    b.box(-halfThick, -0.5, -halfThick, length + halfThick, wallTop, halfThick, stone, rubble, {
      top: fine,
      topColor: stoneLight,
      vary: 0.03,
    });
    b.box(0, wallTop - 0.35, halfThick - 0.1, length, wallTop, halfThick + 0.14, stoneLight, fine, {
      skip: ["-z"],
      vary: 0.02,
    });
    crenellations(b, 0, length, wallTop, 0.3, halfThick, stone, rubble, 1.05, 0.7, 1.05, 0.95);
    if (length <= 12) continue;
    for (let along = 5; along <= length - 3; along += 7.5) {
      const points = [along - 0.6, along + 0.6].flatMap((side): Point[] => [
        [side, -0.5, halfThick],
        [side, -0.5, halfThick + 1.4],
        [side, 6, halfThick + 0.3],
        [side, 6.6, halfThick],
      ]);
      b.hull(
        points,
        [
          [0, 1, 2, 3],
          [4, 5, 6, 7],
          [1, 5, 6, 2],
          [2, 6, 7, 3],
        ],
        stone,
        rubble,
      );
    }
  }
  b.frame();
  // Corners that have no tower.
  for (const i of [1, 3, 5, 7]) {
    const [x, z] = castleOutline[i];
    b.prism(x, z, -0.5, wallTop + 2, 1.7, 1.4, 8, stone, rubble, { top: null });
    b.prism(x, z, wallTop + 2, wallTop + 2.3, 1.55, 1.55, 8, stoneLight, fine, { base: true });
  }
}

const towers = [
  { x: 24, z: 6, top: 15, radius: 3.4, roof: { h: 7.5, color: slateGrey, tile: slate, over: 0.6 } },
  { x: 12, z: -21, top: 16, radius: 3.3, roof: { h: 8, color: slateGrey, tile: slate, over: 0.6 } },
  { x: -20, z: -15, top: 13.5, radius: 3.1, roof: undefined },
  { x: -16, z: 18, top: 12, radius: 2.8, roof: { h: 6, color: roofRed, tile: slate, over: 0.5 } },
] as const;

export function buildTowers({ stone: b, glow }: LandmarkBuilderSet, isHigh: boolean, groundAt: HeightAt): void {
  towers.forEach(({ x, z, top, radius, roof }, tower) => {
    // Towers stand out over the rock, which falls away below them, so their feet reach down to the ground.
    const out = 1 + (radius + 2) / Math.hypot(x, z);
    const foot = Math.min(-2, groundAt(x * out, z * out) - 1);
    b.prism(
      x,
      z,
      foot,
      -0.9,
      radius * (1.08 - 0.025 * (foot + 0.9)),
      1.08 * radius,
      isHigh ? 16 : 12,
      stoneDark,
      rubble,
      { top: null },
    );
    roundTower(b, x, z, -1, top, radius, isHigh ? 16 : 12, stone, roof, !roof);
    if (roof) finial(b, x, z, top + 0.5 + roof.h);
    if (!isHigh) return;
    for (let k = 0; k < 4; k++) {
      const turn = (k / 4) * 2 * Math.PI + 0.4;
      const y = -1 + (top + 1) * (k % 2 ? 0.7 : 0.45);
      for (const builder of [b, glow]) builder.frame(x, 0, z, turn);
      slit(b, tower === 0 && k === 1 ? glow : b, y, radius * (1 + (0.06 * (top - y)) / (top + 1)));
    }
    for (const builder of [b, glow]) builder.frame();
  });
}

/** An arrow slit between hewn stones, in a wall `away` metres from the frame's middle. */
function slit(b: StoneMeshBuilder, pane: StoneMeshBuilder, y: number, away: number): void {
  const [half, high] = [0.13, 1.4];
  pane.poly(
    [
      [-half, y, away + 0.01],
      [half, y, away + 0.01],
      [half, y + high, away + 0.01],
      [-half, y + high, away + 0.01],
    ],
    pane === b ? dark : lamplight,
    plain,
    { inside: [0, y, 0], vary: 0 },
  );
  for (const way of [-1, 1])
    b.box(
      Math.min(way * half, way * 0.42),
      y,
      away - 0.2,
      Math.max(way * half, way * 0.42),
      y + high,
      away + 0.12,
      stoneLight,
      fine,
      { skip: ["-z", "-y"] },
    );
  for (const [low, top] of [
    [y - 0.22, y],
    [y + high, y + high + 0.25],
  ])
    b.box(-0.5, low, away - 0.2, 0.5, top, away + 0.16, stoneLight, fine, { skip: ["-z"] });
}

export function finial(b: StoneMeshBuilder, x: number, z: number, tip: number): void {
  b.prism(x, z, tip - 0.3, tip + 1.3, 0.09, 0.03, 5, iron, plain, { vary: 0 });
  b.prism(x, z, tip + 0.1, tip + 0.42, 0.17, 0.17, 6, landmarkPalette.gold, plain, { vary: 0, base: true });
}

/** A small tower that grows out of a corner. */
export function turret(
  b: StoneMeshBuilder,
  x: number,
  z: number,
  heights: readonly [foot: number, body: number, eaves: number, tip: number],
  radius: number,
): void {
  const [foot, body, eaves, tip] = heights;
  b.prism(x, z, foot, body, 0.15 * radius, radius, 8, stoneLight, fine, { top: null });
  b.prism(x, z, body, eaves, radius, radius, 8, stone, rubble, { top: null });
  b.prism(x, z, eaves, tip, 1.27 * radius, 0, 8, slateGrey, slate, { vary: 0.02 });
}

const gate = { half: 1.9, spring: 3.4, front: 26.5, back: 20.5 } as const;

export function buildGatehouse(set: LandmarkBuilderSet, isHigh: boolean): void {
  const b = set.stone;
  const segments = isHigh ? 10 : 5;
  const opening = roundArchOpening(0, gate.half, floorY, floorY + gate.spring, segments);
  for (const front of [gate.front, gate.back])
    wallWithOpenings(b, -5.5, 5.5, -1, 14, front, 1, [opening], stone, rubble, {
      revealColor: stoneLight,
      reveal: fine,
    });
  for (const way of [-1, 1])
    b.box(Math.min(way * 4.5, way * 5.5), -1, 19.5, Math.max(way * 4.5, way * 5.5), 14, gate.front, stone, rubble, {
      skip: ["-y", "+y"],
      vary: 0.02,
    });
  b.box(-5.5, 13.6, 19.5, 5.5, 14, gate.front, stoneLight, fine, { skip: [] });
  b.box(-5.62, 9.4, 19.4, 5.62, 9.75, gate.front + 0.12, stoneLight, fine, { skip: [] });
  passage(b, isHigh ? 8 : 4);
  crenellations(b, -5.5, 5.5, 14, gate.front - 0.6, gate.front, stone, rubble, 0.95, 0.65, 1, 0.9);
  crenellations(b, -5.5, 5.5, 14, 19.5, 20.1, stone, rubble, 0.95, 0.65, 1, 0.9);
  for (const x of [-5.5, 5.5]) {
    turret(b, x, gate.front, [10, 11, 16.2, 19.2], 1);
    b.box(
      x - Math.sign(x) * 0.6 - 0.3 + 0.3 * Math.sign(x),
      14,
      20.1,
      x - Math.sign(x) * 0.3 + 0.3 * Math.sign(x) + 0.001,
      14.9,
      gate.front - 0.6,
      stone,
      rubble,
    );
  }
  archRing(b, 0, gate.half, floorY + gate.spring, 0.55, gate.front, 0.1, isHigh ? 13 : 7);
  frontWindows(set);
  for (const x of [-3.1, 3.1]) {
    b.beam([x, 4.75, gate.front], [x, 4.75, gate.front + 0.6], 0.08, 0.08, iron, plain, true);
    lantern(set.glow, b, x, 4.05, gate.front + 0.5, 0.42);
  }
  if (isHigh) gateFittings(b, opening.top);
}

/** Three windows above the gate, of which only the middle one is lit. */
function frontWindows({ stone: b, glow }: LandmarkBuilderSet): void {
  const z = gate.front;
  for (const x of [-2.8, 0, 2.8]) {
    const pane = x ? b : glow;
    pane.poly(
      [
        [x - 0.35, 10.8, z + 0.03],
        [x + 0.35, 10.8, z + 0.03],
        [x + 0.35, 12.4, z + 0.03],
        [x - 0.35, 12.4, z + 0.03],
      ],
      x ? dark : lamplight,
      plain,
      { inside: [x, 11, 0], vary: 0 },
    );
    for (const way of [-1, 1])
      b.box(
        Math.min(x + way * 0.35, x + way * 0.6),
        10.8,
        z - 0.05,
        Math.max(x + way * 0.35, x + way * 0.6),
        12.4,
        z + 0.2,
        stoneLight,
        fine,
        { skip: ["-z"] },
      );
    for (const [low, top] of [
      [10.55, 10.8],
      [12.4, 12.7],
    ])
      b.box(x - 0.7, low, z - 0.05, x + 0.7, top, z + 0.24, stoneLight, fine, { skip: ["-z"] });
  }
}

function passage(b: StoneMeshBuilder, segments: number): void {
  const { half, back } = gate;
  const [front, spring] = [gate.front - 1, floorY + gate.spring];
  for (const x of [-half, half])
    b.poly(
      [
        [x, floorY, back],
        [x, floorY, front],
        [x, spring, front],
        [x, spring, back],
      ],
      stoneDark,
      rubble,
      { inside: [3 * x, 2, back] },
    );
  for (let k = 0; k < segments; k++) {
    const [from, to] = [k, k + 1].map((one): readonly [number, number] => [
      half * Math.cos((Math.PI * one) / segments),
      spring + half * Math.sin((Math.PI * one) / segments),
    ]);
    b.poly(
      [
        [...from, back],
        [...to, back],
        [...to, front],
        [...from, front],
      ],
      stoneDark,
      rubble,
      { inside: [2 * (from[0] + to[0]), from[1] + to[1], back], vary: 0 },
    );
  }
  b.poly(
    [
      [-half, floorY + 0.02, 19.5],
      [half, floorY + 0.02, 19.5],
      [half, floorY + 0.02, 27],
      [-half, floorY + 0.02, 27],
    ],
    0x8a8270,
    pave,
    { inside: [0, -5, 20] },
  );
}

/** Portcullis and open doors. */
function gateFittings(b: StoneMeshBuilder, archAt: (x: number) => number): void {
  const z = gate.front - 0.5;
  for (let k = -3; k <= 3; k++)
    b.box(0.5 * k - 0.05, 2.1, z - 0.05, 0.5 * k + 0.05, archAt(0.5 * k) - 0.05, z + 0.05, iron, plain, {
      vary: 0,
      skip: [],
    });
  for (const y of [2.4, 3.3, 4.2]) {
    const half = Math.sqrt(gate.half ** 2 - Math.max(0, y - floorY - gate.spring) ** 2);
    b.box(-half, y - 0.05, z - 0.07, half, y + 0.05, z + 0.07, iron, plain, { vary: 0, skip: [] });
  }
  for (const way of [-1, 1]) {
    b.frame(way * gate.half, floorY, gate.back - 1, -way * (Math.PI / 2 - 0.25));
    b.box(Math.min(0, -way * 1.85), 0.05, -0.06, Math.max(0, -way * 1.85), 3.3, 0.06, woodDark, boards);
    b.frame();
  }
}

import { Group } from "three";
import type { Steps } from "../../../../core/steps";
import type { HeightAt } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import { assembleLandmark, type LandmarkBuilderSet, landmarkBuilders } from "../kit/assembleLandmark";
import { lantern } from "../kit/details";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import { framedWindow } from "../kit/openings";
import { aroundAxis, faceOutward, footBelow, frontSteps, roundRailing } from "../kit/rings";
import type { LandmarkLevel, LandmarkPlan } from "./landmarkBuilder";

const { white, granite, stoneLight, woodDark, woodGrey, iron, warmLight } = landmarkPalette;
const { rough, fine, plain, boards } = landmarkTiles;

/** Colour of weathered boards. Any darker, they look burnt in the shade. */
const bodyColour = 0x9c7c62;
const capColour = 0x94805c;
const turnPerS = 0.55;
const [baseM, bodyM, capM] = [4.5, 15, 15.5];
/** Height of the gallery. The sails' tips pass above its railing. */
const deckM = 4.1;
const eighthRad = Math.PI / 4;
/** Distance from an octagon's axis to the middle of a side, as a share of the radius of its corners. */
const flatShare = Math.cos(Math.PI / 8);

const bodyRadius = (y: number): number => 4.4 - (1.4 * (y - baseM)) / (bodyM - baseM);

/** A timber mill on a foundation of stone. Its sails turn before it, towards the road. */
export function* buildWindmill({ level, groundAt }: LandmarkPlan): Steps<Group> {
  const set = landmarkBuilders(11201);
  set.stone.sootH = 2;
  const isHigh = level === "high";
  base(set, isHigh, groundAt);
  yield;
  body(set, isHigh);
  yield;
  cap(set);
  yield;
  const model = yield* assembleLandmark("windmuehle", set, level);
  const wheel = new Group().add(yield* sails(level));
  const rotor = Object.assign(new Group(), { name: "windmuehle-rotor" }).add(wheel);
  rotor.position.set(0, 16.4, 4.8);
  rotor.rotation.x = -0.08;
  model.add(rotor);
  model.updateMatrixWorld(true);
  model.userData.tick = (timeS: number) => {
    wheel.rotation.z = -turnPerS * timeS;
  };
  return model;
}

/** The stone base with its gallery, from which the miller reaches the sails. */
function base({ stone: b, glow }: LandmarkBuilderSet, isHigh: boolean, groundAt: HeightAt): void {
  const foot = footBelow(groundAt, -4.7, -4.7, 4.7, 4.7, 1.5);
  b.prism(0, 0, foot, baseM, 5, 4.8, 8, granite, rough, { top: fine });
  b.prism(0, 0, deckM - 0.2, deckM, 6.4, 6.4, 16, woodGrey, boards, { base: true });
  const segments = isHigh ? 24 : 16;
  roundRailing(b, 6.2, deckM, 1.05, segments, woodDark, 0.1, isHigh ? 24 : 0);
  const struts = 16;
  for (let k = 0; k < struts; k++) {
    const rad = ((k + 0.5) * 2 * Math.PI) / struts;
    if (isHigh) b.beam(aroundAxis(4.6, 2.2, rad), aroundAxis(6.1, deckM - 0.2, rad), 0.16, 0.16, woodDark, plain);
  }
  const wall = 4.9 * flatShare;
  b.box(-0.8, 0, wall - 0.3, 0.8, 2.6, wall + 0.06, woodDark, boards);
  for (const x of [-1.05, 0.8]) b.box(x, -0.3, wall - 0.3, x + 0.25, 2.6, wall + 0.18, stoneLight, fine);
  b.box(-1.15, 2.6, wall - 0.3, 1.15, 2.92, wall + 0.22, stoneLight, fine, { skip: [] });
  b.box(-1.05, Math.min(-0.3, groundAt(0, wall + 0.7) - 0.3), wall - 0.3, 1.05, 0.02, wall + 0.6, stoneLight, fine);
  frontSteps(b, groundAt, 0, wall + 0.6, 2.1, 0.02);
  if (!isHigh) return;
  b.box(1.42, 2.5, wall - 0.1, 1.48, 2.56, wall + 0.4, iron, plain, { skip: [] });
  lantern(glow, b, 1.45, 2.06, wall + 0.3, 0.3);
}

function body(set: LandmarkBuilderSet, isHigh: boolean): void {
  const { stone: b, glow } = set;
  b.prism(0, 0, baseM, bodyM, bodyRadius(baseM), bodyRadius(bodyM), 8, bodyColour, boards, { top: null });
  for (let k = 0; k < 8; k++) {
    const rad = (k + 0.5) * eighthRad;
    b.beam(
      aroundAxis(bodyRadius(baseM) + 0.03, baseM, rad),
      aroundAxis(bodyRadius(bodyM) + 0.03, bodyM, rad),
      0.3,
      0.3,
      bodyColour,
      plain,
    );
  }
  b.prism(0, 0, bodyM, capM, 3.3, 3.3, 12, woodDark, boards, { base: true });
  for (const [y, side, light] of [
    [7.5, 1, warmLight],
    [10.8, 3, undefined],
    [8.6, 5, warmLight],
    [12.4, 7, undefined],
    [11.6, 2, undefined],
  ] as const) {
    for (const builder of [b, glow]) faceOutward(builder, side * eighthRad);
    // The wall leans back, but the window's frame stands upright before it.
    framedWindow(set, 0, y, bodyRadius(y) * flatShare, 0.8, 1, { frame: white, light, isFlat: !isHigh });
  }
  for (const builder of [b, glow]) builder.frame();
}

/** The mill's cap, shaped like a boat turned over. */
function cap({ stone: b }: LandmarkBuilderSet): void {
  const slices = 6;
  const section = (k: number): Point[] => {
    const z = -3.6 + (7.2 * k) / slices;
    const size = Math.sqrt(Math.max(0.15, 1 - (z / 3.9) ** 2));
    const [half, rise] = [3.4 * size, 3 * size];
    return [
      [-half, 0],
      [-0.84 * half, 0.5 * rise],
      [-0.45 * half, 0.86 * rise],
      [0, rise],
      [0.45 * half, 0.86 * rise],
      [0.84 * half, 0.5 * rise],
      [half, 0],
    ].map(([x, y]): Point => [x, capM + y, z]);
  };
  const inside: Point = [0, capM, 0];
  const own = b.varyColor(capColour, 0.03);
  for (let k = 0; k < slices; k++) {
    const [near, far] = [section(k), section(k + 1)];
    for (let i = 1; i < near.length; i++) {
      // Triangles: the two ends differ in width, so a face of four corners would not be flat.
      b.poly([near[i - 1], near[i], far[i]], own, boards, { inside, vary: 0 });
      b.poly([near[i - 1], far[i], far[i - 1]], own, boards, { inside, vary: 0 });
    }
  }
  b.poly(section(0), capColour, boards, { inside });
  b.poly(section(slices), bodyColour, boards, { inside });
  b.beam([0, 16.25, 2.6], [0, 16.4, 4.6], 0.5, 0.5, woodDark, plain);
  b.beam([0, 15.4, -3.2], [0, deckM + 0.9, -7.2], 0.26, 0.26, woodDark, plain, true);
}

/**
 * Four sails around their hub. Seen from the front, they turn clockwise, and the cloth of each trails behind its stock.
 */
function* sails(level: LandmarkLevel): Steps<Group> {
  const set = landmarkBuilders(11211);
  const { stone: b, cloth } = set;
  // Sails turn, so they have no foot at which soot could gather.
  b.sootH = cloth.sootH = Infinity;
  const bars = level === "high" ? 10 : 4;
  for (let k = 0; k < 4; k++) {
    const [cos, sin] = [Math.cos(2 * k * eighthRad), Math.sin(2 * k * eighthRad)];
    /** A point of this sail: metres out along its stock and across it. */
    const at = (along: number, across: number, z = 0): Point => [
      along * cos - across * sin,
      along * sin + across * cos,
      z,
    ];
    const half = (along: number) => 0.18 - (0.06 * along) / 11;
    const stock = [0, 11].flatMap((along) =>
      [-1, 1].flatMap((across) => [-0.12, 0.12].map((z) => at(along, across * half(along), z))),
    );
    b.hull(
      stock,
      [
        [0, 1, 5, 4],
        [2, 3, 7, 6],
        [0, 2, 6, 4],
        [1, 3, 7, 5],
        [4, 5, 7, 6],
      ],
      woodDark,
      plain,
    );
    const strip = (from: readonly [number, number], to: readonly [number, number], thickM: number) => {
      const [dx, dy] = [to[0] - from[0], to[1] - from[1]];
      const size = (0.5 * thickM) / Math.hypot(dx, dy);
      const corners = [from, to].flatMap(([along, across]) =>
        [-1, 1].flatMap((side) =>
          [-0.035, 0.035].map((z) => at(along - side * dy * size, across + side * dx * size, z)),
        ),
      );
      b.hull(
        corners,
        [
          [0, 1, 5, 4],
          [2, 3, 7, 6],
          [0, 2, 6, 4],
          [1, 3, 7, 5],
        ],
        0xe8e0cc,
        plain,
      );
    };
    strip([2, 2.1], [11, 2.1], 0.09);
    for (let bar = 0; bar < bars; bar++) {
      const along = 2 + (9 * bar) / (bars - 1);
      strip([along, 0.1], [along, 2.1], 0.07);
    }
    cloth.poly([at(2.2, 0.3, -0.05), at(10.8, 0.3, -0.05), at(10.8, 2, -0.05), at(2.2, 2, -0.05)], 0xb8a88a, plain, {
      vary: 0.03,
    });
  }
  b.box(-0.5, -0.5, -0.3, 0.5, 0.5, 0.35, iron, plain, { skip: [] });
  return yield* assembleLandmark("windmuehle-fluegel", set, level);
}

import type { Group } from "three";
import { smoothStep } from "../../../../core/easing";
import type { Steps } from "../../../../core/steps";
import type { Point } from "../../../mesh/polygons";
import { roadHalfWidthM } from "../../../routes/roadProfile";
import { assembleLandmark, landmarkBuilders } from "../kit/assembleLandmark";
import { bandAlong, type BandDaylight, besidePath, type PathRow } from "../kit/bandAlong";
import { lantern, lanternShine } from "../kit/details";
import { lightGround, litGround, type LitPoint } from "../kit/floodlights";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import type { LandmarkPlan } from "./landmarkBuilder";

const { stone, stoneLight, granite } = landmarkPalette;
const { rubble, fine, plain } = landmarkTiles;
const concrete = 0x9c978e;
/** Share of the daylight that reaches the ceiling next to the wall, the darkest place inside. */
const deepest = 0.24;
/** Colour of the snow on the roof, as bright as that on the slope beside it. */
const snow = 0xd3dae4;
const [ceilingM, roofM] = [7.25, 8.15];
/**
 * Metres to the right of the road's middle where its lit surface has points. One of them is the middle itself, which is
 * a little higher.
 */
const roadLats = [-1, -0.5, 0, 0.5, 1].map((share) => share * roadHalfWidthM);
const wingM = 0.8;
const splayM = 10;
const splayRad = (50 * Math.PI) / 180;

/** A roof over the road, from a wall against the slope to pillars on the open side. Snow slides over it. */
export function* buildAvalancheGallery({
  placement: { path = [], p = {} },
  level,
  groundAt,
}: LandmarkPlan): Steps<Group> {
  const { side = 1, w = 6.2, snowy = 0 } = p;
  const isHigh = level === "high";
  const set = landmarkBuilders(5202);
  const { stone: b, glow } = set;
  b.sootH = 2;
  const [wall, back, pillars, edge] = [side * (w + 0.25), side * (w + 1.3), -side * (w + 0.7), -side * (w + 1.8)];
  const line = besidePath;
  type Place = readonly [lat: number, up: number];
  /**
   * Factor on the daylight at a row of the path. Light comes in between the pillars, which stand at every second row,
   * and from both ends.
   */
  const comesIn = (row: number): number =>
    (row % 2 ? 1.1 : 0.85) * (1 + 0.7 * (1 - smoothStep(0, 3, Math.min(row, path.length - 1 - row))));
  const band = (
    from: Place,
    to: Place,
    within: Place,
    colour: number,
    cell = rubble,
    inside?: readonly [low: number, high: number],
  ) => {
    const daylightAt: BandDaylight | undefined =
      inside && ((row) => [inside[0] * comesIn(row), inside[1] * comesIn(row)]);
    bandAlong(b, path, line(...from), line(...to), line(...within), colour, cell, daylightAt);
  };
  // The wall is split one texture height below its top, so that the stone courses of both parts meet.
  const middleM = ceilingM - rubble.sv;
  band([wall, -1], [wall, middleM], [back, 3], granite, rubble, [0.32, 0.42]);
  band([wall, middleM], [wall, ceilingM], [back, 3], granite, rubble, [0.42, deepest]);
  const inwards = [
    [edge, 0.65],
    [edge + side * 2.5, 0.5],
    [edge + side * 6, 0.33],
    [back, deepest],
  ] as const;
  for (const [k, [lat, light]] of inwards.entries()) {
    if (k > 0)
      band([inwards[k - 1][0], ceilingM], [lat, ceilingM], [0, roofM], concrete, plain, [inwards[k - 1][1], light]);
  }
  band([edge, ceilingM], [edge, roofM], [0, 7.7], concrete, plain);
  band([edge, roofM], [back, roofM + 0.15], [0, 0], 0x7b7464);
  // Profile of the snow on the roof, from a soft edge over the open side up to the slope, into which it runs.
  const cover = [
    [-0.12, -0.06],
    [-0.16, 0.2],
    [0.05, 0.4],
    [0.5, 0.52],
    [w + 1.8, 0.6],
    [2 * w + 3, 0.62],
    [2 * w + 5.2, -0.3],
  ].map(([inwards, up]) => [edge + side * inwards, roofM + up] as const);
  if (snowy) for (let k = 1; k < cover.length; k++) band(cover[k - 1], cover[k], [0, 0], snow, plain);
  yield;

  // A low wall between the pillars.
  const [inner, outer] = [pillars + side * 0.3, pillars - side * 0.3];
  band([inner, -1.5], [inner, 0.78], [outer, 0], granite, rubble, [0.45, 0.55]);
  band([outer, -1.5], [outer, 0.78], [inner, 0], granite);
  band([inner + side * 0.06, 0.78], [inner + side * 0.06, 0.9], [outer, 0.8], stoneLight, plain);
  band([outer - side * 0.06, 0.78], [outer - side * 0.06, 0.9], [inner, 0.8], stoneLight, plain);
  band([inner + side * 0.06, 0.9], [outer - side * 0.06, 0.9], [pillars, 0], stoneLight, plain);
  if (snowy) {
    const blown = [
      [0.02, 0.88],
      [0.04, 1],
      [0.16, 1.08],
    ] as const;
    const across = [
      ...blown.map(([within, up]) => [inner + side * (0.1 - within), up] as const),
      ...blown.map(([within, up]) => [outer - side * (0.1 - within), up] as const).reverse(),
    ];
    for (let k = 1; k < across.length; k++) band(across[k - 1], across[k], [pillars, 0.5], snow, plain);
  }
  yield;

  path.forEach((row, k) => {
    b.frame(row[0], row[2], row[1], Math.atan2(row[4], row[3]));
    // In this frame, x runs along the road and z to its right.
    if (k % 2 === 0) {
      b.box(-0.5, -1.5, pillars - 0.5, 0.5, ceilingM, pillars + 0.5, stone, rubble, { skip: ["-y", "+y"], vary: 0.02 });
      if (isHigh) {
        b.box(-0.7, ceilingM - 1, pillars - 0.6, 0.7, ceilingM - 0.55, pillars + 0.6, stoneLight, plain, {
          skip: [],
          vary: 0.03,
        });
        b.box(-0.62, -1.5, pillars - 0.62, 0.62, 0.35, pillars + 0.62, stoneLight, fine, { vary: 0.03 });
        roofBeam();
      }
    }
    if (k % 6 === 3) {
      glow.frame(row[0], row[2], row[1], Math.atan2(row[4], row[3]));
      if (isHigh) lantern(glow, b, 0, 5.5, wall - side * 0.22, 0.3);
      // A second light, further from the wall: the lantern hangs too close to it to light much of the wall, or the
      // road.
      glow.lamps.push({
        at: glow.world([0, 5.4, wall - side * 2.2]),
        reachM: 6,
        brightness: 2.5,
        colour: lanternShine,
      });
    }
  });
  b.frame();
  glow.frame();
  for (const [row, next] of [
    [path[0], path[1]],
    [path.at(-1)!, path.at(-2)!],
  ])
    closeEnd(row, next);
  const road = path.map((row, i) =>
    roadLats.map((lat): LitPoint => {
      const [x, , z] = line(lat, 0)(row);
      return [x, z, i > 0 && i < path.length - 1 ? 1 : 0];
    }),
  );
  lightGround(glow, groundAt, road, litGround.asphalt, 0.06);
  yield;
  return yield* assembleLandmark("lawinengalerie", set, level, true);

  /** A concrete beam below the roof, across the road. It is darker towards the slope. */
  function roofBeam(): void {
    const [x, low, open] = [0.3, ceilingM - 0.55, edge + side * 0.3];
    for (const [from, to] of [
      [
        [-x, ceilingM],
        [-x, low],
      ],
      [
        [-x, low],
        [x, low],
      ],
      [
        [x, low],
        [x, ceilingM],
      ],
    ]) {
      const corners: Point[] = [
        [from[0], from[1], open],
        [to[0], to[1], open],
        [to[0], to[1], wall],
        [from[0], from[1], wall],
      ];
      b.poly(corners, concrete, plain, { inside: [0, ceilingM, 0], daylight: [0.7, 0.7, deepest, deepest], vary: 0 });
    }
  }

  function closeEnd(row: PathRow, inwards: PathRow): void {
    const face = (lat0: number, lat1: number, low: number, high: number, colour: number, cell = rubble) => {
      const [from, to] = lat0 < lat1 ? [lat0, lat1] : [lat1, lat0];
      const corners = [line(from, low), line(to, low), line(to, high), line(from, high)].map((corner) => corner(row));
      const uvs = [
        [from, low],
        [to, low],
        [to, high],
        [from, high],
      ].map(([u, v]) => [u / cell.su, v / cell.sv] as const);
      b.poly(corners, colour, cell, { inside: line((from + to) / 2, (low + high) / 2)(inwards), uvs, vary: 0 });
    };
    face(edge, back, ceilingM, roofM, concrete, plain);
    if (snowy) face(edge, back, roofM, roofM + 0.45, snow, plain);
    face(inner, outer, -1.5, 0.9, granite);
    // At the gallery's end, a wing wall holds back the slope.
    const away = Math.sign((row[0] - inwards[0]) * row[3] + (row[1] - inwards[1]) * row[4]);
    const [x0, x1] = away > 0 ? [0, wingM] : [-wingM, 0];
    const [z0, z1] = side > 0 ? [wall, wall + 4.6] : [wall - 4.6, wall];
    b.frame(row[0], row[2], row[1], Math.atan2(row[4], row[3]));
    b.box(x0, -1.5, z0, x1, roofM + 0.3, z1, granite, rubble, { vary: 0 });
    b.box(x0 - 0.1, roofM + 0.3, z0 - 0.1, x1 + 0.1, roofM + 0.55, z1 + 0.1, stoneLight, plain, {
      skip: [],
      vary: 0.02,
    });
    if (snowy) {
      b.box(x0 - 0.13, roofM + 0.5, z0 - 0.13, x1 + 0.13, roofM + 0.68, z1 + 0.13, snow, plain, { vary: 0 });
      b.box(x0 + 0.05, roofM + 0.68, z0 + 0.05, x1 - 0.05, roofM + 0.78, z1 - 0.05, snow, plain, { vary: 0 });
    }
    // From the wing wall's end, a second one turns away from the gallery and steps down with the slope's foot.
    const [, , , dirX, dirZ] = row;
    const corner = line(side > 0 ? z1 - 0.4 : z0 + 0.4, 0)(row);
    const [along, out] = [away * Math.sin(splayRad), side * Math.cos(splayRad)];
    b.frame(...corner, Math.atan2(along * dirZ + out * dirX, along * dirX - out * dirZ));
    const steps = 4;
    for (let k = 0; k < steps; k++) {
      const [from, to] = [(splayM * k) / steps, (splayM * (k + 1)) / steps];
      const top = roofM + 0.3 - 1.6 * (k + 1);
      b.box(from, -3, -0.4, to, top, 0.4, granite, rubble, { vary: 0 });
      b.box(from - 0.06, top, -0.52, to + 0.12, top + 0.25, 0.52, stoneLight, plain, { skip: [], vary: 0.03 });
      if (snowy) b.box(from - 0.04, top + 0.2, -0.5, to + 0.1, top + 0.42, 0.5, snow, plain, { vary: 0 });
    }
    b.frame();
  }
}

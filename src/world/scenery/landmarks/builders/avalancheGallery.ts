import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import { assembleLandmark, landmarkBuilders } from "../kit/assembleLandmark";
import { bandAlong, besidePath, type PathRow } from "../kit/bandAlong";
import { lantern } from "../kit/details";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import type { LandmarkPlan } from "./landmarkBuilder";

const { stone, stoneLight, granite } = landmarkPalette;
const { rubble, fine, plain } = landmarkTiles;
const concrete = 0x9C978E;
/** As bright as that of the slope beside it. */
const snow = 0xD3DAE4;
const [ceilingM, roofM] = [7.25, 8.15];
const wingM = 0.8;

/** A roof over the road, from a wall against the slope to pillars on the open side. Snow slides over it. */
export function* buildAvalancheGallery({ placement: { path = [], p = {} }, level }: LandmarkPlan): Steps<Group> {
  const { side = 1, w = 6.2, snowy = 0 } = p;
  const isHigh = level === "high";
  const set = landmarkBuilders(5202);
  const { stone: b, glow } = set;
  b.sootH = 2;
  const [wall, back, pillars, edge] = [side * (w + 0.25), side * (w + 1.3), -side * (w + 0.7), -side * (w + 1.8)];
  const line = besidePath;
  const band = (from: readonly [lat: number, up: number], to: readonly [lat: number, up: number], within: readonly [lat: number, up: number], colour: number, cell = rubble) =>
    bandAlong(b, path, line(...from), line(...to), line(...within), colour, cell);
  band([wall, -1], [wall, ceilingM], [back, 3], granite);
  band([edge, ceilingM], [back, ceilingM], [0, roofM], concrete, plain);
  band([edge, ceilingM], [edge, roofM], [0, 7.7], concrete, plain);
  band([edge, roofM], [back, roofM + 0.15], [0, 0], 0x7B7464);
  // From a soft edge over the open side up to the slope, into which it runs.
  const cover = [[-0.12, -0.06], [-0.16, 0.2], [0.05, 0.4], [0.5, 0.52], [w + 1.8, 0.6], [2 * w + 3, 0.62], [2 * w + 5.2, -0.3]]
    .map(([inwards, up]) => [edge + side * inwards, roofM + up] as const);
  if (snowy) for (let k = 1; k < cover.length; k++) band(cover[k - 1], cover[k], [0, 0], snow, plain);
  yield;

  // A low wall between the pillars.
  const [inner, outer] = [pillars + side * 0.3, pillars - side * 0.3];
  for (const [lat, within] of [[inner, outer], [outer, inner]]) band([lat, -1.5], [lat, 0.78], [within, 0], granite);
  band([inner + side * 0.06, 0.78], [inner + side * 0.06, 0.9], [outer, 0.8], stoneLight, plain);
  band([outer - side * 0.06, 0.78], [outer - side * 0.06, 0.9], [inner, 0.8], stoneLight, plain);
  band([inner + side * 0.06, 0.9], [outer - side * 0.06, 0.9], [pillars, 0], stoneLight, plain);
  if (snowy) {
    const blown = [[0.02, 0.88], [0.04, 1], [0.16, 1.08]] as const;
    const across = [...blown.map(([within, up]) => [inner + side * (0.1 - within), up] as const), ...blown.map(([within, up]) => [outer - side * (0.1 - within), up] as const).reverse()];
    for (let k = 1; k < across.length; k++) band(across[k - 1], across[k], [pillars, 0.5], snow, plain);
  }
  yield;

  path.forEach((row, k) => {
    b.frame(row[0], row[2], row[1], Math.atan2(row[4], row[3]));
    // Along the road is x now, and to its right z.
    if (k % 2 === 0) {
      b.box(-0.5, -1.5, pillars - 0.5, 0.5, ceilingM, pillars + 0.5, stone, rubble, { skip: ["-y", "+y"], vary: 0.02 });
      if (isHigh) {
        b.box(-0.7, ceilingM - 1, pillars - 0.6, 0.7, ceilingM - 0.55, pillars + 0.6, stoneLight, plain, { skip: [], vary: 0.03 });
        b.box(-0.62, -1.5, pillars - 0.62, 0.62, 0.35, pillars + 0.62, stoneLight, fine, { vary: 0.03 });
        b.box(-0.3, ceilingM - 0.55, Math.min(edge + side * 0.3, wall), 0.3, ceilingM, Math.max(edge + side * 0.3, wall), concrete, plain, { skip: ["+y"], vary: 0.02 });
      }
    }
    if (isHigh && k % 6 === 3) {
      glow.frame(row[0], row[2], row[1], Math.atan2(row[4], row[3]));
      lantern(glow, b, 0, 5.5, wall - side * 0.22, 0.3);
    }
  });
  b.frame();
  glow.frame();
  for (const [row, inwards] of [[path[0], path[1]], [path.at(-1)!, path.at(-2)!]]) closeEnd(row, inwards);
  return yield* assembleLandmark("lawinengalerie", set, level, true);

  function closeEnd(row: PathRow, inwards: PathRow): void {
    const face = (lat0: number, lat1: number, low: number, high: number, colour: number, cell = rubble) => {
      const [from, to] = lat0 < lat1 ? [lat0, lat1] : [lat1, lat0];
      const corners = [line(from, low), line(to, low), line(to, high), line(from, high)].map((corner) => corner(row));
      const uvs = [[from, low], [to, low], [to, high], [from, high]].map(([u, v]) => [u / cell.su, v / cell.sv] as const);
      b.poly(corners, colour, cell, { inside: line((from + to) / 2, (low + high) / 2)(inwards), uvs, vary: 0 });
    };
    face(edge, back, ceilingM, roofM, concrete, plain);
    if (snowy) face(edge, back, roofM, roofM + 0.45, snow, plain);
    face(inner, outer, -1.5, 0.9, granite);
    // A wing holds back the slope where it ends.
    const away = Math.sign((row[0] - inwards[0]) * row[3] + (row[1] - inwards[1]) * row[4]);
    const [x0, x1] = away > 0 ? [0, wingM] : [-wingM, 0];
    const [z0, z1] = side > 0 ? [wall, wall + 4.6] : [wall - 4.6, wall];
    b.frame(row[0], row[2], row[1], Math.atan2(row[4], row[3]));
    b.box(x0, -1.5, z0, x1, roofM + 0.3, z1, granite, rubble, { vary: 0 });
    b.box(x0 - 0.1, roofM + 0.3, z0 - 0.1, x1 + 0.1, roofM + 0.55, z1 + 0.1, stoneLight, plain, { skip: [], vary: 0.02 });
    if (snowy) {
      b.box(x0 - 0.13, roofM + 0.5, z0 - 0.13, x1 + 0.13, roofM + 0.68, z1 + 0.13, snow, plain, { vary: 0 });
      b.box(x0 + 0.05, roofM + 0.68, z0 + 0.05, x1 - 0.05, roofM + 0.78, z1 - 0.05, snow, plain, { vary: 0 });
    }
    b.frame();
  }
}

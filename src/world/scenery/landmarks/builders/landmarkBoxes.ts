import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import type { Point } from "../../../mesh/polygons";
import { assembleLandmark, landmarkBuilders } from "../kit/assembleLandmark";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import type { PlacedLandmark, RouteLandmarkKind } from "../siting/placedLandmark";
import type { LandmarkPlan } from "./landmarkBuilder";

type Box = readonly [x0: number, y0: number, z0: number, x1: number, y1: number, z1: number];

/** Those along a road are built by their path instead. */
const boxes: Partial<Record<RouteLandmarkKind, readonly Box[]>> = {
  burg: [[-25, -12, -24, 24, 9, 23], [-5.5, 9, 19.5, 5.5, 14, 26.5], [-12, 9, -14, -2, 39, -4], [10, 9, -10, 20, 19, 10]],
  wehr: [[-15, -3, -2.2, 15, 0.6, 6], [-15, 5.2, 0, 15, 5.5, 1.6]],
  felsbogen: [[-22, -2, -5, -12, 20, 5], [12, -2, -5, 22, 20, 5], [-22, 16, -5, 22, 24, 5]],
  aussichtspunkt: [[-4.5, 0.1, -7.5, 4.5, 0.35, 1.5], [-5, -1.5, 1.5, 5, 0.35, 3.5]],
  marktplatz: [[-14, -0.8, 2, 14, 0.12, 20], [-6, -1.2, -28, 6, 16, -4], [-3.2, -1.2, -4, 3.2, 36, 2]],
  windmuehle: [[-4.5, -1.5, -4.5, 4.5, 18, 4.5], [-11, 15.8, 4.6, 11, 17, 5.2], [-0.6, 5, 4.6, 0.6, 27.5, 5.2]],
  fischerhafen: [[-20, -2.5, 0, 20, 1.4, 8], [2.7, 0.75, -38, 5.3, 0.95, 0], [-18, 0.7, -10, -2, 6, 0]],
  leuchtturm: [[-5, -3, -5, 5, 0.8, 5], [-2.6, 0.8, -2.6, 2.6, 27, 2.6], [4.6, -2, -1.1, 11.1, 6, 4.1]],
  hafenmole: [[-3, -4, -4, 9, 2.2, 72]],
  passschild: [[-1.3, -0.4, -0.1, 1.3, 3.4, 0]],
  steinkreuz: [[-0.75, -0.3, -0.75, 0.75, 1.7, 0.75], [-0.24, 1.7, -0.18, 0.24, 5.2, 0.18], [-1.05, 3.9, -0.18, 1.05, 4.4, 0.18]],
  tunnelportal: [[-10.9, -2.5, 0, -6.4, 10.8, 1.2], [6.4, -2.5, 0, 10.9, 10.8, 1.2], [-6.4, 7.2, 0, 6.4, 10.8, 1.2]],
  holzkirche: [[-4.4, -1.5, -12.6, 4.4, 9, 4], [-2.3, -1.5, 3.7, 2.3, 22, 8.3]],
  eisstockbahn: [[-17, 0.02, -4.5, 17, 0.4, 4.5], [-11, -0.4, 6.7, -5, 4.5, 11.1]],
};

const { plain } = landmarkTiles;
const { stone: grey } = landmarkPalette;

/** Stands for a landmark that has no model yet: in its size, and no more. */
export function* buildLandmarkBoxes({ placement, level }: LandmarkPlan): Steps<Group> {
  const set = landmarkBuilders(1);
  for (const box of boxes[placement.kind] ?? []) set.stone.box(...box, grey, plain);
  for (const { from, to, width, height } of bars(placement)) set.stone.beam(from, to, width, height, grey, plain, true);
  yield;
  return assembleLandmark(placement.kind, set, level);
}

interface Bar { from: Point; to: Point; width: number; height: number }

/** Along its path: `lat` metres beside it, from one height to another. */
function bars({ kind, path = [], p = {} }: PlacedLandmark): Bar[] {
  const { side = 1, w = 6.2 } = p;
  const along = (lat: number, width: number, low: (row: readonly number[]) => number, high: (row: readonly number[]) => number) => path.slice(1).map((to, i): Bar => {
    const place = (row: readonly number[]): Point => [row[0] - row[4] * lat, (low(row) + high(row)) / 2, row[1] + row[3] * lat];
    return { from: place(path[i]), to: place(to), width, height: high(to) - low(to) };
  });
  const upTo = (heightM: number) => (row: readonly number[]) => row[2] + heightM;
  switch (kind) {
    case "steinbruecke": return along(0, 11.8, upTo(-3), upTo(-1.3));
    case "lawinengalerie": return [...along(side * (w + 0.8), 1, upTo(-1), upTo(7.3)), ...along(-side * 0.5, 2 * w + 3, upTo(7.3), upTo(8.2))];
    case "stuetzmauer": return path.slice(1).map(([x, z, top, foot], i) => {
      const [x0, z0, top0, foot0] = path[i];
      return { from: [x0, (top0 + foot0) / 2, z0], to: [x, (top + foot) / 2, z], width: 0.45, height: top - foot };
    });
    default: return [];
  }
}

import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import { assembleLandmark, landmarkBuilders } from "../kit/assembleLandmark";
import { rockLump } from "../kit/details";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import { paintMetres, paintStrokes } from "../kit/strokes";
import type { LandmarkPlan } from "./landmarkBuilder";

const { white, granite } = landmarkPalette;
const { plain, rock } = landmarkTiles;
const steel = 0xB9BCC0;
const backing = 0x6F7276;
const clamp = 0x8C9095;
const brown = 0x6B4A2C;
const blue = 0x2F5D8A;
const figuresFromAfar = 0xA08C78;

const ring = Array.from({ length: 13 }, (_, k) => [0.3 * Math.cos(k * Math.PI / 6), 0.3 + 0.3 * Math.sin(k * Math.PI / 6)] as const);
/** Wheels, frame, fork and handlebar, one high. */
const bicycle = [
  ring.map(([x, y]) => [x - 0.5, y] as const), ring.map(([x, y]) => [x + 0.5, y] as const),
  [[-0.5, 0.3], [-0.2, 0.78], [0.32, 0.78], [-0.04, 0.3], [-0.5, 0.3]], [[-0.04, 0.3], [-0.25, 0.92]], [[-0.38, 0.92], [-0.12, 0.92]], [[0.5, 0.3], [0.28, 0.95], [0.46, 0.98]],
] as const;

/** Tells those who have come up how high they are. */
export function* buildPassSign({ placement, level, groundAt }: LandmarkPlan): Steps<Group> {
  const isHigh = level === "high";
  const set = landmarkBuilders(5301);
  const { stone } = set;
  stone.sootH = 0;
  for (const x of [-0.95, 0.95]) {
    stone.prism(x, -0.08, Math.min(0, groundAt(x, 0)) - 0.4, 3.5, 0.06, 0.06, isHigh ? 8 : 4, steel, plain, { round: true, vary: 0.02 });
    if (isHigh) for (const y of [1.6, 2.5, 3.1]) stone.box(x - 0.08, y - 0.05, -0.16, x + 0.08, y + 0.05, -0.02, clamp, plain, { skip: [] });
  }
  const board = (half: number, low: number, high: number, frameM: number, colour: number) => {
    stone.box(-half, low, -0.04, half, high, 0, backing, plain, { skip: [], vary: 0 });
    stone.box(-half + 0.04, low + 0.04, 0, half - 0.04, high - 0.04, 0.03, white, plain, { skip: ["-z"], vary: 0 });
    stone.box(-half + frameM, low + frameM, 0.03, half - frameM, high - frameM, 0.045, colour, plain, { skip: ["-z"], vary: 0 });
  };
  board(1.3, 2, 3.4, 0.14, brown);
  board(1.05, 1.35, 1.85, 0.08, blue);
  const face = isHigh ? 0.05 : 0.12;
  for (const peak of [[[-1, 2.66], [-0.22, 2.66], [-0.52, 3.16]], [[0.12, 2.66], [1, 2.66], [0.5, 3.2]], [[-0.3, 2.66], [0.2, 2.66], [0.2, 2.74], [-0.3, 2.78]]]) {
    stone.poly(peak.map(([x, y]) => [x, y, face] as const), white, plain, { inside: [0, 2.7, 0], vary: 0 });
  }
  yield;
  if (isHigh) {
    paintMetres(stone, placement.y, 0, 2.22, face, 0.34, white);
    paintStrokes(stone, bicycle, 0, 1.45, face, 0.3, 0.03, white);
    rockLump(stone, -1.8, groundAt(-1.8, 0.5), 0.5, 0.6, 0.35, 0.5, granite, rock, 5302, 2);
  } else {
    // From afar, its figures would glitter: they are a bar as bright as they are together with the brown between them.
    stone.poly([[-0.7, 2.22, face], [0.7, 2.22, face], [0.7, 2.56, face], [-0.7, 2.56, face]], figuresFromAfar, plain, { inside: [0, 2.4, 0], vary: 0 });
  }
  return yield* assembleLandmark("passschild", set, level);
}

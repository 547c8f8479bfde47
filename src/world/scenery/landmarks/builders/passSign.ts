import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import { assembleLandmark, landmarkBuilders } from "../kit/assembleLandmark";
import { rockLump } from "../kit/details";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import type { LandmarkPlan } from "./landmarkBuilder";

const { white, granite } = landmarkPalette;
const { plain, rock } = landmarkTiles;
const steel = 0xb9bcc0;
const backing = 0x6f7276;
const clamp = 0x8c9095;
const brown = 0x6b4a2c;
const blue = 0x2f5d8a;

/** The sign at the top of a climb: a large board in the brown of tourist signs, and a small blue one below. */
export function* buildPassSign({ level, groundAt }: LandmarkPlan): Steps<Group> {
  const isHigh = level === "high";
  const set = landmarkBuilders(5301);
  const { stone } = set;
  stone.sootH = 0;
  for (const x of [-0.95, 0.95]) {
    stone.prism(x, -0.08, Math.min(0, groundAt(x, 0)) - 0.4, 3.5, 0.06, 0.06, isHigh ? 8 : 4, steel, plain, {
      round: true,
      vary: 0.02,
    });
    if (isHigh)
      for (const y of [1.6, 2.5, 3.1])
        stone.box(x - 0.08, y - 0.05, -0.16, x + 0.08, y + 0.05, -0.02, clamp, plain, { skip: [] });
  }
  const board = (half: number, low: number, high: number, frameM: number, colour: number) => {
    stone.box(-half, low, -0.04, half, high, 0, backing, plain, { skip: [], vary: 0 });
    stone.box(-half + 0.04, low + 0.04, 0, half - 0.04, high - 0.04, 0.03, white, plain, { skip: ["-z"], vary: 0 });
    stone.box(-half + frameM, low + frameM, 0.03, half - frameM, high - frameM, 0.045, colour, plain, {
      skip: ["-z"],
      vary: 0,
    });
  };
  board(1.3, 2, 3.4, 0.14, brown);
  board(0.7, 1.35, 1.85, 0.08, blue);
  if (isHigh) rockLump(stone, -1.8, groundAt(-1.8, 0.5), 0.5, 0.6, 0.35, 0.5, granite, rock, 5302, 2);
  return yield* assembleLandmark("passschild", set, level);
}

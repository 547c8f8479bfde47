import { bar, type Cut, stake } from "../kit/building/bars";
import { timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

const cuts = {
  split: [
    [-0.075, 0.015],
    [0.01, 0.055],
    [0.08, 0],
    [-0.01, -0.045],
  ],
  beam: [
    [-0.075, 0.05],
    [0.075, 0.05],
    [0.075, -0.05],
    [-0.075, -0.05],
  ],
  board: [
    [-0.075, 0.016],
    [0.075, 0.016],
    [0.075, -0.016],
    [-0.075, -0.016],
  ],
  pole: [
    [-0.035, 0.04],
    [0.03, 0.045],
    [0.06, -0.01],
    [0, -0.055],
    [-0.058, -0.01],
  ],
} as const satisfies Record<string, Cut>;

interface PastureForm {
  length: number;
  height: number;
  rail: keyof typeof cuts;
  /** Heights of the rails' middles. */
  rails: readonly number[];
  /** How far the rails may hang or bend between their ends. */
  bend: number;
  post: { radius: number; sides: number; lean: number; behind: number };
  /** Whether one more rail runs from the foot of the post up to the other end. */
  hasBrace?: boolean;
  wood: Ramp;
}

export const pastureForms: Record<string, PastureForm> = {
  pr_fence_split: {
    length: 3,
    height: 1.25,
    rail: "split",
    rails: [0.3, 0.67, 1.04],
    bend: 0.05,
    post: { radius: 0.095, sides: 5, lean: 0.035, behind: 0.06 },
    wood: timber.silver,
  },
  nb_zaun_balken: {
    length: 2.6,
    height: 1.1,
    rail: "beam",
    rails: [0.42, 0.86],
    bend: 0.012,
    post: { radius: 0.12, sides: 4, lean: 0.02, behind: 0.02 },
    wood: timber.grey,
  },
  nb_zaun_ranch: {
    length: 2.8,
    height: 1.4,
    rail: "pole",
    rails: [0.38, 0.78, 1.18],
    bend: 0.07,
    post: { radius: 0.085, sides: 6, lean: 0.06, behind: 0.08 },
    wood: timber.bleached,
  },
  nb_zaun_brett: {
    length: 2.6,
    height: 1.3,
    rail: "board",
    rails: [0.36, 0.72, 1.08],
    bend: 0.012,
    post: { radius: 0.095, sides: 4, lean: 0.02, behind: 0.08 },
    wood: [0x6f6a60, 0xbdb8ab, 0xe6e2d8],
  },
  nb_zaun_weit: {
    length: 3.2,
    height: 1.2,
    rail: "pole",
    rails: [0.5, 1],
    bend: 0.04,
    post: { radius: 0.08, sides: 6, lean: 0.04, behind: 0.07 },
    hasBrace: true,
    wood: timber.grey,
  },
};

/** Builds rails from one end to the other, and a post at the left one that frost has moved. */
export function pasture(
  name: string,
  { length, height, rail, rails, bend, post, hasBrace, wood }: PastureForm,
): Part[] {
  const structure = new Structure({ holz_zaun: wood, pfosten: wood }, chance(name));
  const { chance: draw } = structure;
  const half = length / 2;
  stake(structure, "pfosten", [-half + post.radius * 1.3, 0, -post.behind], height, post);
  for (const y of rails) {
    const hang = draw.between(0.3, 1) * bend;
    const inner = [-0.35, 0.35].map((share): Point => [
      (share + draw.between(-0.1, 0.1)) * half,
      y - hang * draw.between(0.8, 1.1),
      draw.between(-0.4, 0.4) * bend,
    ]);
    bar(structure, "holz_zaun", cuts[rail], [[-half, y, 0], ...inner, [half, y, 0]], draw.between(0.42, 0.6));
  }
  if (hasBrace)
    bar(
      structure,
      "holz_zaun",
      cuts[rail],
      [
        [-half + 0.1, 0.16, 0.075],
        [half - 0.12, rails.at(-1)! - 0.06, 0.075],
      ],
      0.5,
    );
  return structure.parts();
}

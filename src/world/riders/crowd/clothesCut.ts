import { fract } from "../../../core/numbers";
import { hash3 } from "../../space/random";
import type { CrowdMember, CrowdScene } from "./records";
import { type PedestrianStyle, tintSlots } from "./styles";

/** What one figure's clothes can be, besides their colours. Numbers to add up, as shaders read them. */
export const cuts = { shortSleeves: 1, shorts: 2, vest: 4, stripes: 8, yoke: 16, wideLegs: 32, hat: 64 } as const;

/** How many bare their arms and, of those who could, their legs. */
const bareShares: Readonly<Record<CrowdScene, readonly [arms: number, legs: number]>> = {
  summer: [0.85, 0.6],
  country: [0.5, 0.3],
  city: [0.35, 0.12],
  cold: [0, 0],
};
/** Most tops are plain: a pattern that comes twice in one group catches the eye. */
const patternShares = { yoke: 0.09, stripes: 0.16 } as const;
/** How many wear a woolly hat in the snow. */
const hatShare = 0.8;
/** How far below the top of the hair its rim is, how much further behind, and how thick it is. */
export const hatShape = { downM: 0.114, tilt: 0.25, thickM: 0.012 } as const;
/** Who may wear shorts, and what those are cut from. */
const shorts: Readonly<Partial<Record<string, number>>> = {
  woman_casual: cuts.shorts,
  man_sleeves: cuts.shorts + cuts.wideLegs,
  man_shirt: cuts.shorts + cuts.wideLegs,
};

/** What people run in: most in shorts, unless it is cold. */
export function runningCut(id: string, scene: CrowdScene, which: number): number {
  if (scene === "cold") return 0;
  return cuts.shortSleeves + (which % 4 === 3 ? 0 : (shorts[id] ?? 0)) + (which % 5 === 1 ? cuts.yoke : 0);
}

/** The cut and pattern of somebody's clothes, as the sum of some `cuts`. */
export function clothesCut(
  { id, coat, keep }: PedestrianStyle,
  { scene, phase }: Pick<CrowdMember, "scene" | "phase">,
): number {
  if (keep.includes(tintSlots.coat)) return 0;
  const chance = (salt: number) => hash3(Math.floor(fract(phase) * 1e6), salt, 937);
  const [arms, legs] = scene ? bareShares[scene] : bareShares.cold;
  const hat = scene === "cold" && !keep.includes(tintSlots.hair) && chance(5) < hatShare ? cuts.hat : 0;
  const pattern =
    hat +
    (chance(1) < patternShares.yoke
      ? cuts.yoke
      : !coat && chance(1) < patternShares.yoke + patternShares.stripes
        ? cuts.stripes
        : 0);
  if (coat) return chance(2) < 0.3 && scene !== "cold" ? cuts.vest : pattern;
  return pattern + (chance(3) < arms ? cuts.shortSleeves : 0) + (chance(4) < legs ? (shorts[id] ?? 0) : 0);
}

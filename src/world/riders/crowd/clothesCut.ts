import { fract } from "../../../core/numbers";
import { hash3 } from "../../space/random";
import type { CrowdMember, CrowdScene } from "./records";
import { type PedestrianStyle, tintSlots } from "./styles";

/** Cuts and patterns that a figure's clothes can have. The numbers are bits to add up, as shaders read them. */
export const cuts = { shortSleeves: 1, shorts: 2, vest: 4, stripes: 8, yoke: 16, wideLegs: 32, hat: 64 } as const;

/** Shares of people with bare arms and, among those who may wear shorts, with bare legs. */
const bareShares: Readonly<Record<CrowdScene, readonly [arms: number, legs: number]>> = {
  summer: [0.85, 0.6],
  country: [0.5, 0.3],
  city: [0.35, 0.12],
  cold: [0, 0],
};
/** Most tops are plain: a pattern that comes twice in one group catches the eye. */
const patternShares = { yoke: 0.09, stripes: 0.16 } as const;
/** Share of people who wear a woolly hat in the snow. */
const hatShare = 0.8;
/**
 * Woolly hat: how far its rim lies below the top of the hair, how much lower for each metre further back, and how thick
 * the wool is.
 */
export const hatShape = { downM: 0.114, tilt: 0.25, thickM: 0.012 } as const;
/** Figures that may wear shorts, and the cuts that make these. */
const shorts: Readonly<Partial<Record<string, number>>> = {
  woman_casual: cuts.shorts,
  man_sleeves: cuts.shorts + cuts.wideLegs,
  man_shirt: cuts.shorts + cuts.wideLegs,
};

/** Chooses what people run in: most in shorts, unless it is cold. */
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

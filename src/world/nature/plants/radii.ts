import type { VegetationProfile } from "./layer/vegetationLayer";

/** Metres up to which trees are drawn: further away, air hides what they are. */
const farthestM = 910;

export const capTreeFar = (profile: VegetationProfile): VegetationProfile => ({
  ...profile,
  treeFar: Math.min(profile.treeFar, farthestM),
});

/** Whether plants are drawn as on the plainest machines: models only near by, and fewer of them. */
export const isLowVegetation = ({ modelNear }: VegetationProfile): boolean => modelNear < 80;

const closeM = ({ treeNear, modelNear }: VegetationProfile) => Math.min(treeNear, Math.max(35, 0.18 * modelNear));

/** Metres up to which full models are drawn; 0 on plain machines, which begin with the light forms. */
export const fullModelRadius = (profile: VegetationProfile): number => (isLowVegetation(profile) ? 0 : closeM(profile));

export const heavyModelRadius = (profile: VegetationProfile, nearF: number): number => (closeM(profile) + 40) * nearF;

export function midStageRadius(profile: VegetationProfile, nearF: number): number {
  return Math.max(0.7 * Math.min(profile.treeNear, profile.modelNear) * nearF, heavyModelRadius(profile, nearF));
}

export function vineRadii({ treeNear, modelNear }: VegetationProfile): [near: number, far: number] {
  const far = 0.75 * treeNear;
  return [Math.min(far, modelNear < 80 ? 14 : modelNear < 150 ? 22 : modelNear < 260 ? 30 : 38), far];
}

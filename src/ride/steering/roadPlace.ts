import { clamp } from "../../core/numbers";

// Metres from the road's middle, positive to the right.
export const roadEdgeM = 4.6;
/** Farthest distance from the road's middle that a rider can reach. */
export const shoulderLimitM = 5.1;
/** Line to which idle riders are led from left of the middle. */
export const keepRightM = 1.9;

export const clampLateral = (lateralM: number): number => clamp(lateralM, -shoulderLimitM, shoulderLimitM);

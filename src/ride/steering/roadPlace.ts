import { clamp } from "../../core/numbers";

// Metres from the road's middle, positive to the right.
export const roadEdgeM = 4.6;
/** Nobody gets further out. */
export const shoulderLimitM = 5.1;
/** Where riders keep to when they are left alone. */
export const keepRightM = 1.9;

export const clampLateral = (lateralM: number): number => clamp(lateralM, -shoulderLimitM, shoulderLimitM);

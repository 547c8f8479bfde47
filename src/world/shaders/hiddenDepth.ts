/** Whatever is told to be so far away is lost in the haze, also high above the horizon. Nothing real is. */
export const hiddenDepthM = 50_000;

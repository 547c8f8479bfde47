/** How hard computer riders brake after the finish line. */
export const rollsOutMs2 = 2.5;
/** How hard the rider's own bike brakes after the finish line. */
export const selfRollsOutMs2 = 3;
/** Closer than this, wheels touch. */
const touchM = 0.1;

/** Distance at which somebody who rolls out comes to rest. */
export const restsAtM = (distM: number, speedMs: number): number => distM + speedMs ** 2 / (2 * rollsOutMs2);

/**
 * Speed of somebody who rolls to a stop, one step later. They brake harder than usual where they would run into
 * somebody who rests `freeM` ahead.
 */
export function rollingOut(speedMs: number, stepS: number, usualMs2: number, freeM: number): number {
  return Math.max(0, speedMs - Math.max(usualMs2, speedMs ** 2 / (2 * Math.max(touchM, freeM))) * stepS);
}

/** How computer riders brake after the line. */
export const rollsOutMs2 = 2.5;
/** How the rider's own bike does. */
export const selfRollsOutMs2 = 3;
/** Closer than this, wheels touch. */
const touchM = 0.1;

/** Where somebody comes to rest. */
export const restsAtM = (distM: number, speedMs: number): number => distM + speedMs ** 2 / (2 * rollsOutMs2);

/** How fast somebody still is, one step further, who rolls to a stop: harder than usual where they would run into who rests `freeM` ahead. */
export function rollingOut(speedMs: number, stepS: number, usualMs2: number, freeM: number): number {
  return Math.max(0, speedMs - Math.max(usualMs2, speedMs ** 2 / (2 * Math.max(touchM, freeM))) * stepS);
}

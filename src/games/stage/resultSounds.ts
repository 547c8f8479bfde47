import type { GameSound } from "../sound/gameSound";
import { starGapS } from "./StarRow";

/** Seconds from the end of a game until its result appears, so that the rider sees how it ended. */
export const revealS = (calm: boolean): number => (calm ? 0.6 : 1.8);
export const starsAfterS = 0.55;

/** Plays a jingle for the result, and a note for each star as it appears. */
export function playResult(
  sound: Pick<GameSound, "arp" | "pling">,
  isRecord: boolean,
  stars: number,
  calm: boolean,
): void {
  if (isRecord) sound.arp(72, [0, 4, 7, 12, 16, 19, 24], 0.08, 0.13);
  else sound.arp(67, [0, 4, 7, 12], 0.1, 0.1);
  for (let k = 0; k < stars; k++) sound.pling(79 + 5 * k, k === 2, revealS(calm) + starsAfterS + starGapS * k);
}

import type { Unsubscribe } from "../../core/emitter";
import { Takers } from "../../core/takers";

const takers = new Takers<KeyboardEvent>();

/**
 * Registers a taker for pressed keys. The newest taker is asked first, and keeps a key from the others by returning
 * true, as with the controllers' buttons in the trainer hub. Released keys aren't offered: whoever needs to know how
 * long a key is held listens to the page's own "keyup".
 */
export const takeKeys = (taker: (event: KeyboardEvent) => boolean): Unsubscribe => takers.add(taker);

/** Returns whether somebody took it. */
export const offerKey = (event: KeyboardEvent): boolean => takers.offer(event);

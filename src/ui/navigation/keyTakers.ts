import type { Unsubscribe } from "../../core/emitter";
import { Takers } from "../../core/takers";

const takers = new Takers<KeyboardEvent>();

/**
 * Gives each key that goes down to one taker, as the hub does with the buttons of controllers: the newest is asked first, and ends it with true.
 * Nobody takes a key that comes up. Who cares how long it is held listens to the page's own "keyup".
 */
export const takeKeys = (taker: (event: KeyboardEvent) => boolean): Unsubscribe => takers.add(taker);

/** Returns whether somebody took it. */
export const offerKey = (event: KeyboardEvent): boolean => takers.offer(event);

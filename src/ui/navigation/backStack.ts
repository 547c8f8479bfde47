import type { Unsubscribe } from "../../core/emitter";
import { Takers } from "../../core/takers";

/** Closes the innermost thing that it knows to be open, and says whether there was one. */
export type BackHandler = () => boolean;

const handlers = new Takers();

export const pushBackHandler = (handler: BackHandler): Unsubscribe => handlers.add(handler);

/** Asks the newest handler first, and stops at the first that had something to close. */
export const runBackHandlers = (): boolean => handlers.offer();

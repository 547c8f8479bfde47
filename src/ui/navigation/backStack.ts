import type { Unsubscribe } from "../../core/emitter";

/** Closes the innermost thing that it knows to be open, and says whether there was one. */
export type BackHandler = () => boolean;

const handlers: BackHandler[] = [];

export function pushBackHandler(handler: BackHandler): Unsubscribe {
  handlers.push(handler);
  return () => {
    const last = handlers.lastIndexOf(handler);
    if (last >= 0) handlers.splice(last, 1);
  };
}

/** Asks the newest handler first, and stops at the first that had something to close. */
export function runBackHandlers(): boolean {
  return handlers.toReversed().some((handler) => handler());
}

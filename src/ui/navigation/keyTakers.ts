import type { Unsubscribe } from "../../core/emitter";
import { Takers } from "../../core/takers";
import type { TrainerHub } from "../../core/trainerHub";
import { steersAController } from "./simulatedKeys";

const takers = new Takers<KeyboardEvent>();

/**
 * Gives each key that goes down to one taker, as the hub does with the buttons of controllers: the newest is asked first, and ends it with true.
 * Nobody takes a key that comes up. Who cares how long it is held listens to the page's own "keyup".
 */
export const takeKeys = (taker: (event: KeyboardEvent) => boolean): Unsubscribe => takers.add(taker);

/** The page's one listener for keys. What a field has used is left out, and what a simulated controller hears as its own button. */
export function offerKeys(hub: TrainerHub, signal: AbortSignal): void {
  document.addEventListener("keydown", (event) => {
    if (event.defaultPrevented || steersAController(event, hub) || !takers.offer(event)) return;
    event.preventDefault();
    event.stopPropagation();
  }, { signal });
}

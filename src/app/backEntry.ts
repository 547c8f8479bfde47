import type { Unsubscribe } from "../core/emitter";
import { runBackHandlers } from "../ui/navigation/backStack";

/** How many entries of ours lead here from home. `quenmark` is what their number has always been called. */
const depth = (): number => (history.state as { quenmark?: number } | null)?.quenmark ?? 0;

/** Whether the history has this page so many steps ahead. Some browsers can't say it. */
function isAhead(steps: number): boolean {
  const current = globalThis.navigation?.currentEntry;
  return !!current && navigation.entries()[current.index + steps]?.sameDocument === true;
}

/**
 * Lets the browser's and the phone's back lead home: while another screen shows, the history holds two entries of ours,
 * and stepping back from them comes here instead of leaving the program. The second is for whoever presses again before we are back at it.
 */
export class BackEntry {
  #isHome = true;
  /** Where the last step led, or leads: `depth` only changes when it arrives. */
  #at = depth();
  /** Since the page was loaded. Going to entries that a restored tab has from before would load it anew. */
  #hasAdded = false;

  showScreen(isHome: boolean): void {
    this.#isHome = isHome;
    this.#settle();
  }

  listen(): Unsubscribe {
    const onStep = () => {
      const isBack = depth() < this.#at;
      this.#at = depth();
      if (isBack) runBackHandlers();
      // By then the screen that the handlers chose is on show.
      setTimeout(() => this.#settle());
    };
    addEventListener("popstate", onStep);
    return () => removeEventListener("popstate", onStep);
  }

  #settle(): void {
    const steps = (this.#isHome ? 0 : 2) - depth();
    // While a step of ours is on its way, another one would leave the program.
    if (steps === 0 || this.#at !== depth()) return;
    this.#at += steps;
    // Where a page adds entries without a touch, browsers pass over the one it stood on: the next step back would leave the program.
    if (this.#isHome || (this.#hasAdded && isAhead(steps))) return history.go(steps);
    for (let i = depth() + 1; i <= this.#at; i++) history.pushState({ quenmark: i }, "");
    this.#hasAdded = true;
  }
}

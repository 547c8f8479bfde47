import type { Unsubscribe } from "../core/emitter";
import { runBackHandlers } from "../ui/navigation/backStack";

/**
 * Depth of the current history entry: 0 at home, then 1 and 2 for the entries that are added here. It is stored under
 * an old name, `quenmark`.
 */
const depth = (): number => (history.state as { quenmark?: number } | null)?.quenmark ?? 0;

/** Whether the history entry this many steps ahead belongs to this page. False in browsers that can't say it. */
function isAhead(steps: number): boolean {
  const current = globalThis.navigation?.currentEntry;
  return !!current && navigation.entries()[current.index + steps]?.sameDocument === true;
}

/**
 * Makes the browser's and the phone's Back lead home. While another screen shows, the history holds two extra entries,
 * so that stepping back stays on this page instead of leaving the program. The second one is for riders who press Back
 * again before the first step is answered.
 */
export class BackEntry {
  #isHome = true;
  /** Depth to which the last step leads. `depth()` only changes once the browser has arrived there. */
  #at = depth();
  /**
   * Whether entries were added since the page was loaded. A restored tab also has older ones, but going to those would
   * load the page anew.
   */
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
      // Waits until the screen that the handlers chose is shown.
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
    // Existing entries are used again where possible. When a page adds entries without a touch, browsers skip the one
    // it stood on, and the next step back would leave the program.
    if (this.#isHome || (this.#hasAdded && isAhead(steps))) return history.go(steps);
    for (let i = depth() + 1; i <= this.#at; i++) history.pushState({ quenmark: i }, "");
    this.#hasAdded = true;
  }
}

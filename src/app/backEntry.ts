import type { Unsubscribe } from "../core/emitter";
import { runBackHandlers } from "../ui/navigation/backStack";

/**
 * Depth of the current history entry: 0 at home, then 1 and 2 for the entries that are added here. It is stored under
 * an old name, `quenmark`.
 */
const depth = (): number => (history.state as { quenmark?: number } | null)?.quenmark ?? 0;

/**
 * Whether the history entry this many steps ahead belongs to this page. Safari before 26.2 can't tell, so there the
 * answer is yes right after a step back, and no at any other time.
 */
function isAhead(steps: number, isAfterBack: boolean): boolean {
  if (!globalThis.navigation) return isAfterBack;
  const current = navigation.currentEntry;
  return !!current && navigation.entries()[current.index + steps]?.sameDocument === true;
}

/**
 * Sets the page's title again. After a step through the history, Chromium's tab shows the title stored with that entry,
 * which may be another screen's, until the title changes. An invisible space is enough of a change. An empty title
 * would reach screen readers as the page's address.
 */
function renewTitle(): void {
  const { title } = document;
  document.title = `${title}\u00A0`;
  document.title = title;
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
      renewTitle();
      const isBack = depth() < this.#at;
      this.#at = depth();
      if (isBack) runBackHandlers();
      // Waits until the screen that the handlers chose is shown.
      setTimeout(() => this.#settle(isBack));
    };
    addEventListener("popstate", onStep);
    return () => removeEventListener("popstate", onStep);
  }

  #settle(isAfterBack = false): void {
    const steps = (this.#isHome ? 0 : 2) - depth();
    // While a step of ours is on its way, another one would leave the program.
    if (steps === 0 || this.#at !== depth()) return;
    this.#at += steps;
    // Existing entries are used again where possible. When a page adds entries without a touch, browsers skip the one
    // it stood on, and the next step back would leave the program.
    if (this.#isHome || (this.#hasAdded && isAhead(steps, isAfterBack))) return history.go(steps);
    for (let i = depth() + 1; i <= this.#at; i++) history.pushState({ quenmark: i }, "");
    this.#hasAdded = true;
  }
}

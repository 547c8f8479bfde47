import type { Unsubscribe } from "../core/emitter";
import { runBackHandlers } from "../ui/navigation/backStack";

/** `quenmark` is what the entries have always been called. */
const mark = { quenmark: 1 };
const isMarked = () => (history.state as typeof mark | null)?.quenmark === 1;

/**
 * Lets the browser's and the phone's back lead home: while another screen shows, the history holds one entry of ours,
 * and stepping back from it comes here instead of leaving the program.
 */
export class BackEntry {
  #isHome = true;
  /** A step back that we asked for and that hasn't arrived. A second one would leave the program. */
  #stepping = false;

  showScreen(isHome: boolean): void {
    this.#isHome = isHome;
    if (!isHome) return this.#ensure();
    if (!isMarked() || this.#stepping) return;
    this.#stepping = true;
    history.back();
  }

  listen(): Unsubscribe {
    const onStep = () => {
      if (this.#stepping) this.#stepping = false;
      else runBackHandlers();
      // By then the screen that the handlers chose is on show.
      setTimeout(() => { if (!this.#isHome) this.#ensure(); });
    };
    addEventListener("popstate", onStep);
    return () => removeEventListener("popstate", onStep);
  }

  /** While our step back is on its way, the entry that it leaves still shows. */
  #ensure(): void {
    if (!isMarked()) history.pushState(mark, "");
  }
}

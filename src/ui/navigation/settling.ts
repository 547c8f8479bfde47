import type { Unsubscribe } from "../../core/emitter";
import type { PageFocus } from "./focus";
import { markFocus } from "./marks";
import { firstPlace, readScreen, screenSignature, type Screen } from "./screen";

/** Time that a screen gets to fill with its elements. After that, the focus goes to one that is there. */
const fillsForMs = 1000;

/** Gives focus a place again after the screen has changed. */
export class Settling {
  #timer: ReturnType<typeof setTimeout> | undefined;
  #lastCall: { signature: string; timer: ReturnType<typeof setTimeout> } | undefined;
  #trap: HTMLElement | undefined;
  /** Where focus returns when the dialog closes. */
  #returnTo: HTMLElement | undefined;
  /** Signature of the screen on which focus has its place. */
  #settled = "";

  /** Waits a moment after a change of the page, so that many changes in a row are dealt with at once. */
  readonly #changes = new MutationObserver(() => {
    if (this.focus.state.enabled) this.#timer ??= setTimeout(() => this.#settle(), 60);
  });
  readonly #stopListening: Unsubscribe;

  constructor(private readonly focus: PageFocus) {
    this.#changes.observe(document.body, { childList: true, subtree: true });
    this.#stopListening = focus.onChange.on(() => {
      if (!focus.state.enabled) this.#trap = this.#returnTo = undefined;
    });
  }

  dispose(): void {
    this.#changes.disconnect();
    this.#stopListening();
    clearTimeout(this.#timer);
    this.#endWait();
  }

  #endWait(): void {
    clearTimeout(this.#lastCall?.timer);
    this.#lastCall = undefined;
  }

  /**
   * For a screen that has fewer elements than when the rider left it: sets a time limit, because the one that had the
   * focus may never appear.
   */
  #waitToFill(signature: string): void {
    if (this.#lastCall?.signature === signature) return;
    this.#endWait();
    this.#lastCall = {
      signature,
      timer: setTimeout(() => {
        this.#lastCall = undefined;
        this.#settle(true);
      }, fillsForMs),
    };
  }

  #settle(isFull = false): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    const { focus } = this;
    if (!focus.state.enabled) return;
    const screen = readScreen();
    const lost = focus.isVisible && !screen.focused;
    if (this.#moveWithTrap(screen, lost)) return;

    const signature = screenSignature();
    if (signature === this.#settled) {
      const nearest = lost ? focus.memory.nearest(screen) : undefined;
      if (nearest) return focus.focusWithLastMode(nearest.element);
    } else {
      if (lost) {
        const element = this.#elementOfNewScreen(screen, isFull);
        // Not filled yet: the next change tries again, also when it leads back to the screen before.
        this.#settled = element ? signature : "";
        if (element) focus.focusWithLastMode(element);
        else if (!isFull) this.#waitToFill(signature);
        return;
      }
      this.#settled = signature;
    }
    if (screen.focused && focus.isVisible) markFocus(screen.focused.element);
    focus.updateHintMode(screen);
  }

  /** Follows dialogs that open and close. Returns whether focus has found its place. */
  #moveWithTrap(screen: Screen, lost: boolean): boolean {
    if (screen.trap === this.#trap) return false;
    if (screen.trap && !this.#trap?.isConnected) this.#returnTo = this.focus.memory.lastOutsideTraps;
    this.#trap = screen.trap;
    const next = screen.trap ? firstPlace(screen.scope)?.element : this.#takeReturn(screen);
    if (!lost || !next) return false;
    this.focus.focusWithLastMode(next);
    return true;
  }

  #takeReturn(screen: Screen): HTMLElement | undefined {
    const element = this.#returnTo;
    this.#returnTo = undefined;
    return screen.all.some((place) => place.element === element) ? element : undefined;
  }

  #elementOfNewScreen(screen: Screen, isFull: boolean): HTMLElement | undefined {
    const remembered = this.focus.memory.placeOn(screen, isFull);
    if (remembered && remembered !== "later") return remembered.element;
    if (!screen.trap) scrollTo({ top: 0 });
    return remembered === "later" ? undefined : firstPlace(screen.scope, { anyway: false })?.element;
  }
}

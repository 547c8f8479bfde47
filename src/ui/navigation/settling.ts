import { focusWithLastMode, isFocusVisible, markFocus } from "./focus";
import { updateHintMode } from "./hintMode";
import { lastFocusOutsideTraps, nearestToLastFocus, rememberedPlace } from "./memory";
import { firstPlace, readScreen, screenSignature, type Screen } from "./screen";
import { navigationEnabled } from "./switches";

/** A screen that has shown no more for so long has nothing more to show. */
const fillsForMs = 1000;

let timer: ReturnType<typeof setTimeout> | undefined;
let lastCall: { signature: string; timer: ReturnType<typeof setTimeout> } | undefined;
let trap: HTMLElement | undefined;
/** Where focus returns when the dialog closes. */
let returnTo: HTMLElement | undefined;
let settled = "";

/** Many changes in a row settle once. */
export function settleSoon(): void {
  if (timer === undefined && navigationEnabled()) timer = setTimeout(settle, 60);
}

export function cancelSettling(): void {
  clearTimeout(timer);
  timer = undefined;
  endWait();
}

function endWait(): void {
  clearTimeout(lastCall?.timer);
  lastCall = undefined;
}

/** The rider comes back to a screen that has fewer things than it had: what had the focus may never appear. */
function waitToFill(signature: string): void {
  if (lastCall?.signature === signature) return;
  endWait();
  lastCall = { signature, timer: setTimeout(() => { settle({ isFull: true }); }, fillsForMs) };
}

export function forgetTrap(): void {
  trap = returnTo = undefined;
}

/** Gives focus a place again after the screen has changed. */
function settle({ isFull = false } = {}): void {
  clearTimeout(timer);
  timer = undefined;
  if (!navigationEnabled()) return;
  const screen = readScreen();
  const lost = isFocusVisible() && !screen.focused;
  if (moveWithTrap(screen, lost)) return;

  const signature = screenSignature();
  if (signature === settled) {
    const nearest = lost ? nearestToLastFocus(screen) : undefined;
    if (nearest) return focusWithLastMode(nearest.element);
  } else {
    if (lost) {
      const element = elementOfNewScreen(screen, isFull);
      // Not filled yet: the next change tries again, also when it leads back to the screen before.
      settled = element ? signature : "";
      if (element) focusWithLastMode(element);
      else waitToFill(signature);
      return;
    }
    settled = signature;
  }
  if (screen.focused && isFocusVisible()) markFocus(screen.focused.element);
  updateHintMode(screen);
}

/** Follows dialogs that open and close. Returns whether focus has found its place. */
function moveWithTrap(screen: Screen, lost: boolean): boolean {
  if (screen.trap === trap) return false;
  if (screen.trap && !trap?.isConnected) returnTo = lastFocusOutsideTraps();
  trap = screen.trap;
  const next = trap ? firstPlace(screen.scope)?.element : takeReturn(screen);
  if (!lost || !next) return false;
  focusWithLastMode(next);
  return true;
}

function takeReturn(screen: Screen): HTMLElement | undefined {
  const element = returnTo;
  returnTo = undefined;
  return screen.all.some((place) => place.element === element) ? element : undefined;
}

function elementOfNewScreen(screen: Screen, isFull: boolean): HTMLElement | undefined {
  const remembered = rememberedPlace(screen, isFull);
  if (remembered && remembered !== "later") return remembered.element;
  if (!screen.trap) scrollTo({ top: 0 });
  return remembered === "later" ? undefined : firstPlace(screen.scope, { anyway: false })?.element;
}

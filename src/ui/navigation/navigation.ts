import { Disposer } from "../../core/disposer";
import type { Unsubscribe } from "../../core/emitter";
import type { ControllerAction } from "../../core/records";
import { trainerHub, type TrainerHub } from "../../core/trainerHub";
import { endEdit } from "./editing";
import { clearMarks, focusArrived, hideFocus, isFocusVisible, restoreSoftKeyboards, showFocus } from "./focus";
import type { Direction } from "./geometry";
import { updateHintMode } from "./hintMode";
import { handleKey } from "./keys";
import { offerKeys, takeKeys } from "./keyTakers";
import { back, confirm, move, page } from "./moving";
import { closeNavPopup, onNavPopupChange } from "./popupState";
import { isFocusable } from "./screen";
import { cancelSettling, forgetTrap, settleSoon } from "./settling";
import { navigationEnabled, padNavigationActive, setNavInputInUse, setSwitch } from "./switches";

/** Screens that take the controller for themselves switch navigation off, and on again when they are paused or left. */
export function setNavigationEnabled(on: boolean): void {
  if (!setSwitch("enabled", on)) return;
  if (!on) {
    endEdit();
    closeNavPopup();
    clearMarks();
    forgetTrap();
  }
  updateHintMode();
}

/** The rider's setting: without it, only the keyboard navigates. */
export function setMenuNavigation(on: boolean): void {
  if (!setSwitch("menu", on)) return;
  if (!on) clearMarks();
  updateHintMode();
}

/** Lets keys and controllers move the focus on every screen. The program installs it once, before its screens: what they don't take is for the navigation. */
export function installNavigation(hub: TrainerHub = trainerHub): Unsubscribe {
  const installed = new Disposer();
  const { signal } = installed.own(new Listening());
  installed.defer(hub.onButton.on(({ down }) => { if (down) setNavInputInUse(true); }));
  installed.defer(hub.takeActions((action) => padNavigationActive() && act(action)));
  installed.defer(takeKeys((event) => navigationEnabled() && handleKey(event)));
  offerKeys(hub, signal);
  installed.defer(onNavPopupChange(() => updateHintMode()));

  const changes = new MutationObserver(settleSoon);
  changes.observe(document.body, { childList: true, subtree: true });
  installed.defer(() => changes.disconnect());
  installed.defer(cancelSettling);

  document.addEventListener("focusin", ({ target }) => {
    if (target instanceof HTMLElement && isFocusable(target)) focusArrived(target);
  }, { signal });
  document.addEventListener("pointerdown", () => {
    hideFocus();
    restoreSoftKeyboards();
    endEdit();
    updateHintMode();
    waitForRelease(signal);
  }, { signal, capture: true });
  return () => installed.dispose();
}

class Listening extends AbortController {
  dispose(): void { this.abort(); }
}

/** Returns whether the button means something in menus. */
function act(action: ControllerAction): boolean {
  showFocus("pad");
  switch (action) {
    case "confirm": confirm("pad"); return true;
    case "back": back(); return true;
    case "gearUp": return page(1, "pad");
    case "gearDown": return page(-1, "pad");
    case "special": case "view": case "menu": return false;
    default: move(action satisfies Direction, "pad"); return true;
  }
}

let waiting = false;

/** The hints leave once the pointer is up, unless keys are back in use by then. */
function waitForRelease(signal: AbortSignal): void {
  if (waiting) return;
  waiting = true;
  const released = new AbortController();
  const onRelease = () => {
    waiting = false;
    released.abort();
    setTimeout(() => { if (!isFocusVisible()) setNavInputInUse(false); }, 60);
  };
  for (const type of ["pointerup", "pointercancel"]) addEventListener(type, onRelease, { signal: released.signal });
  signal.addEventListener("abort", onRelease, { signal: released.signal });
}

import { Disposer } from "../../core/disposer";
import type { Unsubscribe } from "../../core/emitter";
import type { ControllerAction } from "../../core/records";
import { trainerHub } from "../../core/trainerHub";
import { pageFocus, type PageFocus } from "./focus";
import type { Direction } from "./geometry";
import { handleKey } from "./keys";
import { offerKey, takeKeys } from "./keyTakers";
import { back, confirm, move, page } from "./moving";
import { isFocusable } from "./screen";
import { Settling } from "./settling";
import { steersAController } from "./simulatedKeys";

/**
 * Lets keys and controllers move the focus on every screen. Must be created before the screens, so that it only gets
 * the presses that they don't take.
 */
export class FocusNavigation {
  readonly #owned = new Disposer();
  #release: ReturnType<typeof setTimeout> | undefined;

  constructor(focus = pageFocus, hub = trainerHub) {
    this.#owned.own(new Settling(focus));
    this.#owned.defer(
      hub.onButton.on(({ down }) => {
        if (down) focus.setNavInputInUse(true);
      }),
    );
    this.#owned.defer(hub.takeActions((action) => focus.padNavigationActive && act(focus, action)));
    this.#owned.defer(takeKeys((event) => focus.state.enabled && handleKey(focus, event)));

    const listening = new AbortController();
    const { signal } = listening;
    this.#owned.defer(() => listening.abort());
    // Leaves out keys that a field has used, and those that press the buttons of a simulated controller.
    document.addEventListener(
      "keydown",
      (event) => {
        if (event.defaultPrevented || steersAController(event, hub, focus.state.popup) || !offerKey(event)) return;
        event.preventDefault();
        event.stopPropagation();
      },
      { signal },
    );
    document.addEventListener(
      "focusin",
      ({ target }) => {
        if (target instanceof HTMLElement && isFocusable(target)) focus.arrived(target);
      },
      { signal },
    );
    document.addEventListener("pointerdown", () => focus.hide(), { signal, capture: true });
    // The hints leave once the pointer is up, unless keys are back in use by then.
    const onRelease = () => {
      clearTimeout(this.#release);
      this.#release = setTimeout(() => {
        if (!focus.isVisible) focus.setNavInputInUse(false);
      }, 60);
    };
    for (const type of ["pointerup", "pointercancel"]) addEventListener(type, onRelease, { signal });
  }

  dispose(): void {
    this.#owned.dispose();
    clearTimeout(this.#release);
  }
}

/** Returns whether the button means something in menus. */
function act(focus: PageFocus, action: ControllerAction): boolean {
  focus.show("pad");
  switch (action) {
    case "confirm":
      confirm(focus, "pad");
      return true;
    case "back":
      back(focus);
      return true;
    case "gearUp":
      return page(focus, 1, "pad");
    case "gearDown":
      return page(focus, -1, "pad");
    case "special":
    case "view":
    case "menu":
      return false;
    default:
      move(focus, action satisfies Direction, "pad");
      return true;
  }
}

export function installNavigation(): Unsubscribe {
  const navigation = new FocusNavigation();
  return () => navigation.dispose();
}

import type { Box } from "./geometry";

export interface Place {
  element: HTMLElement;
  box: Box;
}

/**
 * What can be reached right now. Read once for each press, before anything is written, since reading boxes after a
 * write costs a layout.
 */
export interface Screen {
  /** Everything visible that takes focus, in document order. */
  all: readonly Place[];
  /** The innermost open dialog: focus stays inside. */
  trap: HTMLElement | undefined;
  /** What focus may move to: the dialog's part of `all`, or all of it. */
  scope: readonly Place[];
  focused: Place | undefined;
}

const focusable =
  "button:not([disabled]), [data-nav]:not([disabled]), input:not([disabled]):not([type='hidden']), select:not([disabled]), " +
  "textarea:not([disabled]), a[href], summary, [tabindex]:not([tabindex='-1'])";
const traps = "[aria-modal='true'], [data-nav-trap], .w-overlay, .g-overlay, .tr-overlay";
const excluded = "[data-nav-skip], [inert]";

export const isFocusable = (element: Element): boolean => element.matches(focusable);
export const isInTrap = (element: Element): boolean => element.closest(traps) !== null;
/** Where a gear is on display, the gear buttons shift gears instead of paging. */
export const showsGears = (): boolean => document.querySelector("[data-nav-gears]") !== null;

export function readScreen(): Screen {
  const all = [...document.querySelectorAll<HTMLElement>(focusable)].flatMap((element) => {
    const { left, top, width, height } = element.getBoundingClientRect();
    const visible =
      width > 0 && height > 0 && !element.closest(excluded) && element.checkVisibility({ visibilityProperty: true });
    return visible ? [{ element, box: { left, top, width, height } }] : [];
  });
  const trap = [...document.querySelectorAll<HTMLElement>(traps)].findLast((region) =>
    all.some(({ element }) => region.contains(element)),
  );
  const scope = trap ? all.filter(({ element }) => trap.contains(element)) : all;
  return { all, trap, scope, focused: scope.find(({ element }) => element === document.activeElement) };
}

/** Tells screens apart: two with the same outermost class and the same title share their memory. */
export function screenSignature(): string {
  const screen = document.querySelector("#root")?.firstElementChild;
  return screen
    ? `${screen.getAttribute("class") ?? ""}|${screen.querySelector(".topbar .title")?.textContent ?? ""}`
    : "";
}

/** The element to begin with. `anyway` also takes one from the top bar when there is nothing else. */
export function firstPlace(places: readonly Place[], { anyway = true } = {}): Place | undefined {
  const onScreen = ({ box }: Place) => box.top < innerHeight && box.top + box.height > 0;
  const content = places.filter(({ element }) => !element.closest(".topbar"));
  return (
    places.find(({ element }) => element.matches("[data-autofocus]")) ??
    places.find((place) => place.element.matches(".btn.primary") && onScreen(place)) ??
    content.find(onScreen) ??
    content[0] ??
    (anyway ? places[0] : undefined)
  );
}

import { endEdit, isEdited } from "./editing";
import { isSteppable, isTextField, type TextField } from "./fields";
import { updateHintMode } from "./hintMode";
import { rememberFocus } from "./memory";
import { readScreen, type Screen } from "./screen";
import { padCovers, scrollIntoView } from "./scrolling";

/** `pad`: by controller buttons, `key`: by keyboard. */
export type NavMode = "pad" | "key";

let visible = false;
let lastMode: NavMode = "pad";
/** While focus moves, its own event finds the screen already read. */
let moving: Screen | undefined;

export const isFocusVisible = (): boolean => visible;

/** The rider uses keys or buttons from now on. */
export function showFocus(mode: NavMode): void {
  visible = true;
  lastMode = mode;
}

export function hideFocus(): void {
  visible = false;
  clearMarks();
}

export function clearMarks(): void {
  for (const element of document.querySelectorAll(".nav-focus, [data-nav-focus]")) {
    element.classList.remove("nav-focus");
    element.removeAttribute("data-nav-focus");
  }
}

export function markFocus(element: HTMLElement): void {
  if (element.classList.contains("nav-focus")) return;
  clearMarks();
  element.classList.add("nav-focus");
  element.setAttribute("data-nav-focus", "");
}

export function focusElement(element: HTMLElement, mode: NavMode, screen: Screen = readScreen()): void {
  showFocus(mode);
  if (!isEdited(element)) endEdit();
  markFocus(element);
  if (mode === "pad" && (isTextField(element) || isNumber(element))) suppressSoftKeyboard(element);
  moving = screen;
  try {
    element.focus({ preventScroll: true });
  } finally {
    moving = undefined;
  }
  if (mode === "key" && isNumber(element)) element.select();
  padCovers(element);
  scrollIntoView(element);
  const now = { ...screen, focused: screen.scope.find((place) => place.element === element) };
  rememberFocus(element, now);
  updateHintMode(now);
}

export function focusWithLastMode(element: HTMLElement): void {
  focusElement(element, lastMode);
}

/** Whatever moved the focus there. */
export function focusArrived(element: HTMLElement): void {
  if (!isEdited(element)) endEdit();
  if (visible) markFocus(element);
  // `focusElement` goes on to remember the element and update the hints itself.
  if (moving) return;
  const screen = readScreen();
  rememberFocus(element, screen);
  updateHintMode(screen);
}

const isNumber = (element: HTMLElement): element is HTMLInputElement => isSteppable(element) && element.type === "number";

/** A controller opens our own keyboard, so the phone's stays closed until the field is left. */
function suppressSoftKeyboard(field: TextField): void {
  if (field.dataset.navIm !== undefined) return;
  field.dataset.navIm = field.inputMode;
  field.inputMode = "none";
  field.addEventListener("blur", () => restoreSoftKeyboard(field), { once: true });
}

function restoreSoftKeyboard(field: HTMLElement): void {
  const saved = field.dataset.navIm;
  if (saved === undefined) return;
  if (saved === "") field.removeAttribute("inputmode");
  else field.inputMode = saved;
  delete field.dataset.navIm;
}

export function restoreSoftKeyboards(): void {
  document.querySelectorAll<HTMLElement>("[data-nav-im]").forEach(restoreSoftKeyboard);
}

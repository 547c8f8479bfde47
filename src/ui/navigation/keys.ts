import { isSelect, isSteppable, isTextField } from "./fields";
import type { PageFocus } from "./focus";
import type { Direction } from "./geometry";
import { back, confirm, move, page } from "./moving";
import { readScreen } from "./screen";

const arrows: Partial<Record<string, Direction>> = {
  ArrowUp: "up",
  ArrowDown: "down",
  ArrowLeft: "left",
  ArrowRight: "right",
};

/** Returns whether the key means something in menus. */
export function handleKey(focus: PageFocus, event: KeyboardEvent): boolean {
  if (event.altKey || event.ctrlKey || event.metaKey) return false;
  const run = meaningOf(focus, event);
  if (!run) return false;
  focus.show("key");
  focus.setNavInputInUse(true);
  run();
  return true;
}

function meaningOf(focus: PageFocus, event: KeyboardEvent): (() => void) | undefined {
  const { key, target } = event;
  const direction = arrows[key];
  if (direction) return movesCaret(target, direction) ? undefined : () => move(focus, direction, "key");
  switch (key) {
    // While a field is changed, Page Up raises its value.
    case "PageDown":
      return () => void page(focus, 1, "key", -1);
    case "PageUp":
      return () => void page(focus, -1, "key", 1);
    case "Enter":
    case " ":
      return pressOf(focus, key, target);
    // A key held down leads back once, not through every screen behind.
    case "Escape":
      return () => {
        if (!event.repeat) back(focus);
      };
    case "Tab":
      return tabInTrap(focus, event.shiftKey);
  }
  return undefined;
}

/** Whether the arrow moves the caret in a text, and so mustn't move the focus. */
function movesCaret(target: EventTarget | null, direction: Direction): boolean {
  if (!(target instanceof HTMLElement) || !isTextField(target)) return false;
  if (target instanceof HTMLInputElement) return direction === "left" || direction === "right";
  const { selectionStart, selectionEnd, value, readOnly } = target;
  const edge = direction === "up" || direction === "left" ? 0 : value.length;
  return !readOnly && !(selectionStart === edge && selectionEnd === edge);
}

function pressOf(focus: PageFocus, key: string, target: EventTarget | null): (() => void) | undefined {
  if (focus.editor.isOpen) return () => focus.endEdit();
  const element = target instanceof Element ? target : undefined;
  return (key === "Enter" && isSteppable(element)) || isSelect(element) ? () => confirm(focus, "key") : undefined;
}

/** Lets Tab go round inside of a dialog: after the last element comes the first. */
function tabInTrap(focus: PageFocus, back: boolean): (() => void) | undefined {
  const screen = readScreen();
  const { trap, scope } = screen;
  if (!trap || scope.length === 0) return undefined;
  const at = scope.findIndex(({ element }) => element === document.activeElement);
  const next = at < 0 && back ? scope.length - 1 : (at + (back ? -1 : 1) + scope.length) % scope.length;
  return () => focus.focusElement(scope[next].element, "key", screen);
}

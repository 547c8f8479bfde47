import { endEdit, isEditing } from "./editing";
import { isSelect, isSteppable, isTextField } from "./fields";
import { focusElement, showFocus } from "./focus";
import type { Direction } from "./geometry";
import { back, confirm, move, page } from "./moving";
import { readScreen } from "./screen";
import { setNavInputInUse } from "./switches";
import { updateHintMode } from "./hintMode";

const arrows: Partial<Record<string, Direction>> = { ArrowUp: "up", ArrowDown: "down", ArrowLeft: "left", ArrowRight: "right" };

/** Returns whether the key means something in menus. */
export function handleKey(event: KeyboardEvent): boolean {
  if (event.altKey || event.ctrlKey || event.metaKey) return false;
  const run = meaningOf(event);
  if (!run) return false;
  showFocus("key");
  setNavInputInUse(true);
  run();
  return true;
}

function meaningOf(event: KeyboardEvent): (() => void) | undefined {
  const { key, target } = event;
  const direction = arrows[key];
  if (direction) return movesCaret(target, direction) ? undefined : () => move(direction, "key");
  switch (key) {
    // In a field, the upper key means more.
    case "PageDown": return () => void page(1, "key", -1);
    case "PageUp": return () => void page(-1, "key", 1);
    case "Enter": case " ": return pressOf(key, target);
    // A key held down leads back once, not through every screen behind.
    case "Escape": return () => { if (!event.repeat) back(); };
    case "Tab": return tabInTrap(event.shiftKey);
  }
  return undefined;
}

/** Whether a text needs this arrow for itself. */
function movesCaret(target: EventTarget | null, direction: Direction): boolean {
  if (!(target instanceof HTMLElement) || !isTextField(target)) return false;
  if (target instanceof HTMLInputElement) return direction === "left" || direction === "right";
  const { selectionStart, selectionEnd, value, readOnly } = target;
  const edge = direction === "up" || direction === "left" ? 0 : value.length;
  return !readOnly && !(selectionStart === edge && selectionEnd === edge);
}

function pressOf(key: string, target: EventTarget | null): (() => void) | undefined {
  if (isEditing()) {
    return () => {
      endEdit();
      updateHintMode();
    };
  }
  const element = target instanceof Element ? target : undefined;
  return (key === "Enter" && isSteppable(element)) || isSelect(element) ? () => confirm("key") : undefined;
}

/** Round and round inside of a dialog. */
function tabInTrap(back: boolean): (() => void) | undefined {
  const screen = readScreen();
  const { trap, scope } = screen;
  if (!trap || scope.length === 0) return undefined;
  const at = scope.findIndex(({ element }) => element === document.activeElement);
  const next = at < 0 && back ? scope.length - 1 : (at + (back ? -1 : 1) + scope.length) % scope.length;
  return () => focusElement(scope[next].element, "key", screen);
}

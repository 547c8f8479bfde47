import { Emitter } from "../../core/emitter";
import { isEdited } from "./editing";
import { isRange, isSelect, isSteppable, isTextField } from "./fields";
import { currentNavPopup } from "./popupState";
import { readScreen, showsGears, type Screen } from "./screen";
import { scrollAreaOf } from "./scrolling";

/** What the buttons do at the moment, as the hint bar tells it. */
export type HintMode =
  | "move" | "move:page" | "range" | "field" | "select" | "text"
  | "edit" | "editDate" | "editTime" | "editDateTime"
  | "keyboard" | "list";

export function navHintMode(screen: Screen = readScreen()): HintMode {
  const popup = currentNavPopup();
  if (popup) return popup.kind === "keyboard" ? "keyboard" : "list";
  const element = screen.focused?.element;
  if (isEdited(element)) {
    const modes: Record<string, HintMode> = { date: "editDate", time: "editTime", "datetime-local": "editDateTime" };
    return modes[(element as HTMLInputElement).type] ?? "edit";
  }
  if (isRange(element)) return "range";
  if (isSteppable(element)) return "field";
  if (isSelect(element)) return "select";
  if (isTextField(element)) return "text";
  const area = scrollAreaOf(element ?? document.body).element;
  return area.scrollHeight - area.clientHeight > 40 && !showsGears() ? "move:page" : "move";
}

let current: HintMode = "move";
const onChange = new Emitter();

export const currentHintMode = (): HintMode => current;
export const onHintModeChange = (listener: () => void) => onChange.on(listener);

export function updateHintMode(screen?: Screen): void {
  const mode = navHintMode(screen);
  if (mode === current) return;
  current = mode;
  onChange.emit();
}

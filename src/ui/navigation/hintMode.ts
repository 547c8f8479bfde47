import { isRange, isSelect, isSteppable, isTextField } from "./fields";
import { showsGears } from "./screen";
import { scrollAreaOf } from "./scrolling";

/** What the buttons do at the moment, as the hint bar tells it. */
export type HintMode =
  | "move"
  | "move:page"
  | "range"
  | "field"
  | "select"
  | "text"
  | "edit"
  | "editDate"
  | "editTime"
  | "editDateTime"
  | "keyboard"
  | "list";

const editModes: Readonly<Record<string, HintMode>> = {
  date: "editDate",
  time: "editTime",
  "datetime-local": "editDateTime",
};

/** What the buttons do while `element` has the focus and no popup is open. */
export function hintModeOf(element: HTMLElement | undefined, isEdited: boolean): HintMode {
  if (isRange(element)) return "range";
  if (isSteppable(element)) return isEdited ? (editModes[element.type] ?? "edit") : "field";
  if (isSelect(element)) return "select";
  if (isTextField(element)) return "text";
  const area = scrollAreaOf(element ?? document.body).element;
  return area.scrollHeight - area.clientHeight > 40 && !showsGears() ? "move:page" : "move";
}

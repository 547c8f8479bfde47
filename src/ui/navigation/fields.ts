export type TextField = HTMLInputElement | HTMLTextAreaElement;

const textTypes = new Set(["text", "search", "email", "url", "tel", "password"]);
const dateTypes = new Set(["date", "time", "datetime-local"]);

const isInput = (element: Element | undefined): element is HTMLInputElement => element instanceof HTMLInputElement;
export const isSelect = (element: Element | undefined): element is HTMLSelectElement =>
  element instanceof HTMLSelectElement;
export const isRange = (element: Element | undefined): element is HTMLInputElement =>
  isInput(element) && element.type === "range";
export const isDate = (element: Element | undefined): element is HTMLInputElement =>
  isInput(element) && dateTypes.has(element.type);
/** Whether arrows change the field once the rider has confirmed it. Before that, they lead past it. */
export const isSteppable = (element: Element | undefined): element is HTMLInputElement =>
  isInput(element) && (element.type === "number" || isDate(element));
export const isTextField = (element: Element | undefined): element is TextField =>
  element instanceof HTMLTextAreaElement || (isInput(element) && textTypes.has(element.type));

/** A field that can't be worked with arrow buttons, and the popup that stands in for it. */
export type NavPopup =
  | { kind: "select"; el: HTMLSelectElement; title: string }
  | { kind: "keyboard"; el: TextField; title: string };

export function popupFor(element: Element): NavPopup | undefined {
  if (isSelect(element)) return { kind: "select", el: element, title: fieldLabel(element) };
  return isTextField(element) ? { kind: "keyboard", el: element, title: fieldLabel(element) } : undefined;
}

function fieldLabel(field: TextField | HTMLSelectElement): string {
  const placeholder = isSelect(field) ? "" : field.placeholder;
  return field.labels?.[0]?.textContent.trim() || field.ariaLabel || placeholder;
}

/** Writes a value the way typing does, so that React's handlers run. */
export function setInputValue(field: TextField | HTMLSelectElement, text: string): void {
  // React overrides `value` on the element itself to notice such writes; the prototype's setter goes past it.
  const kind = isSelect(field) ? HTMLSelectElement : isInput(field) ? HTMLInputElement : HTMLTextAreaElement;
  Object.getOwnPropertyDescriptor(kind.prototype, "value")?.set?.call(field, text);
  field.dispatchEvent(new Event("input", { bubbles: true }));
  field.dispatchEvent(new Event("change", { bubbles: true }));
}

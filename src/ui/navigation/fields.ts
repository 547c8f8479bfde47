import { bigStep, stepNumber, type NumberBounds } from "./stepNumber";
import { dateStep, stepDateInput, type DateKind, type Step } from "./dateInput";

export type TextField = HTMLInputElement | HTMLTextAreaElement;

const textTypes = new Set(["text", "search", "email", "url", "tel", "password"]);
const dateTypes = new Set(["date", "time", "datetime-local"]);

const isInput = (element: Element | undefined): element is HTMLInputElement => element instanceof HTMLInputElement;
export const isSelect = (element: Element | undefined): element is HTMLSelectElement => element instanceof HTMLSelectElement;
export const isRange = (element: Element | undefined): element is HTMLInputElement => isInput(element) && element.type === "range";
export const isDate = (element: Element | undefined): element is HTMLInputElement => isInput(element) && dateTypes.has(element.type);
/** Changed with arrows once the rider has confirmed it, so that arrows can also pass it by. */
export const isSteppable = (element: Element | undefined): element is HTMLInputElement => isInput(element) && (element.type === "number" || isDate(element));
export const isTextField = (element: Element | undefined): element is TextField =>
  element instanceof HTMLTextAreaElement || (isInput(element) && textTypes.has(element.type));

export function fieldLabel(field: TextField | HTMLSelectElement): string {
  const placeholder = isSelect(field) ? "" : field.placeholder;
  return field.labels?.[0]?.textContent.trim() || field.ariaLabel || placeholder;
}

/** The screen may still show the old value when the next press comes, so a quick one counts from here. */
let lastWrite: { field: HTMLInputElement; text: string; atMs: number } | undefined;
const staleAfterMs = 150;

/** Writes a value the way typing does, so that React's handlers run. */
export function setInputValue(field: TextField | HTMLSelectElement, text: string): void {
  // React overrides `value` on the element itself to notice such writes; the prototype's setter goes past it.
  const kind = isSelect(field) ? HTMLSelectElement : isInput(field) ? HTMLInputElement : HTMLTextAreaElement;
  Object.getOwnPropertyDescriptor(kind.prototype, "value")?.set?.call(field, text);
  lastWrite = undefined;
  field.dispatchEvent(new Event("input", { bubbles: true }));
  field.dispatchEvent(new Event("change", { bubbles: true }));
}

function currentText(field: HTMLInputElement): string {
  return lastWrite?.field === field && performance.now() - lastWrite.atMs < staleAfterMs ? lastWrite.text : field.value;
}

function write(field: HTMLInputElement, text: string): void {
  setInputValue(field, text);
  lastWrite = { field, text, atMs: performance.now() };
}

function boundsOf(field: HTMLInputElement): NumberBounds {
  const [min, max] = isRange(field) ? [0, 100] : [-Infinity, Infinity];
  const given = (text: string, otherwise: number) => text !== "" && Number.isFinite(Number(text)) ? Number(text) : otherwise;
  return { min: given(field.min, min), max: given(field.max, max), step: given(field.step, 1) };
}

/** Returns whether the value changed. */
export function stepField(field: HTMLInputElement, steps: number): boolean {
  const text = currentText(field);
  const value = text === "" ? NaN : Number(text);
  const next = stepNumber(value, boundsOf(field), steps);
  if (next === value) return false;
  write(field, String(next));
  return true;
}

export function stepFieldTowards(field: HTMLInputElement, step: Step): void {
  if (isDate(field)) {
    const kind = field.type as DateKind;
    const text = currentText(field);
    const { unit, amount } = dateStep(kind, step);
    const next = stepDateInput(kind, text, unit, amount, field.min, field.max, new Date());
    if (next !== text) write(field, next);
    return;
  }
  const big = bigStep(boundsOf(field));
  stepField(field, { up: 1, right: 1, down: -1, left: -1, more: big, less: -big }[step]);
}

import { dateStep, stepDateInput, type DateKind, type Step } from "./dateInput";
import { isDate, isRange, setInputValue } from "./fields";
import { bigStep, stepNumber, type NumberBounds } from "./stepNumber";

const staleAfterMs = 150;

/** Changes numbers, ranges and dates with arrows. */
export class FieldEditor {
  /** The field that arrows change right now, with its text from before, so that "back" can bring it back. */
  #edit: { field: HTMLInputElement; before: string } | undefined;
  /**
   * The latest text that was written. A quick next press counts from it, because the screen may still show the old
   * value.
   */
  #lastWrite: { field: HTMLInputElement; text: string; atMs: number } | undefined;

  get isOpen(): boolean {
    return this.#edit !== undefined;
  }

  edits(element: Element | undefined): element is HTMLInputElement {
    return element !== undefined && this.#edit?.field === element;
  }

  begin(field: HTMLInputElement): void {
    this.#edit = { field, before: field.value };
    field.classList.add("nav-editing");
  }

  end({ revert = false } = {}): void {
    if (!this.#edit) return;
    const { field, before } = this.#edit;
    this.#edit = undefined;
    field.classList.remove("nav-editing");
    if (revert && field.value !== before) this.#write(field, before);
  }

  /** Returns whether the value changed. */
  step(field: HTMLInputElement, steps: number): boolean {
    const text = this.#textOf(field);
    const value = text === "" ? NaN : Number(text);
    const next = stepNumber(value, boundsOf(field), steps);
    if (next === value) return false;
    this.#write(field, String(next));
    return true;
  }

  stepTowards(field: HTMLInputElement, step: Step): void {
    if (isDate(field)) {
      const kind = field.type as DateKind;
      const text = this.#textOf(field);
      const { unit, amount } = dateStep(kind, step);
      const next = stepDateInput(kind, text, unit, amount, field.min, field.max, new Date());
      if (next !== text) this.#write(field, next);
      return;
    }
    const big = bigStep(boundsOf(field));
    this.step(field, { up: 1, right: 1, down: -1, left: -1, more: big, less: -big }[step]);
  }

  #textOf(field: HTMLInputElement): string {
    const last = this.#lastWrite;
    return last?.field === field && performance.now() - last.atMs < staleAfterMs ? last.text : field.value;
  }

  #write(field: HTMLInputElement, text: string): void {
    setInputValue(field, text);
    this.#lastWrite = { field, text, atMs: performance.now() };
  }
}

function boundsOf(field: HTMLInputElement): NumberBounds {
  const [min, max] = isRange(field) ? [0, 100] : [-Infinity, Infinity];
  const given = (text: string, otherwise: number) =>
    text !== "" && Number.isFinite(Number(text)) ? Number(text) : otherwise;
  return { min: given(field.min, min), max: given(field.max, max), step: given(field.step, 1) };
}

import { setInputValue } from "./fields";

/** The field that arrows change right now, with its text from before, so that "back" can bring it back. */
let edit: { field: HTMLInputElement; before: string } | undefined;

export const isEdited = (element: Element | undefined): boolean => element !== undefined && edit?.field === element;
export const isEditing = (): boolean => edit !== undefined;

export function beginEdit(field: HTMLInputElement): void {
  edit = { field, before: field.value };
  field.classList.add("nav-editing");
}

export function endEdit({ revert = false } = {}): void {
  if (!edit) return;
  const { field, before } = edit;
  edit = undefined;
  field.classList.remove("nav-editing");
  if (revert && field.value !== before) setInputValue(field, before);
}

import type { TextField } from "./fields";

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

/** A controller opens our own keyboard, so the phone's stays closed until the field is left. */
export function suppressSoftKeyboard(field: TextField): void {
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

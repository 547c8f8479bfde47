import { Emitter } from "../../core/emitter";

/** A field that can't be worked with arrow buttons, and the popup that stands in for it. */
export type NavPopup =
  | { kind: "select"; el: HTMLSelectElement; title: string }
  | { kind: "keyboard"; el: HTMLInputElement | HTMLTextAreaElement; title: string };

let open: NavPopup | undefined;
const onChange = new Emitter();

export const currentNavPopup = (): NavPopup | undefined => open;
export const onNavPopupChange = (listener: () => void) => onChange.on(listener);

export function openNavPopup(popup: NavPopup): void {
  open = popup;
  onChange.emit();
}

export function closeNavPopup(): void {
  if (!open) return;
  open = undefined;
  onChange.emit();
}

import { useEffect, type RefObject } from "react";
import { pushBackHandler } from "../navigation/backStack";
import { focusWithLastMode } from "../navigation/focus";
import { closeNavPopup } from "../navigation/popupState";

export function closePopupAndRefocus(field: HTMLElement): void {
  closeNavPopup();
  // The popup is still on the screen, and would take the focus back.
  setTimeout(() => { if (field.isConnected) focusWithLastMode(field); });
}

export function useBackClosesPopup(field: HTMLElement): void {
  useEffect(() => pushBackHandler(() => {
    closePopupAndRefocus(field);
    return true;
  }), [field]);
}

export function useFocusOnMount(element: RefObject<HTMLElement | null>): void {
  useEffect(() => { if (element.current) focusWithLastMode(element.current); }, [element]);
}

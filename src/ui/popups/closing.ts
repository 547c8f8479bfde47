import { useEffect, type RefObject } from "react";
import { pushBackHandler } from "../navigation/backStack";
import { pageFocus } from "../navigation/focus";

export function closePopupAndRefocus(field: HTMLElement): void {
  pageFocus.closeNavPopup();
  // Waits until the popup has gone, which would otherwise take the focus back.
  setTimeout(() => {
    if (field.isConnected) pageFocus.focusWithLastMode(field);
  });
}

export function useBackClosesPopup(field: HTMLElement): void {
  useEffect(
    () =>
      pushBackHandler(() => {
        closePopupAndRefocus(field);
        return true;
      }),
    [field],
  );
}

export function useFocusOnMount(element: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    if (element.current) pageFocus.focusWithLastMode(element.current);
  }, [element]);
}

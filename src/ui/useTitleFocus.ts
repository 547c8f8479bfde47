import { useEffect, useRef, type RefObject } from "react";

/**
 * Gives the focus to a new screen's title if the pressed button has gone or is hidden: a screen reader would otherwise
 * fall silent. The heading that gets the returned ref needs `tabIndex={-1}`.
 */
export function useTitleFocus(title: string): RefObject<HTMLHeadingElement | null> {
  const heading = useRef<HTMLHeadingElement>(null);
  useEffect(() => {
    const held = document.activeElement;
    if (!held || held === document.body || !held.checkVisibility()) heading.current?.focus({ preventScroll: true });
  }, [title]);
  return heading;
}

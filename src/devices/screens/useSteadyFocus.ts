import { useEffect, type RefObject } from "react";

const topOf = (element: Element) => element.getBoundingClientRect().top;

/**
 * Keeps the focused element at its place in the window when something appears above it. On a television, it would
 * otherwise move out of sight. Only `news` that is in sight may push it down.
 */
export function useSteadyFocus(news: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const head = news.current!;
    const page = head.parentElement!;
    const read = () => {
      const focused = page.querySelector(".section :focus");
      return { focused, placePx: focused ? topOf(focused) - topOf(page) : 0, newsPx: head.offsetHeight };
    };
    let last = read();
    const remember = () => {
      last = read();
    };
    const hold = () => {
      const before = last;
      remember();
      const wasPx = topOf(page) + before.placePx;
      if (!last.focused || last.focused !== before.focused || wasPx < 0 || wasPx > innerHeight) return;
      const seenPx = head.getBoundingClientRect().bottom > 0 ? Math.max(0, last.newsPx - before.newsPx) : 0;
      scrollBy({ top: last.placePx - before.placePx - seenPx, behavior: "instant" });
    };
    const sizes = new ResizeObserver(hold);
    sizes.observe(page);
    page.addEventListener("focusin", remember);
    return () => {
      sizes.disconnect();
      page.removeEventListener("focusin", remember);
    };
  }, [news]);
}

import type { Place, Screen } from "./screen";
import type { Box } from "./geometry";
import { scrollBehavior } from "../reducedMotion";

/** The part of the window in which an element scrolls. */
export interface ScrollArea { element: Element; top: number; height: number }

export function scrollAreaOf(element: Element): ScrollArea {
  for (let area = element.parentElement; area && area !== document.body; area = area.parentElement) {
    if (area.scrollHeight <= area.clientHeight + 4 || !/^(auto|scroll)$/.test(getComputedStyle(area).overflowY)) continue;
    const { top, height } = area.getBoundingClientRect();
    return { element: area, top, height };
  }
  return { element: document.scrollingElement ?? document.documentElement, top: 0, height: innerHeight };
}

/** Scrolls by a share of what is visible: 1 is a whole page down, -0.4 a bit up. */
export function scrollByShare({ element, height }: ScrollArea, share: number): void {
  element.scrollBy({ top: share * height, behavior: scrollBehavior() });
}

export function scrollIntoView(element: Element): void {
  element.scrollIntoView({ block: "nearest", inline: "nearest", behavior: scrollBehavior() });
}

/** Keeps a focused element clear of bars that are fixed over the bottom of its scroll area. */
export function padCovers(element: HTMLElement): void {
  const area = scrollAreaOf(element).element as HTMLElement;
  const covers = [...area.querySelectorAll<HTMLElement>("[data-nav-cover]")].filter((cover) => !cover.contains(element));
  const tallest = Math.max(0, ...covers.map((cover) => cover.offsetHeight + (Number.parseFloat(getComputedStyle(cover).bottom) || 0)));
  const margin = Number.parseFloat(getComputedStyle(element).scrollMarginBottom) || 0;
  const padding = tallest > 0 ? Math.max(0, Math.round(tallest + 16 - margin)) : 0;
  area.style.scrollPaddingBottom = padding > 0 ? `${padding}px` : "";
}

const stickyBar = ".topbar, [data-nav-sticky]";

/**
 * Boxes as the rider thinks of them: content by its place on the whole page, so that what is scrolled away still lies above,
 * and bars that stick to the window above all of it. From within a bar, everything lies where it truly is.
 */
export function boxesForTravel({ trap, focused }: Screen, places: readonly Place[]): Box[] {
  if (trap) return places.map(({ box }) => box);
  const fromBar = focused?.element.closest(stickyBar) ?? null;
  const scrolled = scrollY;
  return places.map(({ element, box }) => !fromBar && element.closest(stickyBar) ? box : { ...box, top: box.top + scrolled });
}

import { clamp } from "../../core/numbers";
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

const comesToRestMs = 400;
let lastMoveMs = -Infinity;

/** Whoever presses on while the page still moves wants to see what has the focus, not how the page gets there. */
function pressedBehavior(): ScrollBehavior {
  const sinceMs = performance.now() - lastMoveMs;
  lastMoveMs = performance.now();
  return sinceMs < comesToRestMs ? "instant" : scrollBehavior();
}

/** Scrolls by a share of what is visible: 1 is a whole page down, -0.4 a bit up. */
export function scrollByShare({ element, height }: ScrollArea, share: number): void {
  journey = undefined;
  element.scrollBy({ top: share * height, behavior: pressedBehavior() });
}

/** Where the page is on its way to, which takes less than a second. */
let journey: { section: Element; toPx: number; startMs: number } | undefined;

/** How far the page still has to go to where `scrollPageTo` sent it. */
export function restOfJourneyPx(): number {
  if (!journey?.section.isConnected || performance.now() - journey.startMs > 1000) journey = undefined;
  return journey ? journey.toPx - scrollY : 0;
}

/** Whoever presses the next key while the page still moves goes on from where it leads. */
export function scrollPageTo(section: Element): void {
  const { scrollHeight, clientHeight } = document.documentElement;
  const sectionPx = section.getBoundingClientRect().top + scrollY - (Number.parseFloat(getComputedStyle(section).scrollMarginTop) || 0);
  const toPx = clamp(sectionPx, 0, scrollHeight - clientHeight);
  journey = { section, toPx, startMs: performance.now() };
  scrollTo({ top: toPx, behavior: scrollBehavior() });
}

export function scrollIntoView(element: Element): void {
  const rest = restOfJourneyPx();
  const { top, bottom } = element.getBoundingClientRect();
  // The page is already on its way there. Its foot may lie under a bar.
  if (rest !== 0 && top > rest && bottom < rest + 0.8 * innerHeight) return;
  journey = undefined;
  element.scrollIntoView({ block: "nearest", inline: "nearest", behavior: pressedBehavior() });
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
 * and bars that stick to the window above all of it. From within a bar, everything lies where it truly is, or will be once the page has arrived.
 */
export function boxesForTravel({ trap, focused }: Screen, places: readonly Place[]): Box[] {
  if (trap) return places.map(({ box }) => box);
  const fromBar = focused?.element.closest(stickyBar) ?? null;
  const shift = fromBar ? -restOfJourneyPx() : scrollY;
  return places.map(({ element, box }) => element.closest(stickyBar) ? box : { ...box, top: box.top + shift });
}

import { clamp } from "../../core/numbers";
import type { Place, Screen } from "./screen";
import type { Box } from "./geometry";
import { scrollBehavior } from "../reducedMotion";

/** The part of the window in which an element scrolls. */
export interface ScrollArea {
  element: Element;
  top: number;
  height: number;
}

export function scrollAreaOf(element: Element): ScrollArea {
  for (let area = element.parentElement; area && area !== document.body; area = area.parentElement) {
    if (area.scrollHeight <= area.clientHeight + 4 || !/^(auto|scroll)$/.test(getComputedStyle(area).overflowY))
      continue;
    const { top, height } = area.getBoundingClientRect();
    return { element: area, top, height };
  }
  return { element: document.scrollingElement ?? document.documentElement, top: 0, height: innerHeight };
}

/** Keeps a focused element clear of bars that are fixed over the bottom of its scroll area. */
export function padCovers(element: HTMLElement): void {
  const area = scrollAreaOf(element).element as HTMLElement;
  const covers = [...area.querySelectorAll<HTMLElement>("[data-nav-cover]")].filter(
    (cover) => !cover.contains(element),
  );
  const tallest = Math.max(
    0,
    ...covers.map((cover) => cover.offsetHeight + (Number.parseFloat(getComputedStyle(cover).bottom) || 0)),
  );
  const margin = Number.parseFloat(getComputedStyle(element).scrollMarginBottom) || 0;
  const padding = tallest > 0 ? Math.max(0, Math.round(tallest + 16 - margin)) : 0;
  area.style.scrollPaddingBottom = padding > 0 ? `${padding}px` : "";
}

/** Scrolls a bar sideways until one of its buttons stands well within it. */
export function scrollBarTo(bar: Element, button: Element): void {
  const [outer, inner] = [bar.getBoundingClientRect(), button.getBoundingClientRect()];
  const margin = 40;
  const tooFarLeft = Math.min(0, inner.left - outer.left - margin);
  const tooFarRight = Math.max(0, inner.right - outer.right + margin);
  const left = tooFarLeft || tooFarRight;
  if (left) bar.scrollBy({ left, behavior: scrollBehavior() });
}

const comesToRestMs = 400;
const stickyBar = ".topbar, [data-nav-sticky]";

/** Moves the page to where the rider's presses lead. */
export class PageScroll {
  #lastMoveMs = -Infinity;
  /** Where the page is on its way to. */
  #journey: { section: Element; toPx: number; untilMs: number } | undefined;

  /** Scrolls by a share of what is visible: 1 is a whole page down, -0.4 a bit up. */
  byShare({ element, height }: ScrollArea, share: number): void {
    this.#journey = undefined;
    element.scrollBy({ top: share * height, behavior: this.#pressedBehavior() });
  }

  /** Scrolls the page to a section. A key that is pressed while the page still moves counts from where it will stop. */
  toSection(section: Element): void {
    const { scrollHeight, clientHeight } = document.documentElement;
    const sectionPx =
      section.getBoundingClientRect().top +
      scrollY -
      (Number.parseFloat(getComputedStyle(section).scrollMarginTop) || 0);
    const toPx = clamp(sectionPx, 0, scrollHeight - clientHeight);
    // Scrolling may take seconds on a slow machine, so the journey lasts until "scrollend". Only browsers without that
    // event get a time limit.
    const tellsEnd = "onscrollend" in document;
    const journey = { section, toPx, untilMs: tellsEnd ? Infinity : performance.now() + 1000 };
    this.#journey = Math.abs(toPx - scrollY) < 1 ? undefined : journey;
    if (tellsEnd)
      document.addEventListener(
        "scrollend",
        () => {
          if (this.#journey === journey) this.#journey = undefined;
        },
        { once: true },
      );
    scrollTo({ top: toPx, behavior: scrollBehavior() });
  }

  /** Jumps to the top of the page, for a new screen. */
  toTop(): void {
    const wasMoving = this.#journey !== undefined;
    this.#journey = undefined;
    const jump = () => scrollTo({ top: 0, behavior: "instant" });
    jump();
    // Chromium still adds the rest of a smooth scroll that was under way, so the next frame jumps again.
    if (wasMoving) requestAnimationFrame(jump);
  }

  /** How far the page still has to go to where `toSection` sent it. */
  get restPx(): number {
    const journey = this.#journey;
    return journey?.section.isConnected && performance.now() <= journey.untilMs ? journey.toPx - scrollY : 0;
  }

  intoView(element: Element): void {
    const rest = this.restPx;
    // A bar is always in view, so only the bar itself scrolls sideways: `scrollIntoView` would stop the page half-way.
    const bar = rest !== 0 && element.closest(stickyBar);
    if (bar) return scrollBarTo(bar, element);
    const { top, bottom } = element.getBoundingClientRect();
    // The element will be in view once the page has arrived. The lowest fifth of the window doesn't count, as a bar may
    // cover it.
    if (rest !== 0 && top > rest && bottom < rest + 0.8 * innerHeight) return;
    this.#journey = undefined;
    element.scrollIntoView({ block: "nearest", inline: "nearest", behavior: this.#pressedBehavior() });
  }

  /**
   * Boxes as the rider thinks of them: content by its place on the whole page, so that what is scrolled away still lies
   * above, and bars that stick to the window above all of it. From within a bar, everything lies where it truly is, or
   * will be once the page has arrived.
   */
  boxesForTravel({ trap, focused }: Screen, places: readonly Place[]): Box[] {
    if (trap) return places.map(({ box }) => box);
    const fromBar = focused?.element.closest(stickyBar) ?? null;
    const shift = fromBar ? -this.restPx : scrollY;
    return places.map(({ element, box }) => (element.closest(stickyBar) ? box : { ...box, top: box.top + shift }));
  }

  /** Whoever presses on while the page still moves wants to see what has the focus, not how the page gets there. */
  #pressedBehavior(): ScrollBehavior {
    const sinceMs = performance.now() - this.#lastMoveMs;
    this.#lastMoveMs = performance.now();
    return sinceMs < comesToRestMs ? "instant" : scrollBehavior();
  }
}

import { runBackHandlers } from "./backStack";
import { isRange, isSteppable, popupFor } from "./fields";
import type { NavMode, PageFocus } from "./focus";
import { isVertical, pickInDirection, pickNearest, pickOnPage, signOf, type Direction } from "./geometry";
import { readScreen, showsGears, type Place, type Screen } from "./screen";
import { scrollAreaOf, type ScrollArea } from "./scrolling";

function focusNearest(focus: PageFocus, screen: Screen, mode: NavMode): void {
  const place = focus.memory.nearest(screen);
  if (place) focus.focusElement(place.element, mode, screen);
}

/** An arrow key or the d-pad. */
export function move(focus: PageFocus, direction: Direction, mode: NavMode): void {
  const { editor, scroll } = focus;
  const screen = readScreen();
  const { focused, scope } = screen;
  if (editor.edits(focused?.element)) return editor.stepTowards(focused.element, direction);
  editor.end();
  // At either end of a range, left and right go on to its neighbour.
  if (!isVertical(direction) && isRange(focused?.element) && editor.step(focused.element, signOf(direction))) return;
  if (!focused) return focusNearest(focus, screen, mode);

  const others = scope.filter((place) => place !== focused);
  const [from] = scroll.boxesForTravel(screen, [focused]);
  let chosen: Place | undefined = others[pickInDirection(from, scroll.boxesForTravel(screen, others), direction)];
  if (isVertical(direction)) {
    chosen = chosen && settingOf(chosen, focused, scope);
    const area = scrollAreaOf((chosen ?? focused).element);
    if (!chosen || isLeap(chosen, area, signOf(direction), 0.4, scroll.restPx))
      return scroll.byShare(area, 0.4 * signOf(direction));
  } else {
    chosen ??= nextToPage(focused, others, direction);
  }
  if (chosen) focus.focusElement(chosen.element, mode, screen);
}

/**
 * Finds the neighbour to the left or right where a column stays in view while the page scrolls: it is next to every row
 * of the page, and every row is next to it.
 */
function nextToPage({ element, box }: Place, others: readonly Place[], direction: Direction): Place | undefined {
  const stays = (one: Element) => one.closest("[data-nav-beside]") !== null;
  const ahead = others.filter((place) => {
    const [near, far] = direction === "right" ? [box, place.box] : [place.box, box];
    return stays(place.element) !== stays(element) && near.left + near.width <= far.left;
  });
  return ahead[
    pickNearest(
      box,
      ahead.map((place) => place.box),
    )
  ];
}

/**
 * Whether a place lies further out of view than this share of the visible height. The page then scrolls instead, to
 * show what lies between.
 */
function isLeap({ box }: Place, { top, height }: ScrollArea, sign: 1 | -1, share: number, restPx: number): boolean {
  const boxTop = box.top - restPx;
  return sign > 0 ? boxTop > top + (1 + share) * height : boxTop + box.height < top - share * height;
}

/** Up and down enter a row of options at the one that is set. */
function settingOf(place: Place, from: Place, scope: readonly Place[]): Place {
  const options = place.element.closest(".seg");
  if (!options || options.contains(from.element)) return place;
  return scope.find(({ element }) => options.contains(element) && element.ariaPressed === "true") ?? place;
}

/**
 * Page keys and gear buttons: a page down (1) or up (-1). In a field they take a big step instead, up with `fieldSign`
 * 1. Returns whether there was something to do.
 */
export function page(focus: PageFocus, sign: 1 | -1, mode: NavMode, fieldSign: 1 | -1 = sign): boolean {
  const { editor, scroll } = focus;
  const screen = readScreen();
  const { focused } = screen;
  const element = focused?.element;
  if (editor.edits(element) || isRange(element)) {
    editor.stepTowards(element, fieldSign > 0 ? "more" : "less");
    return true;
  }
  if (mode === "pad" && showsGears()) return false;
  const area = scrollAreaOf(element ?? document.body);
  const next = focused && pageAway(focus, screen, focused, sign, 0.8 * area.height);
  if (next && !isLeap(next, area, sign, 0.8, scroll.restPx)) focus.focusElement(next.element, mode, screen);
  else scroll.byShare(area, 0.8 * sign);
  return true;
}

function pageAway(
  { scroll }: PageFocus,
  screen: Screen,
  focused: Place,
  sign: 1 | -1,
  length: number,
): Place | undefined {
  const others = screen.scope.filter((place) => place !== focused);
  const [from] = scroll.boxesForTravel(screen, [focused]);
  return others[pickOnPage(from, scroll.boxesForTravel(screen, others), sign, length)];
}

export function confirm(focus: PageFocus, mode: NavMode): void {
  const screen = readScreen();
  const element = screen.focused?.element;
  if (!element) return focusNearest(focus, screen, mode);
  if (isRange(element)) return;
  if (focus.editor.edits(element)) return focus.endEdit();
  if (isSteppable(element)) {
    focus.editor.begin(element);
    return focus.updateHintMode();
  }
  const popup = popupFor(element);
  if (popup) focus.openNavPopup(popup);
  else element.click();
}

export function back(focus: PageFocus): void {
  if (focus.editor.isOpen) focus.endEdit({ revert: true });
  else runBackHandlers();
}

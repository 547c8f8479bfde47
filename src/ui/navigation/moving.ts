import { beginEdit, endEdit, isEdited, isEditing } from "./editing";
import { fieldLabel, isRange, isSelect, isSteppable, isTextField, stepField, stepFieldTowards } from "./fields";
import { focusElement, type NavMode } from "./focus";
import { isVertical, pickInDirection, pickNearest, pickOnPage, signOf, type Direction } from "./geometry";
import { updateHintMode } from "./hintMode";
import { nearestToLastFocus } from "./memory";
import { openNavPopup } from "./popupState";
import { runBackHandlers } from "./backStack";
import { readScreen, showsGears, type Place, type Screen } from "./screen";
import { boxesForTravel, restOfJourneyPx, scrollAreaOf, scrollByShare, type ScrollArea } from "./scrolling";

function focusNearest(screen: Screen, mode: NavMode): void {
  const place = nearestToLastFocus(screen);
  if (place) focusElement(place.element, mode, screen);
}

/** An arrow key or the d-pad. */
export function move(direction: Direction, mode: NavMode): void {
  const screen = readScreen();
  const { focused, scope } = screen;
  if (focused && isEdited(focused.element)) return stepFieldTowards(focused.element as HTMLInputElement, direction);
  endEdit();
  // At either end of a range, left and right go on to its neighbour.
  if (!isVertical(direction) && isRange(focused?.element) && stepField(focused.element, signOf(direction))) return;
  if (!focused) return focusNearest(screen, mode);

  const others = scope.filter((place) => place !== focused);
  const [from] = boxesForTravel(screen, [focused]);
  let chosen: Place | undefined = others[pickInDirection(from, boxesForTravel(screen, others), direction)];
  if (isVertical(direction)) {
    chosen = chosen && settingOf(chosen, focused, scope);
    const area = scrollAreaOf((chosen ?? focused).element);
    if (!chosen || isLeap(chosen, area, signOf(direction), 0.4)) return scrollByShare(area, 0.4 * signOf(direction));
  } else {
    chosen ??= nextToPage(focused, others, direction);
  }
  if (chosen) focusElement(chosen.element, mode, screen);
}

/** A column that stays in sight while the page scrolls is next to each of its rows, and they to it. */
function nextToPage({ element, box }: Place, others: readonly Place[], direction: Direction): Place | undefined {
  const stays = (one: Element) => one.closest("[data-nav-beside]") !== null;
  const ahead = others.filter((place) => {
    const [near, far] = direction === "right" ? [box, place.box] : [place.box, box];
    return stays(place.element) !== stays(element) && near.left + near.width <= far.left;
  });
  return ahead[pickNearest(box, ahead.map((place) => place.box))];
}

/** Rather show what lies between than go to something that is further out of sight than this share of what is visible. */
function isLeap({ box }: Place, { top, height }: ScrollArea, sign: 1 | -1, share: number): boolean {
  const boxTop = box.top - restOfJourneyPx();
  return sign > 0 ? boxTop > top + (1 + share) * height : boxTop + box.height < top - share * height;
}

/** Up and down enter a row of options at the one that is set. */
function settingOf(place: Place, from: Place, scope: readonly Place[]): Place {
  const options = place.element.closest(".seg");
  if (!options || options.contains(from.element)) return place;
  return scope.find(({ element }) => options.contains(element) && element.ariaPressed === "true") ?? place;
}

/**
 * Page keys and gear buttons: a page down (1) or up (-1). In a field they take a big step instead, up with `fieldSign` 1.
 * Returns whether there was something to do.
 */
export function page(sign: 1 | -1, mode: NavMode, fieldSign: 1 | -1 = sign): boolean {
  const screen = readScreen();
  const { focused, scope } = screen;
  if (focused && (isEdited(focused.element) || isRange(focused.element))) {
    stepFieldTowards(focused.element as HTMLInputElement, fieldSign > 0 ? "more" : "less");
    return true;
  }
  if (mode === "pad" && showsGears()) return false;
  const area = scrollAreaOf(focused?.element ?? document.body);
  const next = focused && pageAway(screen, focused, sign, 0.8 * area.height, scope);
  if (next && !isLeap(next, area, sign, 0.8)) focusElement(next.element, mode, screen);
  else scrollByShare(area, 0.8 * sign);
  return true;
}

function pageAway(screen: Screen, focused: Place, sign: 1 | -1, length: number, scope: readonly Place[]): Place | undefined {
  const others = scope.filter((place) => place !== focused);
  const [from] = boxesForTravel(screen, [focused]);
  return others[pickOnPage(from, boxesForTravel(screen, others), sign, length)];
}

export function confirm(mode: NavMode): void {
  const screen = readScreen();
  const element = screen.focused?.element;
  if (!element) return focusNearest(screen, mode);
  if (isEdited(element)) endEdit();
  else if (isRange(element)) return;
  else if (isSteppable(element)) beginEdit(element);
  else if (isSelect(element)) return openNavPopup({ kind: "select", el: element, title: fieldLabel(element) });
  else if (isTextField(element)) return openNavPopup({ kind: "keyboard", el: element, title: fieldLabel(element) });
  else return element.click();
  updateHintMode();
}

export function back(): void {
  if (!isEditing()) return void runBackHandlers();
  endEdit({ revert: true });
  updateHintMode();
}

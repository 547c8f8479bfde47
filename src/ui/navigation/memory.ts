import { pickNearest, type Box } from "./geometry";
import { firstPlace, isInTrap, screenSignature, type Place, type Screen } from "./screen";

/**
 * Name and position of the element that had the focus. They serve to find it again, since screens are drawn anew when
 * the rider returns.
 */
interface Entry {
  text: string;
  index: number;
}

const nameOf = (element: Element) => `${element.id}|${(element.ariaLabel ?? element.textContent).trim().slice(0, 80)}`;

/** Where the focus was, on each screen. */
export class FocusMemory {
  readonly #entries = new Map<string, Entry>();
  #last: { box: Box; signature: string } | undefined;
  lastOutsideTraps: HTMLElement | undefined;

  /** `screen` may be the one that was read before the focus moved. */
  remember(element: HTMLElement, { all }: Screen): void {
    const signature = screenSignature();
    const { left, top, width, height } = element.getBoundingClientRect();
    this.#last = { box: { left, top, width, height }, signature };
    if (isInTrap(element)) return;
    this.lastOutsideTraps = element;
    this.#entries.set(signature, { text: nameOf(element), index: all.findIndex((place) => place.element === element) });
  }

  /** The element closest to where focus was last on this screen, else the one to begin with. */
  nearest({ scope }: Screen): Place | undefined {
    if (this.#last?.signature !== screenSignature() || scope.length === 0) return firstPlace(scope);
    return scope[
      pickNearest(
        this.#last.box,
        scope.map(({ box }) => box),
      )
    ];
  }

  /** Where focus was when the rider left this screen. "later" as long as the screen may still fill up to there. */
  placeOn({ all, scope }: Screen, isFull: boolean): Place | "later" | undefined {
    const entry = this.#entries.get(screenSignature());
    if (!entry) return undefined;
    const named = scope
      .filter(({ element }) => entry.text !== "" && nameOf(element) === entry.text)
      .map((place) => ({ place, away: Math.abs(all.indexOf(place) - entry.index) }));
    // With nothing but its top bar, a screen is still reading from a slow disk.
    const mayFill = !isFull || scope.every(({ element }) => element.closest(".topbar"));
    if (named.length === 0 && scope.length <= entry.index && mayFill) return "later";
    const closest = named.reduce<(typeof named)[number] | undefined>(
      (best, one) => (best && best.away <= one.away ? best : one),
      undefined,
    );
    return closest?.place ?? scope[Math.max(0, Math.min(entry.index, scope.length - 1))];
  }
}

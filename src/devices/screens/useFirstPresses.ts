import { useEffect, useRef, type RefObject } from "react";
import { buttonActions, type ControllerButton } from "../../core/records";
import { trainerHub } from "../../core/trainerHub";
import { showsGears } from "../../ui/navigation/screen";
import { useHubAction } from "../../ui/useTrainerHub";

/** They only move the focus, and without them nobody gets past the card. */
const arrows: ReadonlySet<ControllerButton> = new Set(["up", "down", "left", "right"]);

/** Whoever tries a button in front of this card wants to see it light up. From the second press on, it works the menu as everywhere. */
export function useFirstPresses(card: RefObject<HTMLElement | null>): void {
  const tried = useRef(new Set(arrows));
  const isFirst = useRef(false);
  // Comes before the action of the same press.
  useEffect(
    () =>
      trainerHub.onButton.on(({ button, down }) => {
        const isNew = down && !tried.current.has(button) && isLookedAt(card.current);
        if (isNew) tried.current.add(button);
        isFirst.current = isNew && !shiftsNow(button);
      }),
    [card],
  );
  useHubAction(() => isFirst.current);
}

/** Beside a gear on display, riders try whether the buttons shift it. */
const shiftsNow = (button: ControllerButton) => showsGears() && (buttonActions[button]?.startsWith("gear") ?? false);

function isLookedAt(card: HTMLElement | null): boolean {
  if (!card) return false;
  const { top, bottom } = card.getBoundingClientRect();
  return top < innerHeight / 2 && bottom > innerHeight / 2;
}

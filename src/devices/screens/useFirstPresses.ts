import { useEffect, useRef, type RefObject } from "react";
import { buttonActions, type ControllerButton } from "../../core/records";
import { trainerHub } from "../../core/trainerHub";
import { showsGears } from "../../ui/navigation/screen";
import { useHubAction } from "../../ui/useTrainerHub";

/** These count as tried from the start. They only move the focus, and without them nobody gets past the card. */
const arrows: ReadonlySet<ControllerButton> = new Set(["up", "down", "left", "right"]);

/**
 * While the card is in the middle of the window, the first press of a button only lights it up there: the rider is
 * trying it. From the second press on, it works the menu as everywhere. Arrows do so from the start, and buttons that
 * shift gears always shift.
 */
export function useFirstPresses(card: RefObject<HTMLElement | null>): void {
  const tried = useRef(new Set(arrows));
  const isFirst = useRef(false);
  // `onButton` comes before the action of the same press.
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

/** Whether this button shifts gears here. Then even its first press shifts, since that is what riders want to try. */
const shiftsNow = (button: ControllerButton) => showsGears() && (buttonActions[button]?.startsWith("gear") ?? false);

function isLookedAt(card: HTMLElement | null): boolean {
  if (!card) return false;
  const { top, bottom } = card.getBoundingClientRect();
  return top < innerHeight / 2 && bottom > innerHeight / 2;
}

import { useCallback, useEffect, useEffectEvent, useRef, useState } from "react";
import { isTextEntry } from "../../core/textEntry";
import { trainerHub } from "../../core/trainerHub";
import { takeKeys } from "../../ui/navigation/keyTakers";
import { phrasePicks } from "../online/greetingRules";
import type { RideSession } from "../session/rideSession";

export interface PhrasePicker {
  /** Number of the highlighted phrase; null while the list is closed. */
  line: number | null;
  pick: (line: number | null) => void;
  say: (line: number) => void;
}

const heldMs = 450;

/**
 * Greets and says phrases by key and by a controller's A, which opens the list of phrases when held. Only while `isOn`,
 * since otherwise nobody can hear it.
 */
export function usePhrasePicker(session: RideSession | null, isOn: boolean): PhrasePicker {
  const [picked, pick] = useState<number | null>(null);
  const line = isOn ? picked : null;
  if (!isOn && picked !== null) pick(null);
  const held = useRef<ReturnType<typeof setTimeout>>(undefined);

  const say = useCallback(
    (chosen: number) => {
      session?.say(phrasePicks[chosen]);
      pick(null);
    },
    [session],
  );

  const press = useEffectEvent(({ code, repeat, shiftKey }: KeyboardEvent): boolean => {
    const digit = /^(?:Digit|Numpad)([1-8])$/.exec(code)?.[1];
    if (!isOn || !(digit || code === "KeyG" || code === "KeyT")) return false;
    if (repeat) return true;
    if (digit) say(Number(digit) - 1);
    else if (code === "KeyG") session?.greet(shiftKey ? 1 : 0);
    else pick(line === null ? 0 : null);
    return true;
  });
  const pressA = useEffectEvent((down: boolean): void => {
    if (down && line !== null) return say(line);
    const isTap = !down && held.current !== undefined;
    clearTimeout(held.current);
    held.current =
      down && isOn
        ? setTimeout(() => {
            held.current = undefined;
            pick(0);
          }, heldMs)
        : undefined;
    if (isTap) session?.greet(0);
  });
  useEffect(() => {
    if (!session) return undefined;
    const stopKeys = takeKeys(
      (event) => !event.ctrlKey && !event.altKey && !event.metaKey && !isTextEntry(event.target) && press(event),
    );
    const stopButtons = trainerHub.onButton.on(({ button, down }) => {
      if (button === "a") pressA(down);
    });
    return () => {
      stopKeys();
      stopButtons();
      clearTimeout(held.current);
    };
  }, [session]);
  return { line, pick, say };
}

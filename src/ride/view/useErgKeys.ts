import { useEffect } from "react";
import { isTextEntry } from "../../core/textEntry";
import type { RideSession } from "../session/rideSession";

const stepsW: Readonly<Partial<Record<string, number>>> = {
  NumpadAdd: 5, Equal: 5, NumpadSubtract: -5, Minus: -5, PageUp: 10, PageDown: -10,
};

/** Fixed watts by keyboard: on and off, more and less. */
export function useErgKeys(session: RideSession | null, isOn: boolean): void {
  useEffect(() => {
    if (!session || !isOn) return undefined;
    const onKey = (event: KeyboardEvent) => {
      const { code, key, repeat, ctrlKey, altKey, metaKey, target } = event;
      if (repeat || ctrlKey || altKey || metaKey || isTextEntry(target)) return;
      // The signs stand on other keys in other countries.
      const byW = key === "+" ? 5 : key === "-" ? -5 : stepsW[code];
      if (code === "KeyF") session.toggleErg();
      else if (byW !== undefined) session.stepErg(byW);
      else return;
      event.preventDefault();
    };
    addEventListener("keydown", onKey, { capture: true });
    return () => removeEventListener("keydown", onKey, { capture: true });
  }, [session, isOn]);
}

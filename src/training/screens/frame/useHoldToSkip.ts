import { useEffect, useEffectEvent, useState } from "react";
import { trainerHub } from "../../../core/trainerHub";

export const holdMs = 800;

/** Calls once when the right button has been held long enough. Returns whether it is being held. */
export function useHoldToSkip(onSkip: () => void, enabled: boolean): boolean {
  const [isHeld, setHeld] = useState(false);
  const skip = useEffectEvent(onSkip);
  useEffect(() => {
    if (!enabled) return undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const letGo = () => {
      clearTimeout(timer);
      setHeld(false);
    };
    const stop = trainerHub.onButton.on(({ button, down }) => {
      if (button !== "right") return;
      letGo();
      if (!down) return;
      setHeld(true);
      timer = setTimeout(() => {
        setHeld(false);
        skip();
      }, holdMs);
    });
    return () => {
      stop();
      letGo();
    };
  }, [enabled]);
  return isHeld;
}

import { useEffect, useEffectEvent, useState } from "react";
import { Emitter } from "../../../core/emitter";
import { trainerHub } from "../../../core/trainerHub";

export const holdMs = 800;

interface HoldToSkip {
  isHeld: boolean;
  /** Takes presses and releases from the screen and the keyboard, which work like the controller's right button. */
  hold: (down: boolean) => void;
}

/** Calls `onSkip` once when the controller's right button has been held long enough. */
export function useHoldToSkip(onSkip: () => void, enabled: boolean): HoldToSkip {
  const [isHeld, setHeld] = useState(false);
  const [finger] = useState(() => new Emitter<boolean>());
  const skip = useEffectEvent(onSkip);
  useEffect(() => {
    if (!enabled) return undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const hold = (down: boolean) => {
      clearTimeout(timer);
      setHeld(down);
      if (!down) return;
      timer = setTimeout(() => {
        setHeld(false);
        skip();
      }, holdMs);
    };
    const stops = [
      trainerHub.onButton.on(({ button, down }) => {
        if (button === "right") hold(down);
      }),
      finger.on(hold),
    ];
    return () => {
      for (const stop of stops) stop();
      hold(false);
    };
  }, [enabled, finger]);
  return { isHeld, hold: (down) => finger.emit(down) };
}

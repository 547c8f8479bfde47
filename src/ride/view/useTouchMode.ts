import { useEffect, useState } from "react";
import { useMediaQuery } from "../../ui/useMediaQuery";

/** Whether the rider uses their fingers: on a device made for it, or since they first did. */
export function useTouchMode(): boolean {
  const isCoarse = useMediaQuery("(pointer: coarse)");
  const [isTouched, setTouched] = useState(false);
  const isKnown = isCoarse || isTouched;
  useEffect(() => {
    if (isKnown) return undefined;
    const listening = new AbortController();
    addEventListener(
      "pointerdown",
      ({ pointerType }) => {
        if (pointerType === "touch") setTouched(true);
      },
      { capture: true, passive: true, signal: listening.signal },
    );
    return () => listening.abort();
  }, [isKnown]);
  return isKnown;
}

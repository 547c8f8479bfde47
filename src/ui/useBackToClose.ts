import { useEffect, useEffectEvent } from "react";
import { pushBackHandler } from "./navigation/backStack";

/** While the component is open, a step back closes it and nothing behind it. What can't be closed passes the step on. */
export function useBackToClose(onClose: (() => void) | undefined): void {
  const close = useEffectEvent(() => {
    onClose?.();
    return onClose !== undefined;
  });
  useEffect(() => pushBackHandler(() => close()), []);
}

import { useEffect, useEffectEvent } from "react";
import { pushBackHandler } from "./navigation/backStack";

/**
 * While the component is shown, a step back closes it and nothing behind it. Without `onClose`, the step goes to
 * whatever lies behind.
 */
export function useBackToClose(onClose: (() => void) | undefined): void {
  const close = useEffectEvent(() => {
    onClose?.();
    return onClose !== undefined;
  });
  useEffect(() => pushBackHandler(() => close()), []);
}

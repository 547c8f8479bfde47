import { useEffect, useEffectEvent } from "react";
import { pushBackHandler } from "./navigation/backStack";

/** While the component is open, a step back closes it and nothing behind it. */
export function useBackToClose(onClose: () => void): void {
  const close = useEffectEvent(onClose);
  useEffect(() => pushBackHandler(() => {
    close();
    return true;
  }), []);
}

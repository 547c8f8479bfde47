import type { Unsubscribe } from "../../core/emitter";

/** Calls `listener` whenever the device gets a connection again. */
export function onConnected(listener: () => void): Unsubscribe {
  addEventListener("online", listener);
  return () => removeEventListener("online", listener);
}

import type { Unsubscribe } from "../../core/emitter";

/** The device has a connection again. */
export function onConnected(listener: () => void): Unsubscribe {
  addEventListener("online", listener);
  return () => removeEventListener("online", listener);
}

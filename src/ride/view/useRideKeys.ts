import { useEffect, type RefObject } from "react";
import { isTextEntry } from "../../core/textEntry";
import { takeKeys } from "../../ui/navigation/keyTakers";
import type { ActionHandler } from "../hud/useChart";
import type { RideSession } from "../session/rideSession";
import { pressRideKey, steerKeys } from "./rideKeys";

/** Lets the keyboard control the ride. */
export function useRideKeys(session: RideSession | null, hudRef: RefObject<ActionHandler | null>): void {
  useEffect(() => {
    if (!session) return undefined;
    const ride = { session, hud: ((action) => hudRef.current?.(action) === true) satisfies ActionHandler };
    const stopKeys = takeKeys(
      (event) =>
        !event.ctrlKey && !event.altKey && !event.metaKey && !isTextEntry(event.target) && pressRideKey(ride, event),
    );
    const releases = new AbortController();
    const { signal } = releases;
    addEventListener("keyup", ({ code }) => steerKeys[code]?.(ride, false), { signal });
    // A window without the focus doesn't hear a key being released.
    addEventListener(
      "blur",
      () => {
        for (const letGo of Object.values(steerKeys)) letGo?.(ride, false);
      },
      { signal },
    );
    return () => {
      stopKeys();
      releases.abort();
    };
  }, [session, hudRef]);
}

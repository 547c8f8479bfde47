import { createContext, useCallback, useContext, useSyncExternalStore } from "react";
import type { StravaState } from "./records";
import { programStrava } from "./strava";

/** The program's own link with Strava, unless a preview provides another to show its cards in several states. */
export const StravaContext = createContext(programStrava);

/** Draws the component anew on every change. */
export function useStrava(): StravaState {
  const { store } = useContext(StravaContext);
  const listen = useCallback((notify: () => void) => store.onChange.on(notify), [store]);
  return useSyncExternalStore(
    listen,
    () => store.state,
    () => store.state,
  );
}

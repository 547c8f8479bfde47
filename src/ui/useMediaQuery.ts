import { useCallback, useSyncExternalStore } from "react";

/** Whether the query matches, now and after every change. False where media queries don't exist. */
export function useMediaQuery(query: string): boolean {
  const listen = useCallback(
    (notify: () => void) => {
      const list = typeof matchMedia === "function" ? matchMedia(query) : undefined;
      list?.addEventListener("change", notify);
      return () => list?.removeEventListener("change", notify);
    },
    [query],
  );
  const matches = () => typeof matchMedia === "function" && matchMedia(query).matches;
  return useSyncExternalStore(listen, matches, matches);
}

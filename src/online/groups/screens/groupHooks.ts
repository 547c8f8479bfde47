import { useEffect, useEffectEvent, useState, useSyncExternalStore } from "react";
import { cleanRiderName } from "../../../core/groupResults";
import { translate } from "../../../i18n/translate";
import { pushBackHandler } from "../../../ui/navigation/backStack";
import { pageFocus } from "../../../ui/navigation/focus";
import { useSettings } from "../../../ui/useSettings";
import { groupServerNow } from "../client/groupCalls";
import { groupStore, onGroupStore, type GroupStore } from "../client/groupStore";

const focusAfterMs = 30;

export const useGroupStore = (): GroupStore => useSyncExternalStore(onGroupStore, groupStore);

/** The service's time, to the second. */
export function useServerNow(): number {
  const [nowMs, setNow] = useState(groupServerNow);
  useEffect(() => {
    const timer = setInterval(() => setNow(groupServerNow()), 1000);
    return () => clearInterval(timer);
  }, []);
  return nowMs;
}

/** The name that other riders read. */
export const useRiderName = (): string => cleanRiderName(useSettings().riderName || translate("Fahrer"));

/**
 * Gives a new screen its first focus and its way back. `shown` names the screen; null while somebody rides, and the
 * ride takes all keys. `first` selects what gets the focus.
 */
export function useScreenNavigation(shown: string | null, first: string, onBack: () => void): void {
  const goBack = useEffectEvent(onBack);
  useEffect(() => {
    if (shown === null) return undefined;
    pageFocus.setNavigationEnabled(true);
    const timer = setTimeout(
      () => document.querySelector<HTMLElement>(first)?.focus({ preventScroll: true }),
      focusAfterMs,
    );
    const stop = pushBackHandler(() => {
      goBack();
      return true;
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [shown, first]);
}

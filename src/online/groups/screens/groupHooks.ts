import { useEffect, useState, useSyncExternalStore } from "react";
import { cleanRiderName } from "../../../core/groupResults";
import { translate } from "../../../i18n/translate";
import { useSettings } from "../../../ui/useSettings";
import { groupServerOffset } from "../client/groupCalls";
import { groupStore, onGroupStore, type GroupStore } from "../client/groupStore";

export const useGroupStore = (): GroupStore => useSyncExternalStore(onGroupStore, groupStore);

/** The service's time, to the second. */
export function useServerNow(): number {
  const [nowMs, setNow] = useState(() => Date.now() + groupServerOffset());
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now() + groupServerOffset()), 1000);
    return () => clearInterval(timer);
  }, []);
  return nowMs;
}

/** What others read. */
export const useRiderName = (): string => cleanRiderName(useSettings().riderName || translate("Fahrer"));

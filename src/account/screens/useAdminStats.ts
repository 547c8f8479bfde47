import { useCallback, useEffect, useState } from "react";
import type { TextKey } from "../../i18n/translate";
import type { AdminStats } from "../client/adminStats";
import { accountErrorText } from "../client/errors";
import { adminPollMs } from "../client/serverHealth";
import { accountClient } from "../session/programClient";
import { useWork } from "./useWork";

/**
 * Loads the administrators' figures again and again while the page is in sight. After a failure, the last ones stay.
 */
export function useAdminStats() {
  const [stats, setStats] = useState<AdminStats | null>(null);
  const [error, setError] = useState<TextKey | null>(null);
  const { isBusy, run } = useWork();

  const load = useCallback(
    () =>
      void run(async () => {
        const result = await accountClient.adminStats();
        if (result.ok) setStats(result.data);
        const isRefused = !result.ok && (result.error === "not_found" || result.error === "unauthorized");
        setError(result.ok ? null : isRefused ? "Kein Zugriff." : accountErrorText(result.error));
      }),
    [run],
  );

  useEffect(() => {
    const loadInSight = () => {
      if (document.visibilityState === "visible") load();
    };
    load();
    const timer = setInterval(loadInSight, adminPollMs);
    document.addEventListener("visibilitychange", loadInSight);
    return () => {
      clearInterval(timer);
      document.removeEventListener("visibilitychange", loadInSight);
    };
  }, [load]);

  return { stats, error, isLoading: isBusy, load };
}

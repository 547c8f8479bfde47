import { useEffect, useState } from "react";
import type { SafeReason } from "../../../core/records";
import { hubPage } from "../../../core/trainer/hubPage";
import { trainerHub } from "../../../core/trainerHub";
import { useHubValue } from "../../../ui/useTrainerHub";

const readMs = 8000;

/**
 * Returns why the plan waits, or "". The reason "hidden" can only be read once the page is back, so it stays for
 * another 8 s.
 */
export function useWaitReason(): SafeReason {
  const reason = useHubValue((hub) => hub.safeReason);
  const [wasHidden, setWasHidden] = useState(false);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const stop = hubPage.onVisibility(() => {
      clearTimeout(timer);
      if (trainerHub.safeReason === "hidden") setWasHidden(true);
      else timer = setTimeout(() => setWasHidden(false), readMs);
    });
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, []);
  return reason || (wasHidden ? "hidden" : "");
}

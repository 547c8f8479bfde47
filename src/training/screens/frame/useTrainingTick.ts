import { useEffect, useEffectEvent } from "react";

const tickMs = 250;
/** Most seconds that one tick counts. After a longer gap, as on a frozen page, nobody was riding. */
const longestStepS = 2;

/** Calls `onTick` four times a second, with the seconds since the last call. */
export function useTrainingTick(onTick: (dtS: number) => void, enabled: boolean): void {
  const newest = useEffectEvent(onTick);
  useEffect(() => {
    if (!enabled) return undefined;
    let lastMs = performance.now();
    const timer = setInterval(() => {
      const nowMs = performance.now();
      const dtS = Math.min(longestStepS, (nowMs - lastMs) / 1000);
      lastMs = nowMs;
      newest(dtS);
    }, tickMs);
    return () => clearInterval(timer);
  }, [enabled]);
}

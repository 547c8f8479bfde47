const patienceMs = 400;
const pauseMs = 30;

/**
 * Calls `run` once when the page is idle, or after 0.4 s at the latest, with the milliseconds that it may take: few by
 * default, so that a ride stays smooth. Returns a function that cancels the call.
 */
export type Schedule = (run: (budgetMs: number) => void, mostMs?: number) => () => void;

export const idleSchedule: Schedule = (run, mostMs = 1.5) => {
  if (typeof requestIdleCallback !== "function" || typeof cancelIdleCallback !== "function") {
    const timer = setTimeout(() => run(mostMs), pauseMs);
    return () => clearTimeout(timer);
  }
  const waiting = requestIdleCallback(
    (idle) => run(idle.didTimeout ? mostMs : Math.min(mostMs, idle.timeRemaining() - 1)),
    { timeout: patienceMs },
  );
  return () => cancelIdleCallback(waiting);
};

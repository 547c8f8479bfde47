const patienceMs = 400;
const pauseMs = 30;

/** Runs once when the page has time, with the milliseconds that it may take: few, as long as somebody rides. Gives what calls it off. */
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

import { useCallback, useRef, useState } from "react";

export interface Work {
  isBusy: boolean;
  run: (work: () => Promise<unknown>) => Promise<void>;
}

/** One piece of work at a time: what is started meanwhile is dropped. */
export function useWork(): Work {
  const [isBusy, setBusy] = useState(false);
  const running = useRef(false);
  const run = useCallback<Work["run"]>(async (work) => {
    if (running.current) return;
    running.current = true;
    setBusy(true);
    try {
      await work();
    } finally {
      running.current = false;
      setBusy(false);
    }
  }, []);
  return { isBusy, run };
}

import { useEffect, useState } from "react";
import type { FinishRecord } from "../session/finishRecord";

/** Whether the ride should be on the disk and isn't, which shows a little after the finish line. */
export function useIsLost(finish: FinishRecord | null): boolean {
  const [lost, setLost] = useState<FinishRecord | null>(null);
  useEffect(() => {
    if (finish?.saved) void finish.stored.then((isStored) => { if (!isStored) setLost(finish); });
  }, [finish]);
  return finish !== null && lost === finish;
}

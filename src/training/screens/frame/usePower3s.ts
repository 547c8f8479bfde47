import { useEffect, useState } from "react";
import { roundTo } from "../../../core/numbers";
import { trainerHub } from "../../../core/trainerHub";
import { SlidingMean } from "../../analysis/slidingMean";

/** Gives the mean power of the last three seconds: steady enough to read, quick enough to steer by. */
export function usePower3s(): () => number {
  const [mean] = useState(() => new SlidingMean(3000));
  useEffect(
    () =>
      trainerHub.onSample.on(({ powerW }) => {
        if (powerW !== undefined) mean.push(performance.now(), powerW);
      }),
    [mean],
  );
  return () => roundTo(mean.mean(performance.now()) ?? trainerHub.live.powerW);
}

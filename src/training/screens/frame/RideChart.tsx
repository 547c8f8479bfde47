import { useMemo } from "react";
import { LineChart } from "../../charts/LineChart";
import type { RideSample } from "../../records";
import { recentSeries, recentTargets } from "./rideSeries";

interface Props {
  samples: readonly RideSample[];
  /** What was asked for in each recorded second. */
  targets?: readonly (number | null)[];
  series?: "power" | "heart";
}

const noTargets: readonly (number | null)[] = [];

/** The last minutes of the running ride. */
export function RideChart({ samples, targets = noTargets, series = "power" }: Props) {
  // The lists grow in place, by a second at a time, so only their lengths tell of something new.
  const [seconds, targetSeconds] = [samples.length, targets.length];
  const { powerW, pulse } = useMemo(() => {
    const recent = recentSeries(samples.slice(0, seconds));
    return { powerW: recent.powerW, pulse: recent.heartRateBpm.map((bpm) => (bpm !== null && bpm > 0 ? bpm : null)) };
  }, [samples, seconds]);
  const target = useMemo(() => recentTargets(targets.slice(0, targetSeconds)), [targets, targetSeconds]);
  if (series === "power") return <LineChart values={powerW} target={target} min={0} series="power" />;
  return <LineChart values={pulse} target={target} series="heart" />;
}

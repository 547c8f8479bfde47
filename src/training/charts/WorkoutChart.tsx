import { memo, useMemo } from "react";
import { translate } from "../../i18n/translate";
import type { WorkoutStep } from "../records";
import { stepTimeline, stepZone, workoutDurationS } from "../workouts/steps";
import { chartHeightUnits } from "./series";
import "./charts.css";

interface Props {
  steps: readonly WorkoutStep[];
  /** Factor for the power of every step. */
  scale?: number;
  /** Seconds into the plan. */
  position?: number;
  /** Power that was ridden, as shares of the FTP. Points are only ever added. */
  trace?: readonly (readonly [positionS: number, ftpShare: number])[];
  big?: boolean;
}

type Trace = NonNullable<Props["trace"]>;

const mostTracePoints = 600;
/** Points come every second or two. Where they are further apart than this, the rider skipped what lies between. */
const skippedFromS = 5;

/** A workout's profile, and how the rider follows it. */
export function WorkoutChart({ steps, scale = 1, position, trace, big = false }: Props) {
  const totalS = Math.max(1, workoutDurationS(steps));
  const top = Math.max(1.2, ...steps.map(({ from, to }) => Math.max(from, to) * scale)) * 1.08;
  // The trace only grows, by a point each second, so its length tells whether the paths must be made anew. The chart is
  // drawn more often.
  const traceCount = trace?.length ?? 0;
  const runs = useMemo(() => riddenRuns(trace?.slice(0, traceCount) ?? []), [trace, traceCount]);
  const lines = useMemo(() => tracePoints(runs, top), [runs, top]);
  const ftpY = yOf(1, top);
  return (
    <svg
      className={`workout-chart${big ? " big" : ""}`}
      viewBox={`0 0 ${totalS} ${chartHeightUnits}`}
      preserveAspectRatio="none"
      role="img"
      aria-label={translate("Ablauf")}
    >
      <Profile steps={steps} scale={scale} top={top} />
      <path className="grid" d={`M0 ${ftpY}H${totalS}`} />
      {position !== undefined && <rect className="ridden" width={Math.max(0, position)} height={chartHeightUnits} />}
      {position !== undefined &&
        skippedParts(runs, position).map(([fromS, toS]) => (
          <rect key={fromS} className="skipped" x={fromS} width={toS - fromS} height={chartHeightUnits} />
        ))}
      {lines.map((points, i) => (
        <polyline key={i} className="trace" points={points} />
      ))}
      {position !== undefined && <path className="cursor" d={`M${position} 0V${chartHeightUnits}`} />}
    </svg>
  );
}

const yOf = (ftpShare: number, top: number) =>
  (chartHeightUnits - (Math.min(ftpShare, top) / top) * chartHeightUnits).toFixed(1);

/** Splits the trace where the rider skipped a part of the workout. */
function riddenRuns(trace: Trace): Trace[] {
  const starts = trace.flatMap(([positionS], i) => (i === 0 || positionS - trace[i - 1][0] > skippedFromS ? i : []));
  return starts.map((start, i) => trace.slice(start, starts[i + 1]));
}

function skippedParts(runs: readonly Trace[], positionS: number): [fromS: number, toS: number][] {
  return runs
    .map((run, i): [number, number] => [run[run.length - 1][0], runs[i + 1]?.[0][0] ?? positionS])
    .filter(([fromS, toS]) => toS - fromS > skippedFromS);
}

function tracePoints(runs: readonly Trace[], top: number): string[] {
  const every = Math.max(1, Math.ceil(runs.reduce((sum, { length }) => sum + length, 0) / mostTracePoints));
  return runs
    .filter(({ length }) => length > 1)
    .map((run) =>
      run
        .filter((_, i) => i % every === 0)
        .map(([positionS, ftpShare]) => `${positionS.toFixed(1)},${yOf(ftpShare, top)}`)
        .join(" "),
    );
}

const Profile = memo(function Profile({
  steps,
  scale,
  top,
}: {
  steps: readonly WorkoutStep[];
  scale: number;
  top: number;
}) {
  return stepTimeline(steps).map((step) => (
    <path
      key={step.index}
      className={`step zone-${stepZone(step)}`}
      d={`M${step.startS} ${chartHeightUnits}V${yOf(step.from * scale, top)}L${step.endS} ${yOf(step.to * scale, top)}V${chartHeightUnits}Z`}
    />
  ));
});

import type { MarkKind } from "../../core/rideEvents";
import { translate, translateFormat } from "../../i18n/translate";
import { formatMarkTime, markKindName } from "./courseMarks";
import { JerseyIcon } from "./JerseyIcon";

export interface RunningSegment {
  kind: MarkKind;
  timeS: number;
  bestS: number | null;
}

/** The mark that the rider is on, against their own best. */
export function LiveSegmentChip({ segment }: { segment: RunningSegment | null }) {
  if (!segment) return null;
  const { kind, timeS, bestS } = segment;
  return (
    <div className={`live-segment ${kind}${bestS === null ? "" : timeS <= bestS ? " ok" : " missed"}`}>
      <JerseyIcon kind={kind} />
      <span>{markKindName(kind)}</span>
      <b>{formatMarkTime(timeS)}</b>
      <small>
        {bestS === null ? translate("Erste Zeit") : translateFormat("Bestzeit {t}", { t: formatMarkTime(bestS) })}
      </small>
    </div>
  );
}

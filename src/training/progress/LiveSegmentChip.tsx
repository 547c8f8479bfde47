import type { MarkKind } from "../../core/rideEvents";
import { translate, translateFormat } from "../../i18n/translate";
import { formatMarkTime, markKindName } from "./courseMarks";
import { JerseyIcon } from "./JerseyIcon";

export interface RunningSegment {
  kind: MarkKind;
  timeS: number;
  bestS: number | null;
}

/** Running time over the sprint or climb that the rider is on, compared with their own best. */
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

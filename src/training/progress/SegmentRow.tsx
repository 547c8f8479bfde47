import { translate, translateFormat } from "../../i18n/translate";
import { formatMarkTime, markGap, markKindName } from "./courseMarks";
import { JerseyIcon } from "./JerseyIcon";
import { isImprovement, type SegmentResult } from "./progressRecord";

/** One time over a sprint or climb, as a row in a list. */
export function SegmentRow({ result }: { result: SegmentResult }) {
  const { kind, timeS, prevS, place, of } = result;
  const isImproved = isImprovement(result);
  return (
    <li className="segment-row">
      <JerseyIcon kind={kind} />
      <span>{markKindName(kind)}</span>
      <b>{formatMarkTime(timeS)}</b>
      <small>
        <span className={isImproved ? "new-best" : undefined}>
          {isImproved ? translate("Neue Bestzeit!") : prevS === null ? translate("Erste Zeit") : markGap(timeS, prevS)}
        </span>
        {of > 1 && ` · ${translateFormat("Platz {n} von {m}", { n: place, m: of })}`}
      </small>
    </li>
  );
}

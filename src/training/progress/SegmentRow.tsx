import { translate, translateFormat } from "../../i18n/translate";
import { formatMarkTime, markKindName, signedSeconds } from "./courseMarks";
import { JerseyIcon } from "./JerseyIcon";
import type { SegmentResult } from "./progressRecord";

/** One way over a mark, in a list. */
export function SegmentRow({ result: { kind, timeS, prevS, best, place, of } }: { result: SegmentResult }) {
  const isImproved = best && prevS !== null;
  return (
    <li className="segment-row">
      <JerseyIcon kind={kind} />
      <span>{markKindName(kind)}</span>
      <b>{formatMarkTime(timeS)}</b>
      <small>
        <span className={isImproved ? "new-best" : undefined}>
          {isImproved ? translate("Neue Bestzeit!") : prevS === null ? translate("Erste Zeit") : signedSeconds(timeS - prevS)}
        </span>
        {of > 1 && ` · ${translateFormat("Platz {n} von {m}", { n: place, m: of })}`}
      </small>
    </li>
  );
}

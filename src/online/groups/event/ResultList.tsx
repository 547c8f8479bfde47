import { formatElapsed } from "../../../i18n/format";
import { translate } from "../../../i18n/translate";
import { JerseyIcons } from "../../../training/progress/JerseyIcon";
import type { SegmentHolder, WorldAward } from "../../../training/progress/segmentSession";
import { formatGap } from "../gapText";
import type { EventResultLine } from "./eventResults";
import { isSameFriend, type Fellow } from "./fellows";
import "./event.css";

/** Who has arrived, and when. */
export function ResultList({
  lines,
  award,
  fellows,
}: {
  lines: readonly EventResultLine[];
  award: WorldAward | null;
  fellows: readonly Fellow[];
}) {
  const isFriend = (line: EventResultLine, { id, name }: SegmentHolder) =>
    id.startsWith("net:") && isSameFriend(fellows, line, { id: id.slice(4), name });
  const jerseysOf = (line: EventResultLine) =>
    line.bot
      ? []
      : (award?.holders.filter((holder) => (line.me ? holder.me : isFriend(line, holder))).map(({ kind }) => kind) ??
        []);
  return (
    <>
      <h2>{translate("Ergebnis")}</h2>
      <ol className="ev-results">
        {lines.map((line) => (
          <li key={line.id} className={line.me ? "ev-me" : line.bot ? "ev-bot" : undefined}>
            <span className="ev-rank">{line.place}</span>
            <span className="ev-name">
              {line.name}
              <JerseyIcons kinds={jerseysOf(line)} />{" "}
              {line.bot ? <small>{translate("Bot")}</small> : line.late && <small>{translate("später")}</small>}
            </span>
            <span className="ev-gap">{line.gapS !== null && formatGap(line.gapS)}</span>
            <span className="ev-time">{formatElapsed(line.timeS)}</span>
          </li>
        ))}
      </ol>
    </>
  );
}

import { formatElapsed } from "../../../i18n/format";
import { translate } from "../../../i18n/translate";
import { JerseyIcons } from "../../../training/progress/JerseyIcon";
import type { WorldAward } from "../../../training/progress/segmentSession";
import { formatGap } from "../gapText";
import type { EventResultLine } from "./eventResults";
import "./event.css";

/** Who has arrived, and when. */
export function ResultList({ lines, award }: { lines: readonly EventResultLine[]; award: WorldAward | null }) {
  const jerseysOf = ({ id, me, bot }: EventResultLine) => bot ? [] : award?.holders.filter((holder) => me ? holder.me : holder.id === `net:${id}`).map(({ kind }) => kind) ?? [];
  return (
    <>
      <h2>{translate("Ergebnis")}</h2>
      <ol className="ev-results">
        {lines.map((line) => (
          <li key={line.id} className={line.me ? "ev-me" : line.bot ? "ev-bot" : undefined}>
            <span className="ev-rank">{line.place}</span>
            <span className="ev-name">{line.name}<JerseyIcons kinds={jerseysOf(line)} /> {line.bot ? <small>{translate("Bot")}</small> : line.late && <small>{translate("später")}</small>}</span>
            <span className="ev-gap">{line.gapS !== null && formatGap(line.gapS)}</span>
            <span className="ev-time">{formatElapsed(line.timeS)}</span>
          </li>
        ))}
      </ol>
    </>
  );
}

import { useId } from "react";
import type { GroupResultRow } from "../../../core/groupResults";
import { formatElapsed } from "../../../i18n/format";
import { translate, translateFormat } from "../../../i18n/translate";
import { AwardSummary } from "../../../training/progress/ProgressSummary";
import type { WorldAward } from "../../../training/progress/segmentSession";
import { Illustration } from "../../../ui/Illustration";
import type { EventRideInfo } from "./eventRide";
import { eventResultLines, type BotResult } from "./eventResults";
import { withoutResult, type Fellow } from "./fellows";
import { ResultList } from "./ResultList";
import { RodeAlong } from "./RodeAlong";
import "./event.css";

interface Props {
  event: EventRideInfo;
  finish: { timeS: number; event: { late: boolean; offline: boolean } | null; award: WorldAward | null };
  results: readonly GroupResultRow[];
  bots: readonly BotResult[];
  /** How many computer riders took part. */
  companions: number;
  ownIds: ReadonlySet<string>;
  fellows: readonly Fellow[];
  onDone: () => void;
}

/** The finish of a ride with others, with a list that fills as they arrive. */
export function EventFinishOverlay({ event, finish, results, bots, companions, ownIds, fellows, onDone }: Props) {
  const heading = useId();
  const { lines, place, total } = eventResultLines(results, ownIds, 10, bots);
  const { late = false, offline = false } = finish.event ?? {};
  const isRanked = !results.some(([id]) => id === "self");
  const isSomebodyUnderway =
    companions > bots.length || withoutResult(fellows, results, ownIds).some(({ isHere }) => isHere);
  let note: string | null = null;
  if (late) note = translate("Später eingestiegen: deine Zeit läuft ab deinem Start.");
  else if (offline && !isRanked) note = translate("Ohne Verbindung gibt es nur deine Zeit.");
  else if (total <= 1 && isSomebodyUnderway)
    note = translate("Die anderen sind noch unterwegs. Die Liste füllt sich von selbst.");
  return (
    <div className="w-overlay night" role="dialog" aria-modal="true" aria-labelledby={heading} data-nav-trap>
      <div className="rx-card ev-finish">
        <div className="rx-sum">
          {event.kind === "group" && (
            <Illustration
              className="ev-banner"
              name="gruppen/ziel"
              alt={translate("Gruppe kommt im Ziel an")}
              fit="cover"
              priority
            />
          )}
          <header>
            <h1 id={heading}>{translate("Im Ziel!")}</h1>
            {place !== null && (
              <b className="ev-place">{translateFormat("Platz {n} von {m}", { n: place, m: total })}</b>
            )}
          </header>
          <p className="ev-own">
            <span>{event.title}</span>
            <strong>{formatElapsed(finish.timeS)}</strong>
          </p>
          <ResultList lines={lines} award={finish.award} fellows={fellows} />
          <RodeAlong fellows={fellows} results={results} ownIds={ownIds} isEvent />
        </div>
        <div className="rx-sum">
          <AwardSummary award={finish.award} />
          {note && (
            <p className="ev-hint" role="status">
              {note}
            </p>
          )}
          <div className="rx-buttons">
            <button type="button" className="btn primary" onClick={onDone}>
              {translate("Fertig")}
            </button>
          </div>
        </div>
      </div>
    </div>
  );
}

import { useEffect, type CSSProperties } from "react";
import { formatNumber } from "../../i18n/format";
import { translate, translateAs, translateFormat } from "../../i18n/translate";
import { Dialog } from "../../ui/Dialog";
import { StatValue } from "../../ui/StatValue";
import { Confetti } from "./Confetti";
import { CountingTotal } from "./CountingTotal";
import { GameLeaderboard } from "./GameLeaderboard";
import type { GameResult } from "./gameResult";
import { revealS, starsAfterS } from "./resultSounds";
import type { StageRun } from "./stageRun";
import { StarRow } from "./StarRow";
import "./result.css";

interface Props {
  run: StageRun;
  result: GameResult;
  onLeave: () => void;
}

/** Comes up once the rider has seen how the game ended. */
export function ResultCard({ run, result, onLeave }: Props) {
  const { summary, stars, score, isRecord, rank, delta, list, entry } = result;
  // The setting from the end of the game: if it changes while the points are counted, they aren't counted all over
  // again.
  const { calm } = result;
  const fromS = revealS(calm);
  useEffect(() => {
    const request = requestAnimationFrame(() => run.beginReveal());
    return () => cancelAnimationFrame(request);
  }, [run]);
  return (
    <div className="g-result" style={{ "--reveal": `${fromS}s` } as CSSProperties}>
      {isRecord && !run.calm && <Confetti delayS={fromS + 0.3} />}
      <Dialog title={summary.title} className={isRecord ? "record" : ""}>
        <p className="g-eyebrow">{run.def.name()}</p>
        <div className="g-outcome">
          {stars !== null && <StarRow n={stars} delayS={fromS + starsAfterS} />}
          <p className="g-points">
            <CountingTotal value={score} delayS={fromS + 0.1} calm={calm} /> {translateAs("Punkte", "earned")}
          </p>
          <p className="g-verdict">
            {isRecord ? (
              <b className="g-badge">{translate("Neuer Bestwert!")}</b>
            ) : (
              rank !== null && <b className="g-pill">{translateFormat("Platz {n} der Bestenliste", { n: rank })}</b>
            )}
            {delta !== null && <span>{deltaText(delta)}</span>}
          </p>
          {summary.note && <p className="g-note">{summary.note}</p>}
        </div>
        <div className="g-facts">
          {summary.stats.length > 0 && (
            <div className="stats">
              {summary.stats.map(({ label, value }) => (
                <StatValue key={label} label={label} value={value} />
              ))}
            </div>
          )}
          <section aria-label={translate("Bestenliste")}>
            <h3>{translate("Bestenliste")}</h3>
            <GameLeaderboard list={list} highlight={entry} />
          </section>
        </div>
        <div className="g-buttons">
          <button type="button" className="btn primary" data-autofocus="" onClick={() => run.start()}>
            {translate("Nochmal")}
          </button>
          <button type="button" className="btn" onClick={onLeave}>
            {translate("Spielauswahl")}
          </button>
        </div>
      </Dialog>
    </div>
  );
}

function deltaText(delta: number): string {
  if (delta === 0) return translate("Bestwert eingestellt");
  const n = formatNumber(Math.abs(delta));
  return translateFormat(delta > 0 ? "{n} Punkte über dem alten Bestwert" : "Noch {n} Punkte bis zum Bestwert", { n });
}

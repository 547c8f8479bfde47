import { useEffect, useRef } from "react";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { pageFocus } from "../../ui/navigation/focus";
import { SegmentedControl } from "../../ui/SegmentedControl";
import { useHubValue } from "../../ui/useTrainerHub";
import { gameDifficulties } from "../records";
import { GameLeaderboard } from "./GameLeaderboard";
import { HowToList } from "./HowToList";
import { KeyCaps } from "./KeyCaps";
import { PlayIcon } from "./PlayIcon";
import { difficultyLabel } from "../scores/gameChoices";
import type { StageRun } from "./stageRun";
import { StarRow } from "./StarRow";
import { startButton } from "./useStageControls";

/** Card before the start, beside a preview of the game that is already running. */
export function IntroCard({ run, onLeave }: { run: StageRun; onLeave: () => void }) {
  const { def, difficulty, scores } = run;
  const ftpW = useHubValue(({ settings }) => settings.ftpW);
  const best = scores.at(0);
  const startRef = useRef<HTMLButtonElement>(null);
  const isExplained = run.howTo !== null;
  useEffect(() => {
    if (!isExplained && startRef.current) pageFocus.focusWithLastMode(startRef.current);
  }, [isExplained]);
  return (
    <div className="g-intro night">
      <div className="g-card">
        <header>
          <p className="g-eyebrow">{translate("Minispiel")}</p>
          <h1>{def.name()}</h1>
          <p className="g-tagline">{def.tagline()}</p>
        </header>
        {def.goal && (
          <p className="g-goal">
            <svg viewBox="0 0 24 24" aria-hidden="true">
              <circle cx="12" cy="12" r="9" />
              <circle cx="12" cy="12" r="4.5" />
              <path d="M12 12v.01" />
            </svg>
            {def.goal()}
          </p>
        )}
        <section className="g-level">
          <h2>
            {translate("Schwierigkeit")} <KeyCaps keys={["←", "→"]} />
          </h2>
          <SegmentedControl
            label={translate("Schwierigkeit")}
            value={difficulty}
            onChange={(next) => run.chooseDifficulty(next)}
            options={gameDifficulties.map((value) => ({ value, label: difficultyLabel(value) }))}
          />
          <p>
            {def.diffHint(difficulty, ftpW)} <span>{translateFormat("FTP {w} W", { w: formatNumber(ftpW) })}</span>
          </p>
        </section>
        <div className="g-buttons">
          <button type="button" className="btn primary" ref={startRef} {...startButton} onClick={() => run.request()}>
            <PlayIcon />
            {translate("Start")}
          </button>
          <button type="button" className="btn" onClick={() => run.explain()}>
            {translate("So geht's")}
          </button>
          <button type="button" className="btn" onClick={onLeave}>
            {translate("Spielauswahl")}
          </button>
        </div>
      </div>
      <div className="g-beside">
        <HowToList def={def} />
        <section className="g-best">
          <span className="g-label">{translate("Dein Bestwert")}</span>
          {best ? (
            <>
              <b>{formatNumber(best.score)}</b>
              {best.stars !== undefined && <StarRow n={best.stars} size="small" />}
              <span className="g-diff">{difficultyLabel(best.diff)}</span>
            </>
          ) : (
            <b>{translate("Noch offen")}</b>
          )}
        </section>
        {scores.length > 0 && (
          <section aria-label={translate("Bestenliste")}>
            <h2>{translate("Bestenliste")}</h2>
            <GameLeaderboard list={scores} max={3} />
          </section>
        )}
      </div>
    </div>
  );
}

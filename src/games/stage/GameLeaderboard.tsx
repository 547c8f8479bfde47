import { formatDate, formatNumber } from "../../i18n/format";
import { translate } from "../../i18n/translate";
import type { GameScoreEntry } from "../records";
import { difficultyLabel } from "../scores/gameChoices";
import "./widgets.css";

interface Props {
  /** Best first. */
  list: readonly GameScoreEntry[];
  /** The rider's newest run, one of the list. */
  highlight?: GameScoreEntry;
  max?: number;
}

const shortDateLabel = (ms: number): string => formatDate(ms, { day: "2-digit", month: "2-digit" });

export function GameLeaderboard({ list, highlight, max = 5 }: Props) {
  if (list.length === 0) return <p className="g-board-empty">{translate("Noch keine Ergebnisse. Fahr los!")}</p>;
  return (
    <ol className="g-board">
      {list.slice(0, max).map((entry, i) => (
        <li
          key={`${entry.at} ${entry.score}`}
          className={entry === highlight ? "own" : undefined}
          aria-current={entry === highlight || undefined}
        >
          <span>{i + 1}</span>
          <b>{formatNumber(entry.score)}</b>
          <span className="g-diff">{difficultyLabel(entry.diff)}</span>
          <time>{shortDateLabel(entry.at)}</time>
        </li>
      ))}
    </ol>
  );
}

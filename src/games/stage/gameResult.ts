import type { GameDefinition, GameScoreEntry, GameSession, GameSummary } from "../records";
import { compareWithBest, loadGameScores, normaliseStars, recordGameScore } from "../scores/gameScores";

export interface GameResult {
  score: number;
  /** 1 to 10, null for a run that didn't make the list. */
  rank: number | null;
  /** Best scores of the game, best first, with this run if it made the list. */
  list: readonly GameScoreEntry[];
  /** This run, as it stands in the list. */
  entry: GameScoreEntry;
  summary: GameSummary;
  /** Null when the game gives none. */
  stars: number | null;
  isRecord: boolean;
  /** Points above the best so far; null without one. */
  delta: number | null;
  /** Whether the rider asked for less motion as it ended. */
  calm: boolean;
}

/** Stores the score of a run that has ended. */
export function keepResult({ id }: GameDefinition, session: GameSession, at: number, calm: boolean): GameResult {
  const summary = session.summary();
  const score = Math.max(0, Math.round(session.score));
  const stars = normaliseStars(summary.stars);
  const best = loadGameScores()[id]?.[0]?.score ?? null;
  const own: GameScoreEntry = { score, at, diff: session.cfg.difficulty, ...(stars !== null && { stars }) };
  const { list, rank } = recordGameScore(id, own);
  const { record, delta } = compareWithBest(best, score);
  return {
    score,
    rank,
    list,
    entry: list.find((entry) => entry.at === at && entry.score === score) ?? own,
    summary,
    stars,
    isRecord: record,
    delta,
    calm,
  };
}

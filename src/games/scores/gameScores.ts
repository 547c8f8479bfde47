import { scopedKey } from "../../core/accountStorage";
import { parseJson } from "../../core/json";
import { clamp } from "../../core/numbers";
import { pageStore, type TextStore } from "../../core/storage";
import { gameDifficulties, type GameScoreEntry } from "../records";

/** Scores by the game's id, best first. All difficulties share a list. */
export type GameScores = Readonly<Record<string, readonly GameScoreEntry[]>>;

const scoresKey = "quenmark.games.scores.v1";
const kept = 10;

/** At equal scores the older run keeps its place. */
export const compareGameScores = (a: GameScoreEntry, b: GameScoreEntry): number => b.score - a.score || a.at - b.at;

export const normaliseStars = (value: unknown): number | null =>
  Number.isFinite(value) ? clamp(Math.round(value as number), 0, 3) : null;

const isGameScoreEntry = (value: unknown): value is GameScoreEntry => {
  const { score, at, diff } = (value ?? {}) as Partial<GameScoreEntry>;
  return Number.isFinite(score) && Number.isFinite(at) && gameDifficulties.some((difficulty) => difficulty === diff);
};

function cleanEntry({ score, at, diff, stars }: GameScoreEntry): GameScoreEntry {
  const known = normaliseStars(stars);
  return { score: Math.round(score), at, diff, ...(known !== null && { stars: known }) };
}

export function sanitiseGameScores(value: unknown): GameScores {
  if (typeof value !== "object" || value === null || Array.isArray(value)) return {};
  const lists = Object.entries(value).filter((entry): entry is [string, unknown[]] => Array.isArray(entry[1]));
  return Object.fromEntries(
    lists.map(([id, list]) => [
      id,
      list.filter(isGameScoreEntry).map(cleanEntry).toSorted(compareGameScores).slice(0, kept),
    ]),
  );
}

export const loadGameScores = (store: TextStore = pageStore): GameScores =>
  sanitiseGameScores(parseJson(store.get(scopedKey(scoresKey))));

/** Stores all scores. Returns whether they were really written. */
export function saveGameScores(scores: GameScores, store: TextStore = pageStore): boolean {
  const text = JSON.stringify(scores);
  store.set(scopedKey(scoresKey), text);
  return store.get(scopedKey(scoresKey)) === text;
}

export interface Recorded {
  list: readonly GameScoreEntry[];
  /** From 1; null for a run that didn't make the list. */
  rank: number | null;
}

/** Adds a score to the game's list. The list also comes back when it could not be written. */
export function recordGameScore(gameId: string, entry: GameScoreEntry, store: TextStore = pageStore): Recorded {
  const scores = loadGameScores(store);
  const all = [...(scores[gameId] ?? []), entry].toSorted(compareGameScores);
  const place = all.indexOf(entry);
  const list = all.slice(0, kept);
  saveGameScores({ ...scores, [gameId]: list }, store);
  return { list, rank: place < kept ? place + 1 : null };
}

export const bestGameScore = (scores: GameScores, gameId: string): GameScoreEntry | null => scores[gameId]?.[0] ?? null;

/** `best` is the score before the run, null without one. The difference may be below 0. */
export function compareWithBest(best: number | null, score: number): { record: boolean; delta: number | null } {
  return best === null ? { record: score > 0, delta: null } : { record: score > best, delta: score - best };
}

import type { GameDifficulty, GameScoreEntry } from "../records";

// Until the scores have their own place.
type Tables = Readonly<Record<string, readonly GameScoreEntry[]>>;
export const loadGameScores = (): Tables => ({});
export const recordGameScore = (_id: string, entry: GameScoreEntry): { list: readonly GameScoreEntry[]; rank: number | null } => ({ list: [entry], rank: 1 });
export const hasSeenGame = (_id: string): boolean => false;
export const markGameSeen = (_id: string): boolean => false;
export const loadGameDifficulty = (): GameDifficulty => "medium";
export const saveGameDifficulty = (_difficulty: GameDifficulty): void => {};
export const normaliseStars = (value: number): number => value;
export const compareWithBest = (best: number | null, score: number): { record: boolean; delta: number | null } => ({ record: score > (best ?? 0), delta: best === null ? null : score - best });
export const difficultyLabel = (difficulty: GameDifficulty): string => difficulty;

import { scopedKey } from "../../core/accountStorage";
import { parseJson } from "../../core/json";
import { pageStore, type TextStore } from "../../core/storage";
import { translate, type TextKey } from "../../i18n/translate";
import { gameDifficulties, type GameDifficulty } from "../records";

const [seenKey, difficultyKey] = ["quenmark.games.seen.v1", "quenmark.games.diff.v1"];

/** Ids of the games that were explained to the rider. */
export function readSeenGames(store: TextStore = pageStore): string[] {
  const stored = parseJson(store.get(scopedKey(seenKey)));
  return Array.isArray(stored) ? stored.filter((id) => typeof id === "string") : [];
}

export const hasSeenGame = (gameId: string, store: TextStore = pageStore): boolean =>
  readSeenGames(store).includes(gameId);

/** Notes that a game was explained. Returns whether that could be stored. */
export function markGameSeen(gameId: string, store: TextStore = pageStore): boolean {
  const seen = readSeenGames(store);
  if (seen.includes(gameId)) return true;
  store.set(scopedKey(seenKey), JSON.stringify([...seen, gameId]));
  return hasSeenGame(gameId, store);
}

/** The difficulty chosen last, which counts for all games. */
export const loadGameDifficulty = (): GameDifficulty =>
  gameDifficulties.find((difficulty) => difficulty === pageStore.get(scopedKey(difficultyKey))) ?? "medium";
export const saveGameDifficulty = (difficulty: GameDifficulty): void =>
  pageStore.set(scopedKey(difficultyKey), difficulty);

const labels: Readonly<Record<GameDifficulty, TextKey>> = { easy: "Leicht", medium: "Mittel", hard: "Schwer" };
export const difficultyLabel = (difficulty: GameDifficulty): string => translate(labels[difficulty]);

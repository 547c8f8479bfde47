import type { RoutePath } from "../../world/records";
import { difficultyLevel, difficultyName } from "./routeFacts";

export function DifficultyBadge({ path: { length, ascentM } }: { path: Pick<RoutePath, "length" | "ascentM"> }) {
  const level = difficultyLevel(length, ascentM);
  return (
    <span className={`rs-difficulty ${level}`}>
      <i />
      <i />
      <i />
      {difficultyName(level)}
    </span>
  );
}

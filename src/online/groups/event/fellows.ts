import type { GroupResultRow } from "../../../core/groupResults";

/** Somebody who was on the road with the rider. */
export interface Fellow {
  /** As the service named them. */
  id: string;
  name: string;
  /** Still connected. */
  isHere: boolean;
}

/** Who isn't in the list of results yet. Whoever lost the connection after the line stands there by an older id. */
export function withoutResult(fellows: readonly Fellow[], results: readonly GroupResultRow[], ownIds: ReadonlySet<string>): Fellow[] {
  const ids = new Set(fellows.map(({ id }) => id));
  return fellows.filter((fellow) => !results.some(([id, name]) => id === fellow.id || (name === fellow.name && !ids.has(id) && !ownIds.has(id))));
}

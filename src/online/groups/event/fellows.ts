import type { GroupResultRow } from "../../../core/groupResults";

/** Somebody who was on the road with the rider. */
export interface Fellow {
  /** Id from the service. After a lost connection, it is another one. */
  id: string;
  name: string;
  /** Whether they are still connected. */
  isHere: boolean;
}

/**
 * Whether two records mean the same person. Whoever lost the connection has another id since, so the same name is
 * enough, except between two of the `fellows`: these have their newest ids.
 */
export function isSameFriend(
  fellows: readonly Fellow[],
  one: Omit<Fellow, "isHere">,
  other: Omit<Fellow, "isHere">,
): boolean {
  const isKnown = ({ id }: { id: string }) => fellows.some((fellow) => fellow.id === id);
  return one.id === other.id || (one.name === other.name && !(isKnown(one) && isKnown(other)));
}

/** Who isn't in the list of results yet. */
export function withoutResult(
  fellows: readonly Fellow[],
  results: readonly GroupResultRow[],
  ownIds: ReadonlySet<string>,
): Fellow[] {
  return fellows.filter(
    (fellow) => !results.some(([id, name]) => !ownIds.has(id) && isSameFriend(fellows, fellow, { id, name })),
  );
}

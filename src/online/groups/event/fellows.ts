import type { GroupResultRow } from "../../../core/groupResults";

/** Somebody who was on the road with the rider. */
export interface Fellow {
  /** As the service named them. */
  id: string;
  name: string;
  /** Still connected. */
  isHere: boolean;
}

/** Whoever lost the connection has another id since. `fellows` have their newest ones: two of them are never the same, whatever their names. */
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

import type { CitySiteKind, Span, WorldLayout } from "../../records";

const kinds: readonly CitySiteKind[] = ["hohenzollern", "severin"];

/** Whether one of the city's great bridges carries the road over this span. */
export function isRiverBridge({ scenery }: Pick<WorldLayout, "scenery">, [from, to]: Span): boolean {
  return scenery.citySites().some(({ kind, at }) => kinds.includes(kind) && from <= at && at <= to);
}

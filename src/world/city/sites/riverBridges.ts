import type { CitySiteKind, Span, WorldLayout } from "../../records";

const kinds: readonly CitySiteKind[] = ["hohenzollern", "severin"];

const carries = (
  { scenery }: Pick<WorldLayout, "scenery">,
  [from, to]: Span,
  wanted: readonly CitySiteKind[],
): boolean => scenery.citySites().some(({ kind, at }) => wanted.includes(kind) && from <= at && at <= to);

/** Whether one of the city's great bridges carries the road over this span. */
export const isRiverBridge = (world: Pick<WorldLayout, "scenery">, span: Span): boolean => carries(world, span, kinds);

/** Whether a cable-stayed bridge carries the road over this span. It gets no walls of stone. */
export const isCableStayed = (world: Pick<WorldLayout, "scenery">, span: Span): boolean =>
  carries(world, span, ["severin"]);

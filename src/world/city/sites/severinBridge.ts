import { lerp, smoothUnit } from "../../../core/easing";
import { oncePer } from "../../../core/oncePer";
import type { Span, WorldLayout } from "../../records";

/** Place of the pylon along the road, lengths of the main span and the side span, and the pylon's height. */
export const severinSize = { pylonX: -80, hauptfeld: 165, seitenfeld: 34, pylonHoehe: 77 };

/** How far the decks beside the road reach onto the land at both ends. */
export const ontoLandM = 12;
/** Length over which the decks narrow towards the road at their ends, unless the cables leave less room. */
export const mergeM = 45;
export const fullWidthM = 15.5;
export const footwayM = 2.6;
/** Half the width of all decks together at the land's end, where kerb and footway go on as those of the street. */
export const streetWidthM = 5.2 + footwayM;

/** Half the width of all decks together, at a distance from their end. They reach their full width after `overM`. */
export const deckHalfWidth = (fromEndM: number, overM: number): number =>
  lerp(streetWidthM, fullWidthM, smoothUnit(fromEndM / overM));

/** The deck's first and last x. */
export function severinSpan({
  pylonX,
  hauptfeld,
  seitenfeld,
}: Pick<typeof severinSize, "pylonX" | "hauptfeld" | "seitenfeld">): Span {
  return [pylonX - seitenfeld, pylonX + hauptfeld];
}

/**
 * Where barriers part the road from the carriageways beside it, if the cable-stayed bridge carries it over this span.
 */
export function partedSpan({ scenery }: Pick<WorldLayout, "scenery">, [from, to]: Span): Span | undefined {
  const site = scenery.citySites().find(({ kind, at }) => kind === "severin" && from <= at && at <= to);
  if (!site) return undefined;
  const [first, last] = severinSpan(severinSize);
  return [Math.min(site.at + first, from - ontoLandM + mergeM), Math.max(site.at + last, to + ontoLandM - mergeM)];
}

/** Error of route distances that are only roughly known, as in bends. */
const roughlyM = 12;
const decked = oncePer((world: WorldLayout): Span | undefined => {
  const site = world.scenery.citySites().find(({ kind }) => kind === "severin");
  const span = site && world.bridges.spansIn(site.at, site.at).at(0);
  return span && [span[0] - ontoLandM - roughlyM, span[1] + ontoLandM + roughlyM];
});

/** Whether a place lies below the bridge's decks, where the land is so close that its grass would come through. */
export function isBelowDecks(world: WorldLayout, d: number, besideM: number): boolean {
  if (besideM > fullWidthM) return false;
  const span = decked(world);
  return span !== undefined && span[0] < d && d < span[1];
}

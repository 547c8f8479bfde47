import { lerp, smoothUnit } from "../../../../core/easing";
import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { bridgePalette, carriagewayHalfM } from "./bridgePalette";
import { addAlongDeck, besideDeck, type DeckStation } from "./deckAxis";
import { railingAlong } from "./railing";

const steel = 0x9AA6A4;
/** Like the road between both decks. */
const asphalt = 0x5A5A5D;
const railing = 0x5F6A6C;
const kerbM = 0.12;
const footwayM = 2.6;
const fullWidthM = 15.5;
const mergeM = 30;
/** Undersides of the box girder and of the decks beside the road. */
export const girderFootM = -4.3;

/** The steel box below the road, and a deck on each side of it. All of it follows the road. */
export function addSeverinDeck(deck: FacetMeshBuilder, fine: FacetMeshBuilder, stations: readonly DeckStation[], widths: readonly number[], isDetailed: boolean): void {
  deck.saat(5).streuung = 0.05;
  addAlongDeck(deck, stations, (k) => [[-widths[k], -1.4], [widths[k], -1.4], [widths[k] - 5, girderFootM], [5 - widths[k], girderFootM]], steel);
  for (const side of [-1, 1]) {
    const strip = (fromOf: (width: number) => number, y0: number, y1: number, colour: number, top?: number) => addAlongDeck(deck, stations, (k) => {
      const [from, to] = [side * fromOf(widths[k]), side * widths[k]];
      return [[from, y0], [to, y0], [to, y1], [from, y1]];
    }, colour, { ohneUnten: true, top });
    strip(() => carriagewayHalfM, -1.45, -0.06, steel, asphalt);
    strip((width) => Math.max(carriagewayHalfM, width - footwayM), -0.06, kerbM, bridgePalette.pavement);
    railingAlong(fine, stations.map((station, k) => besideDeck(station, side * (widths[k] - 0.12), kerbM)), railing, isDetailed ? 2.2 : 8, isDetailed);
  }
}

export const fullWidths = (stations: readonly DeckStation[]): number[] => stations.map(() => fullWidthM);

/** On the land the decks run into the road. */
export function mergingWidths(stations: readonly DeckStation[]): number[] {
  const { at: [endX, , endZ] } = stations.at(-1)!;
  const { at: [startX, , startZ] } = stations[0];
  const overM = Math.min(mergeM, Math.hypot(endX - startX, endZ - startZ));
  return stations.map(({ at: [x, , z] }) => lerp(carriagewayHalfM + 0.2, fullWidthM, smoothUnit(Math.hypot(endX - x, endZ - z) / overM)));
}

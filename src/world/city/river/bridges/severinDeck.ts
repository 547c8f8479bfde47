import type { Point } from "../../../mesh/polygons";
import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { bridgePalette, carriagewayHalfM } from "./bridgePalette";
import { addAlongDeck, besideDeck, deckStations, type DeckStation } from "./deckAxis";
import { railingAlong } from "./railing";

const steel = 0x9AA6A4;
const railing = 0x5F6A6C;
const kerbM = 0.12;
const edgeM = 15.5;
/** Undersides of the box girder and of the decks beside the road. */
export const girderFootM = -4.3;

/** The steel box below the road, and a deck on each side of it. All of it follows the road. */
export function addSeverinDeck(deck: FacetMeshBuilder, fine: FacetMeshBuilder, axis: readonly Point[], isDetailed: boolean): DeckStation[] {
  const stations = deckStations(axis);
  addAlongDeck(deck, stations, [[-edgeM, -1.4], [edgeM, -1.4], [10.5, girderFootM], [-10.5, girderFootM]], steel);
  for (const side of [-1, 1]) {
    const strip = (from: number, to: number, y0: number, y1: number, colour: number, top?: number) =>
      addAlongDeck(deck, stations, [[side * from, y0], [side * to, y0], [side * to, y1], [side * from, y1]], colour, { ohneUnten: true, top });
    strip(carriagewayHalfM, edgeM, -1.45, -0.06, steel, bridgePalette.asphalt);
    strip(12.9, edgeM, -0.06, kerbM, bridgePalette.pavement);
    railingAlong(fine, stations.map((station) => besideDeck(station, side * 15.38, kerbM)), railing, isDetailed ? 2.2 : 8, isDetailed);
  }
  return stations;
}

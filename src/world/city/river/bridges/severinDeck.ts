import { roadHalfWidthM } from "../../../routes/roadProfile";
import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { deckHalfWidth, footwayM, fullWidthM, mergeM, streetWidthM } from "../../sites/severinBridge";
import { bridgePalette, carriagewayHalfM } from "./bridgePalette";
import { addAlongDeck, besideDeck, type DeckStation } from "./deckAxis";
import { railingAlong } from "./railing";

const steel = 0x9aa6a4;
/** Colour of both decks, like that of the road between them. */
const asphalt = 0x5a5a5d;
const railing = 0x5f6a6c;
const kerbM = 0.12;
/**
 * Distance from the road's middle at which merging carriageways begin: below the asphalt's edge, so that no gap shows.
 */
const besideRoadM = roadHalfWidthM - 0.1;
/** Distance from the road's middle of the line between the two lanes of a carriageway. */
export const laneLineM = 9.6;
/** Height of the box girder's underside, counted from the road. */
export const girderFootM = -4.3;

/** The steel box below the road, and a deck on each side of it. All of it follows the road. */
export function addSeverinDeck(
  deck: FacetMeshBuilder,
  fine: FacetMeshBuilder,
  stations: readonly DeckStation[],
  widths: readonly number[],
  isDetailed: boolean,
  innerM = carriagewayHalfM,
): void {
  deck.saat(5).streuung = 0.05;
  addAlongDeck(
    deck,
    stations,
    (k) => [
      [-widths[k], -1.4],
      [widths[k], -1.4],
      [widths[k] - 5, girderFootM],
      [5 - widths[k], girderFootM],
    ],
    steel,
  );
  for (const side of [-1, 1]) {
    const strip = (fromOf: (width: number) => number, y0: number, y1: number, colour: number, top?: number) =>
      addAlongDeck(
        deck,
        stations,
        (k) => {
          const [from, to] = [side * fromOf(widths[k]), side * widths[k]];
          return [
            [from, y0],
            [to, y0],
            [to, y1],
            [from, y1],
          ];
        },
        colour,
        { ohneUnten: true, top },
      );
    strip(() => innerM, -1.45, -0.06, steel, asphalt);
    strip((width) => width - footwayM, -0.06, kerbM, bridgePalette.pavement);
    railingAlong(
      fine,
      stations.map((station, k) => besideDeck(station, side * (widths[k] - 0.12), kerbM)),
      railing,
      isDetailed ? 2.2 : 8,
      isDetailed,
    );
  }
}

export const fullWidths = (stations: readonly DeckStation[]): number[] => stations.map(() => fullWidthM);

export function addLaneDash(
  deck: FacetMeshBuilder,
  from: DeckStation,
  to: DeckStation,
  rightM: number,
  halfM = 0.07,
): void {
  const dash = [
    [from, halfM],
    [to, halfM],
    [to, -halfM],
    [from, -halfM],
  ] as const;
  deck.flaeche(
    dash.map(([station, aside]) => besideDeck(station, rightM + aside, -0.045)),
    bridgePalette.line,
  );
}

/**
 * Adds the deck towards the land, where the carriageways run into the road as no barrier parts them any more. Returns
 * half its width at each station.
 */
export function addMergingDeck(
  deck: FacetMeshBuilder,
  fine: FacetMeshBuilder,
  stations: readonly DeckStation[],
  isDetailed: boolean,
): number[] {
  const widths = mergingWidths(stations);
  addSeverinDeck(deck, fine, stations, widths, isDetailed, besideRoadM);
  if (!isDetailed) return widths;
  for (let k = 1; k < stations.length; k += 2) {
    for (const side of [-1, 1]) {
      if (widths[k] === fullWidthM) addLaneDash(deck, stations[k - 1], stations[k], side * laneLineM);
      else if (widths[k] > streetWidthM + 1)
        addLaneDash(deck, stations[k - 1], stations[k], side * (roadHalfWidthM + 0.2), 0.12);
    }
  }
  return widths;
}

function mergingWidths(stations: readonly DeckStation[]): number[] {
  const {
    at: [endX, , endZ],
  } = stations.at(-1)!;
  const {
    at: [startX, , startZ],
  } = stations[0];
  const overM = Math.min(mergeM, Math.hypot(endX - startX, endZ - startZ));
  return stations.map(({ at: [x, , z] }) => deckHalfWidth(Math.hypot(endX - x, endZ - z), overM));
}

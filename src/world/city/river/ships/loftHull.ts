import type { Point } from "../../../mesh/polygons";
import { type FacetMeshBuilder, outwardFace } from "../../mesh/facetMeshBuilder";

/** One rib of a ship's hull. Heights count from the water line. */
export interface ShipStation {
  /** Place along the ship. Stations are listed from stern to bow. */
  x: number;
  /** Half its width at the deck's edge. */
  hb: number;
  /** Half the width of the flat bottom. */
  hbB: number;
  kiel: number;
  deck: number;
}

export interface HullColours {
  seite: number;
  /** Colour of the stripe around the water line. */
  streifen: number;
  unten: number;
  deck: number;
  /** Height of the wall around the deck, 0 for none. */
  schanz: number;
  schanzFarbe?: number;
}

/** Points of a rib, from one edge of the deck under the ship to the other. */
function ribOf({ x, hb, hbB, kiel, deck }: ShipStation): Point[] {
  const top = Math.min(0.35, deck - 0.05);
  const bottom = Math.max(-0.3, kiel + 0.05);
  const bilge = hbB + 0.7 * (hb - hbB);
  return [
    [x, deck, -hb],
    [x, top, -0.985 * hb],
    [x, bottom, -bilge],
    [x, kiel, -hbB],
    [x, kiel, hbB],
    [x, bottom, bilge],
    [x, top, 0.985 * hb],
    [x, deck, hb],
  ];
}

/** Planks a ship from stern to bow, with its deck. */
export function loftHull(builder: FacetMeshBuilder, stations: readonly ShipStation[], colours: HullColours): void {
  const { seite, streifen, unten, deck } = colours;
  const planks = [seite, streifen, unten, unten, unten, streifen, seite];
  const ribs = stations.map(ribOf);
  for (let i = 1; i < stations.length; i++) {
    const [aft, fore] = [stations[i - 1], stations[i]];
    const [from, to] = [ribs[i - 1], ribs[i]];
    const middle: Point = [(aft.x + fore.x) / 2, (aft.deck + aft.kiel) / 2, 0];
    planks.forEach((hex, k) => outwardFace(builder, [from[k], from[k + 1], to[k + 1], to[k]], hex, middle));
    outwardFace(builder, [from[0], to[0], to[7], from[7]], deck, [middle[0], aft.deck - 5, 0]);
    if (colours.schanz > 0) bulwark(builder, aft, fore, colours);
  }
  const [stern, bow] = [stations[0], stations[stations.length - 1]];
  const middleY = (stern.deck + stern.kiel) / 2;
  closeEnd(builder, ribs[0], colours, [stern.x + 5, middleY, 0]);
  if (bow.hb > 0.2) closeEnd(builder, ribs[ribs.length - 1], colours, [bow.x - 5, middleY, 0]);
}

/** The wall around the deck, seen from both sides. */
function bulwark(
  builder: FacetMeshBuilder,
  aft: ShipStation,
  fore: ShipStation,
  { schanz, schanzFarbe, seite }: HullColours,
): void {
  for (const side of [-1, 1]) {
    const wall: Point[] = [
      [aft.x, aft.deck, side * aft.hb],
      [fore.x, fore.deck, side * fore.hb],
      [fore.x, fore.deck + schanz, side * fore.hb],
      [aft.x, aft.deck + schanz, side * aft.hb],
    ];
    for (const from of [0, side * 50])
      outwardFace(builder, wall, schanzFarbe ?? seite, [(aft.x + fore.x) / 2, aft.deck, from]);
  }
}

function closeEnd(
  builder: FacetMeshBuilder,
  rib: readonly Point[],
  { seite, streifen, unten }: HullColours,
  inside: Point,
): void {
  outwardFace(builder, [rib[0], rib[1], rib[6], rib[7]], seite, inside);
  outwardFace(builder, [rib[1], rib[2], rib[5], rib[6]], streifen, inside);
  outwardFace(builder, [rib[2], rib[3], rib[4], rib[5]], unten, inside);
}

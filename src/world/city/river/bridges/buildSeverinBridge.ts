import type { SightData } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { type FacetModel, FacetModelAssembler, yawMatrix } from "../../mesh/facetModel";
import { severinSpan } from "../../sites/severinBridge";
import { addLamps, bridgeLamp, lampLights } from "./bridgeLamps";
import type { BridgeOptions } from "./bridgeOptions";
import { bridgePier } from "./bridgePier";
import { besideDeck, type DeckStation, stationAt, straightDeck } from "./deckAxis";
import { addLaneDash, addSeverinDeck, fullWidths, girderFootM, laneLineM } from "./severinDeck";

const concrete = 0xc9ccc8;
const cable = 0xe4e2da;

export interface SeverinOptions extends BridgeOptions {
  pylonX: number;
  /** Spans before and behind the pylon. */
  hauptfeld: number;
  seitenfeld: number;
  pylonHoehe: number;
  /** Middle of the road from one end to the other. Without it the deck is straight and level. */
  achse?: readonly DeckStation[];
}

/** A deck that hangs on the cables of a single pylon, which stands over the road like an A. */
export function buildSeverinBridge(options: SeverinOptions): FacetModel {
  const { detail, mats, wasserY, bodenY } = options;
  const isDetailed = detail === "high";
  const [start, end] = severinSpan(options);
  const [pylon, deck] = [new FacetMeshBuilder(), new FacetMeshBuilder()];
  // From afar, only what shines at night is a mesh of its own.
  const [fine, cables] = isDetailed ? [new FacetMeshBuilder(), new FacetMeshBuilder()] : [deck, pylon];
  pylon.saat(3).streuung = 0.05;

  const stations = options.achse ?? straightDeck(start, end);
  addSeverinDeck(deck, fine, stations, fullWidths(stations), isDetailed);
  if (isDetailed) {
    for (const side of [-1, 1]) {
      for (let x = start + 2; x < end - 4; x += 9) {
        addLaneDash(deck, stationAt(stations, x), stationAt(stations, x + 4.5), side * laneLineM);
      }
    }
  }
  addPylon(pylon, options);
  for (const x of [start + 3, end - 3]) {
    const { at } = stationAt(stations, x);
    const foot = Math.min(bodenY(x, at[2]), wasserY + 2) - 1.5;
    deck.box(x - 3, foot, at[2] - 12, x + 3, at[1] + girderFootM, at[2] + 12, 0xa7a297, { ohneUnten: true });
  }
  addCables(cables, fine, stations, options);

  const model = new FacetModelAssembler("severinsbruecke");
  Object.assign(model.group.userData as SightData, { sight: null });
  if (isDetailed) {
    const lamps = [];
    for (let x = start + 10; x < end - 6; x += 30) {
      for (const side of [-1, 1])
        lamps.push(yawMatrix(...besideDeck(stationAt(stations, x), side * 15, 0.12), side > 0 ? 0 : Math.PI));
    }
    addLamps(model, "sev-laternen", bridgeLamp(), lamps, options, lampLights.deck);
  }
  model.netz("sev-stahl", deck, mats.matt);
  model.netz("sev-pylon", pylon, mats.seil);
  if (isDetailed) {
    model.netz("sev-seile", cables, mats.seil);
    model.netz("sev-fein", fine, mats.stahl);
  }
  return model.fertig();
}

function addPylon(pylon: FacetMeshBuilder, { detail, pylonX, pylonHoehe, wasserY, bodenY }: SeverinOptions): void {
  const foot = Math.min(bodenY(pylonX, 0), wasserY) - 2;
  const square = (y: number, z: number, halfX: number, halfZ: number): Point[] => [
    [pylonX - halfX, y, z - halfZ],
    [pylonX + halfX, y, z - halfZ],
    [pylonX + halfX, y, z + halfZ],
    [pylonX - halfX, y, z + halfZ],
  ];
  const faces = [
    [0, 1, 2, 3],
    [4, 5, 6, 7],
    [0, 1, 5, 4],
    [1, 2, 6, 5],
    [2, 3, 7, 6],
    [3, 0, 4, 7],
  ];
  for (const side of [-1, 1])
    pylon.hull(
      [...square(foot, side * 21.2, 2.2, 1.9), ...square(pylonHoehe - 6, side * 1.6, 1.5, 1.2)],
      faces,
      concrete,
    );
  const block = (halfX: number, y0: number, y1: number, halfZ: number, colour: number) =>
    pylon.box(pylonX - halfX, y0, -halfZ, pylonX + halfX, y1, halfZ, colour);
  block(1.6, pylonHoehe - 8, pylonHoehe, 2.2, concrete);
  if (detail === "high") block(1.8, pylonHoehe, pylonHoehe + 0.6, 2.4, 0xb4b7b3);
  block(2.4, -5.5, -1.4, 19.7, concrete);
  bridgePier(pylon, pylonX, 10, -21.7, 21.7, foot - 2, foot + 1.5, wasserY, 0x8e8a80);
}

/** Adds the cables, like a harp that closes towards the top: those that reach farthest are tied lowest. */
function addCables(
  cables: FacetMeshBuilder,
  anchors: FacetMeshBuilder,
  stations: readonly DeckStation[],
  { detail, pylonX, pylonHoehe, hauptfeld, seitenfeld }: SeverinOptions,
): void {
  const isDetailed = detail === "high";
  const thickM = isDetailed ? 0.2 : 0.42;
  const fan = (count: number, way: -1 | 1, thick: number, reachOf: (share: number) => number) => {
    for (let j = 0; j < count; j++) {
      const anchorM = pylonHoehe - 7.6 + ((count - 1 - j) / Math.max(1, count - 1)) * 6.4;
      const station = stationAt(stations, pylonX + way * reachOf((j + 1) / count));
      for (const side of [-1, 1]) {
        cables.balken(
          [pylonX + 0.9 * way, anchorM, side * 1.4],
          besideDeck(station, side * 14.9, 0.25),
          thick,
          thick,
          cable,
          { ohneEnden: true },
        );
        if (!isDetailed) continue;
        const [x, y, z] = besideDeck(station, side * 14.9, 0);
        anchors.box(x - 0.4, y - 0.05, z - 0.35, x + 0.4, y + 0.55, z + 0.35, 0x8d9897, { ohneUnten: true });
      }
    }
  };
  fan(isDetailed ? 14 : 5, 1, thickM, (share) => hauptfeld * (0.12 + 0.82 * share));
  fan(isDetailed ? 7 : 2, -1, 1.15 * thickM, (share) => seitenfeld * (0.2 + 0.75 * share));
}

import type { SightData } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import { FacetMeshBuilder, outwardFace } from "../../mesh/facetMeshBuilder";
import { type FacetModel, FacetModelAssembler, yawMatrix } from "../../mesh/facetModel";
import { addLamps, bridgeLamp, lampLights } from "./bridgeLamps";
import type { BridgeOptions } from "./bridgeOptions";
import { bridgePalette } from "./bridgePalette";
import { bridgePier } from "./bridgePier";
import { addDeckStairs } from "./deckStairs";
import { bridgeRailing } from "./railing";

const { asphalt, pavement, rail, railTop, line } = bridgePalette;
const stone = 0xa29c90;
const railing = 0x56605c;
const slabFootM = -0.9;
const deckTopM = -0.1;
const abutmentM = 8;
const halfWidthM = 15.1;
/** Where tram tracks lie, in metres from the middle of the deck. */
const tracks = [-1.55, 1.55] as const;
/** Distance at which the tram tracks stop before each end of the deck, as steps lead down from the ends. */
const terminusM = 14;

export interface DeutzOptions extends BridgeOptions {
  /** Spans from one end to the other. */
  felder: readonly [number, number, number];
}

/** A girder of steel, deepest over its two piers. */
export function buildDeutzBridge(options: DeutzOptions): FacetModel {
  const { detail, mats, felder, wasserY, bodenY } = options;
  const isDetailed = detail === "high";
  const end = (felder[0] + felder[1] + felder[2]) / 2;
  const piers = [felder[0] - end, felder[0] + felder[1] - end];
  const girder = new FacetMeshBuilder();
  const [stonework, fine] = isDetailed ? [new FacetMeshBuilder(), new FacetMeshBuilder()] : [girder, girder];
  stonework.saat(11).streuung = 0.05;
  const depthAt = (x: number) => {
    const fromPierM = Math.min(...piers.map((pier) => Math.abs(x - pier)));
    return 3.4 + 4.1 * Math.max(0, 1 - fromPierM / (0.32 * felder[1])) ** 2;
  };

  addGirder(girder, -end, end, girderStations(end, piers, isDetailed ? 64 : 22), depthAt);
  for (const side of [-1, 1]) {
    const strip = (from: number, y0: number, y1: number, colour: number, ohneUnten: boolean) =>
      girder.box(-end, y0, Math.min(side * from, side * 14.5), end, y1, Math.max(side * from, side * 14.5), colour, {
        ohneUnten,
      });
    strip(14, -1.25, deckTopM, 0xd8dcd6, false);
    strip(11.3, deckTopM, 0.12, pavement, true);
    bridgeRailing(fine, 0.4 - end, end - 0.4, side * 14.35, 0.12, railing, isDetailed ? 2.2 : 8, isDetailed);
  }
  if (isDetailed) {
    addRoadway(girder, end);
    for (const way of [-1, 1] as const) for (const z of tracks) bufferStop(fine, way * (end - terminusM), z, way);
  }

  for (const x of piers) {
    const ground = Math.min(...[-8, 0, 8].map((z) => bodenY(x, z)), wasserY);
    bridgePier(stonework, x, 6, -9.5, 9.5, ground - 2.5, slabFootM - depthAt(x), wasserY, stone, {
      cutwater: 3.5,
      isHewn: isDetailed,
    });
  }
  for (const way of [-1, 1] as const) {
    const [near, far] = [way * end, way * (end + abutmentM)];
    const foot = Math.min(bodenY(near, 0), bodenY(far, 0), wasserY) - 1.5;
    stonework.box(Math.min(near, far), foot, -halfWidthM, Math.max(near, far), deckTopM, halfWidthM, stone, {
      ohneUnten: true,
      top: asphalt,
    });
    addDeckStairs(stonework, { x: far, way, halfWidth: halfWidthM, top: deckTopM }, bodenY, isDetailed);
  }

  const model = new FacetModelAssembler("deutzerbruecke");
  Object.assign(model.group.userData as SightData, { sight: null });
  const lamps = [];
  for (let x = 20 - end; x < end - 10; x += isDetailed ? 36 : 72) {
    for (const side of [-1, 1]) lamps.push(yawMatrix(x, 0.12, side * 14, side > 0 ? 0 : Math.PI));
  }
  addLamps(model, "dz-laternen", bridgeLamp(), lamps, options, lampLights.deck);
  model.netz("dz-traeger", girder, mats.matt);
  if (isDetailed) {
    model.netz("dz-stein", stonework, mats.stein);
    model.netz("dz-fein", fine, mats.stahl);
  }
  return model.fertig();
}

/** Places at which the girder's depth is worked out: at equal distances, and over each pier. */
function girderStations(end: number, piers: readonly number[], steps: number): number[] {
  const stations = Array.from({ length: steps + 1 }, (_, k) => (2 * end * k) / steps - end);
  return [...stations, ...piers.filter((pier) => stations.every((x) => Math.abs(x - pier) > 0.01))].sort(
    (a, b) => a - b,
  );
}

function addGirder(
  girder: FacetMeshBuilder,
  from: number,
  to: number,
  stations: readonly number[],
  depthAt: (x: number) => number,
): void {
  for (let k = 1; k < stations.length; k++) {
    const [x1, x2] = [stations[k - 1], stations[k]];
    const [y1, y2] = [x1, x2].map((x) => slabFootM - depthAt(x));
    const inside: Point = [(x1 + x2) / 2, (y1 + slabFootM) / 2, 0];
    for (const side of [-1, 1]) {
      outwardFace(
        girder,
        [
          [x1, slabFootM, side * 12.1],
          [x2, slabFootM, side * 12.1],
          [x2, y2, side * 10.7],
          [x1, y1, side * 10.7],
        ],
        0x93ab9f,
        inside,
      );
    }
    outwardFace(
      girder,
      [
        [x1, y1, -10.7],
        [x2, y2, -10.7],
        [x2, y2, 10.7],
        [x1, y1, 10.7],
      ],
      0x7a9187,
      inside,
    );
  }
  girder.box(from, slabFootM, -14, to, deckTopM, 14, 0x7a9187, { top: asphalt });
}

/** Two tram tracks between the lanes, and the dashes beside them. */
function addRoadway(girder: FacetMeshBuilder, end: number): void {
  const last = end - terminusM;
  girder.box(-last - 1, deckTopM, -3.1, last + 1, -0.04, 3.1, 0x6d6862, { ohneUnten: true });
  for (const z of tracks.flatMap((track) => [track - 0.72, track + 0.72]))
    girder.balken([-last, -0.02, z], [last, -0.02, z], 0.07, 0.06, rail, { top: railTop });
  for (const z of [-6.8, 6.8]) {
    for (let x = 3 - end; x < end - 4; x += 9) {
      girder.flaeche(
        [
          [x, -0.085, z + 0.07],
          [x + 4.5, -0.085, z + 0.07],
          [x + 4.5, -0.085, z - 0.07],
          [x, -0.085, z - 0.07],
        ],
        line,
      );
    }
  }
}

/** A buffer stop at the end of a track: a red and white beam on two props, which lean against the way of the tram. */
function bufferStop(fine: FacetMeshBuilder, x: number, z: number, way: -1 | 1): void {
  for (const side of [-0.72, 0.72]) {
    fine.balken([x, -0.02, z + side], [x, 1, z + side], 0.16, 0.16, 0x3c4144);
    fine.balken([x + 0.95 * way, -0.02, z + side], [x, 0.85, z + side], 0.12, 0.12, 0x3c4144);
  }
  const bandM = 0.4;
  for (let band = 0; band < 5; band++) {
    const from = z + (band - 2.5) * bandM;
    fine.box(x - 0.14, 0.72, from, x + 0.14, 1.08, from + bandM, band % 2 ? 0xeceae4 : 0xb8322a);
  }
}

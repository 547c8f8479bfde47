import { hash01 } from "../../kit/numbers";
import { propKinds } from "./art/props";
import { roadM } from "./camera";

/** Metres after which everything along the road repeats. No heat is long enough to show it. */
const roadsideM = 1024;

export interface RoadsideTable {
  /** For each metre of the road: where its things begin in the lists below. */
  from: Uint16Array;
  kind: number[];
  /** Metres: to the right of the road's middle, and how wide. */
  lat: number[];
  width: number[];
  /** Distance in metres from which each thing shows. */
  seenM: number[];
}

/** How far ahead trees show; smaller things come up later. */
export const farthestTreeM = 230;
const [farthestRockM, farthestTuftM] = [110, 34];

/** Trees, rocks and grass on both sides of the road, the same in every run. */
function layRoadside(): RoadsideTable {
  const table: RoadsideTable = { from: new Uint16Array(roadsideM + 1), kind: [], lat: [], width: [], seenM: [] };
  const add = (kind: number, lat: number, width: number, seenM: number) => {
    table.kind.push(kind);
    table.lat.push(lat);
    table.width.push(width);
    table.seenM.push(seenM);
  };
  for (let m = 0; m < roadsideM; m++) {
    table.from[m] = table.kind.length;
    for (const side of [-1, 1]) {
      const place = m + (side > 0 ? 0.5 : 0);
      const chance = (salt: number) => hash01(place * 1.31 + salt);
      if (m % 5 === 0 && chance(1) > 0.35)
        add(
          chance(1) > 0.72 ? propKinds.conifer : propKinds.tree,
          side * (roadM.grass + 8 + 34 * chance(2)),
          3.2 + 2.6 * chance(3),
          farthestTreeM,
        );
      if (m % 3 === 0 && chance(4) > 0.55)
        add(
          propKinds.rock + Math.floor(3 * chance(5)),
          side * (roadM.grass + 0.6 + 12 * chance(6) ** 2),
          0.6 + 2.8 * chance(7) ** 2,
          farthestRockM,
        );
      const h = chance(8);
      if (h > 0.2)
        add(propKinds.tuft + Math.floor(3 * chance(9)), side * (roadM.grass + 0.1 + h), 0.55 + 0.35 * h, farthestTuftM);
      if (h > 0.6)
        add(
          propKinds.tuft + Math.floor(3 * chance(10)),
          side * (roadM.grass + 1.6 + 5 * chance(11)),
          0.55 + 0.35 * chance(12),
          farthestTuftM,
        );
    }
  }
  table.from[roadsideM] = table.kind.length;
  return table;
}

export const roadside = layRoadside();
/** Where a metre of the road is in the table; metres before the start count too. */
export const roadsideMetre = (m: number): number => ((m % roadsideM) + roadsideM) % roadsideM;

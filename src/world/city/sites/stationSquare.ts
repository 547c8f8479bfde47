import { oncePer } from "../../../core/oncePer";
import { houseCircle, isClearOf } from "../../landscape/groundUse";
import { sectionIndexAt } from "../../landscape/worldSections";
import type { WorldLayout } from "../../records";

/** A square with room for one large building. */
export interface StationSquare {
  x: number;
  z: number;
  /** (cos, sin) is its direction in x and z. */
  angle: number;
  /** Route distance. */
  at: number;
  r: number;
}

const radiusM = 36;
const stepM = 12;
const stepsOut = 12;
/** Distance from the road's middle to the kerb. */
const kerbM = 5.7;

/** Offsets at which to look for room for the square, nearest first. */
const candidates = Array.from({ length: (2 * stepsOut + 1) ** 2 }, (_, i) => {
  const column = Math.floor(i / (2 * stepsOut + 1)) - stepsOut;
  const row = (i % (2 * stepsOut + 1)) - stepsOut;
  return { dx: column * stepM, dz: row * stepM, far: column * column + row * row };
}).toSorted((a, b) => a.far - b.far);

const squareOf = oncePer(findSquare);

/** The square beside the main station, for the section in which the station stands. */
export function mainStationSite(world: WorldLayout, section: number): StationSquare | null {
  const station = world.scenery.citySites().find(({ kind }) => kind === "hbf");
  return station && sectionIndexAt(world, station.at) === section ? squareOf(world) : null;
}

function findSquare({ scenery, field, grid }: WorldLayout): StationSquare | null {
  const sites = scenery.citySites();
  const station = sites.find(({ kind }) => kind === "hbf");
  const bridge = sites.find(({ kind }) => kind === "hohenzollern");
  if (!station || !bridge) return null;
  const taken = [
    ...scenery.cityBlocksIn(station.at - 600, station.at + 600).map((block) => houseCircle(block, 40, 0.5)),
    ...sites
      .filter(({ kind }) => kind !== "ship")
      .map((site) => ({ x: site.x, z: site.z, r: (site === bridge ? Math.max(60, site.r) : site.r) + 48 })),
  ];
  const middleX = 0.45 * station.x + 0.55 * bridge.x;
  const middleZ = station.z + 0.6 * (station.z - bridge.z);
  for (const { dx, dz } of candidates) {
    const [x, z] = [middleX + dx, middleZ + dz];
    if (isClearOf(taken, { x, z }, 0) && field.riverClear(x, z) >= 46 && grid.dRoadAt(x, z) >= kerbM + radiusM + 8)
      return { x, z, angle: station.angle, at: station.at, r: radiusM };
  }
  return null;
}

import { lerp } from "../../../../core/easing";
import type { Point } from "../../../mesh/polygons";
import type { CitySite, CitySiteKind } from "../../../records";
import { FacadeCell } from "../../atlas/facadeCells";
import { isPaveable } from "../../sites/cityPaving";
import { siteLocalPoint } from "../../sites/railway";
import { sightPavingAt, stationPaving } from "../../sites/sightPaving";
import type { StationSquare } from "../../sites/stationSquare";
import { placeBikeRack } from "../bikeRack";
import { openFloorAt } from "../floorAt";
import { isFlagSpot, placeFlagPole } from "../flagPoles";
import { scatterCrowd } from "../streetPeople";
import {
  kerbM,
  pavementM,
  type SideFrame,
  sideFrame,
  type Spot,
  spotAt,
  type StreetLifeContext,
} from "../streetLifeContext";
import { pave, slabPaving } from "./paving";

type CrowdPlace = readonly [along: number, across: number, count: number, radius: number, upM?: number];

/** Where people stop to look, in each site's own frame. */
const siteCrowdSpots: Readonly<Record<CitySiteKind, readonly CrowdPlace[]>> = {
  dom: [
    [-88, -30, 8, 6],
    [-88, 0, 12, 8],
    [-88, 30, 8, 6],
    [-50, 52, 6, 5],
    [5, 53, 9, 6],
    [45, 50, 6, 5],
  ],
  // Between the main station's porches and the columns before them.
  hbf: [
    [-28, 65.1, 12, 2.7],
    [-4, 65.1, 6, 2.7],
    [20, 65.1, 6, 2.7],
  ],
  kranhaus: [
    [0, 24, 5, 6],
    [2, 44, 4, 5],
  ],
  // On the museum's deck, and before its doors.
  schoko: [
    [64.5, 0, 7, 3, 0.8],
    [-4, 22, 5, 3.5, 0.35],
  ],
  triangle: [
    [0, -28, 6, 6],
    [27, 0, 4, 4],
  ],
  colonius: [[0, 27, 5, 4]],
  grossStMartin: [
    [-20, 20, 6, 5],
    [16, 16, 4, 4],
  ],
  hohenzollern: [],
  severin: [],
  deutzerBruecke: [],
  seilbahn: [],
  ship: [],
};

const spotOf = (site: Pick<CitySite, "x" | "z" | "angle">, along: number, across: number): Spot => {
  const [x, z] = siteLocalPoint(site, along, across);
  return { x, z };
};

/** Places visitors around a sight; bicycles and flags before the station. */
export function placeSiteCrowds(given: StreetLifeContext, site: CitySite): void {
  // Only sites on the same side of the road count: the ground that the cathedral keeps clear reaches over the road to
  // the station.
  const ctx = { ...given, sites: given.sites.filter(({ lat }) => lat * site.lat > 0) };
  const { heightAt } = ctx;
  const { at, kind, angle } = site;
  if (kind === "hbf") {
    const y = openFloorAt(ctx, site);
    for (let j = 0; j < 4; j++) {
      placeBikeRack(ctx, at, {
        ...spotOf(site, -56 + 6 * j, 64),
        y,
        yaw: angle,
        places: 5,
        radius: 0.9,
        ignored: site,
      });
    }
    for (let j = 0; j < 3; j++) {
      const pole = spotOf(site, 4 + 4 * j, 70);
      if (isFlagSpot(ctx, pole, site)) placeFlagPole(ctx, at, pole, y, angle);
    }
  }
  for (const [along, across, count, radius, upM] of siteCrowdSpots[kind]) {
    const y = upM === undefined ? undefined : heightAt(site.x, site.z) + upM;
    scatterCrowd(ctx, at, {
      ...spotOf(site, along, across),
      count,
      radius,
      y,
      ignored: site,
      plazaOnly: kind === "dom",
    });
  }
}

/**
 * Paves the ground from the road's kerb to the station's paving, which ends before it and lies lower. Elsewhere, the
 * pavements of houses reach up to the kerb.
 */
export function paveStation(
  { w, heightAt, out, paved }: StreetLifeContext,
  { x: siteX, z: siteZ, at, lat }: CitySite,
): void {
  const [x0, , x1, front] = stationPaving;
  const side = lat < 0 ? -1 : 1;
  const toM = Math.abs(lat) - front + 0.05;
  const level = sightPavingAt(w, heightAt, siteX, siteZ);
  if (level === undefined) return;
  const point = (frame: SideFrame, outM: number, y: number): Point => {
    const { x, z } = spotAt(frame, outM);
    return [x, y, z];
  };
  for (let along = x0; along < x1; along += 5) {
    const [from, to] = [along, along + 5].map((by) => sideFrame(w, at + by, side));
    const corners = [
      point(from, kerbM, from.alt + pavementM),
      point(to, kerbM, to.alt + pavementM),
      point(to, toM, level),
      point(from, toM, level),
    ];
    pave(out.walk, corners, slabPaving);
    const topAt = ({ x, z }: Spot) =>
      lerp(from.alt + pavementM, level, ((x - from.x) * from.rx + (z - from.z) * from.rz - kerbM) / (toM - kerbM));
    paved.push({ side, from: at + along, to: at + along + 5, corners: corners.map(([x, , z]) => ({ x, z })), topAt });
  }
}

/** Adds a paved forecourt on each side of the musical dome where there is room. */
export function buildStationForecourts(ctx: StreetLifeContext, square: StationSquare): void {
  const { heightAt, out } = ctx;
  const level = heightAt(square.x, square.z) + 0.05;
  for (const q of [-1, 1]) {
    const corners = [
      [-22, 21.5],
      [22, 21.5],
      [22, 36],
      [-22, 36],
    ].map(([along, across]) => spotOf(square, along, across * q));
    if (corners.some((corner) => !isPaveable(ctx.w, corner, 6.7, 3))) continue;
    pave(
      out.walk,
      corners.map(({ x, z }): Point => [x, Math.max(level, heightAt(x, z) + 0.05), z]),
      { color: 0xbdb6aa, cell: FacadeCell.COBBLE, scale: 1.6 },
    );
    scatterCrowd(ctx, square.at, { ...spotOf(square, 0, 29 * q), count: 16, radius: 7, y: level + 0.11 });
  }
}

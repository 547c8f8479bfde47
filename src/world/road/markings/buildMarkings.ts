import type { BufferGeometry } from "three";
import type { RoutePath } from "../../records";
import { roadHalfWidthM } from "../../routes/roadProfile";
import { type SectionStart, stationsOf } from "../section/extrude";
import { MarkingMesh } from "./markingMesh";
import type { MarkingRun } from "./markingRuns";

/** An asphalt strip of the section, with what is painted on it. */
export interface PaintedStretch {
  a0: number;
  b0: number;
  runs: readonly MarkingRun[];
}

/** Width of a painted strip, in widths of its line: the mask texture shows the line in its middle third. */
const bandFactor = 3;
/** Metres between the stations of the asphalt. */
const stationM = 2;
const finishLiftM = 0.009;
const squares = 30;
const squareDepthM = 0.3;

/**
 * Builds the mesh of a section's lines and its chequered finish; undefined if nothing is painted. Positions count from
 * the section's start.
 */
export function buildMarkings(
  route: RoutePath,
  stretches: readonly PaintedStretch[],
  finishes: readonly { d: number }[],
  start: SectionStart,
): BufferGeometry | undefined {
  const mesh = new MarkingMesh(route, start);
  for (const { a0, b0, runs } of stretches) {
    const stations = stationsOf(a0, b0, stationM);
    for (const run of runs) paintLine(mesh, run, stations);
  }
  for (const { d } of finishes) paintFinish(mesh, d);
  return mesh.geometry();
}

function paintLine(
  mesh: MarkingMesh,
  { a, b, lat, width, color, period }: MarkingRun,
  stations: readonly number[],
): void {
  const half = (width * bandFactor) / 2;
  const lats = withCrown(lat - half, lat + half);
  // The solid line is the right half of the mask, dashes are the left one.
  const us = lats.map((at) => (period === undefined ? 0.5 : 0) + (0.5 * (at - lats[0])) / (2 * half));
  const repeatM = period ?? 8;
  // Whole repeats are left out: large texture coordinates are inexact, and would make the dashes' ends tremble.
  const from = Math.floor(a / repeatM) * repeatM;
  mesh.band({
    // Bends exactly where the asphalt does, so that the asphalt never comes through the paint.
    stations: [a, ...stations.filter((d) => d > a && d < b), b],
    lats,
    us,
    color,
    vOf: (d) => (d - from) / repeatM,
  });
}

/** Paints the finish: a white bar, with two rows of chequered squares before it. */
function paintFinish(mesh: MarkingMesh, d: number): void {
  const paint = (from: number, to: number, left: number, right: number, color: number) => {
    const lats = withCrown(left, right);
    mesh.band({ stations: [from, to], lats, us: lats.map(() => 0.75), vOf: () => 0.5, color, liftM: finishLiftM });
  };
  paint(d - 0.2, d, -roadHalfWidthM + 0.05, roadHalfWidthM - 0.05, 0xf4f4f0);
  const width = (2 * roadHalfWidthM) / squares;
  for (let row = 0; row < 2; row++) {
    const to = d - 0.2 - squareDepthM * row;
    for (let column = 0; column < squares; column++) {
      const left = -roadHalfWidthM + column * width;
      paint(to - squareDepthM, to, left, left + width, (column + row) % 2 === 0 ? 0xf4f4f0 : 0x1b1c1e);
    }
  }
}

/** Adds the road's middle to bands that cross it, so that they bend with the road's crown. */
function withCrown(left: number, right: number): number[] {
  return left < -1e-6 && right > 1e-6 ? [left, 0, right] : [left, right];
}

import type { Group, LOD, Matrix4 } from "three";
import type { Steps } from "../../../core/steps";
import type { Point } from "../../mesh/polygons";
import { ModernCell } from "../atlas/modernCells";
import { AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";
import {
  builderInstances,
  builderMesh,
  type DetailLevel,
  namedGroup,
  poseMatrix,
  twoLevelLod,
} from "../mesh/atlasMeshes";
import { archProfile, type ProfilePoint, stationBaseM } from "./archProfile";
import { forecourt, forecourtLamps, frontHall } from "./stationFront";
import { paint, sheets } from "./surfaces";

const glass = 0xffffff;
const sheet = 0x7d858a;
const trussSteel = 0x50606a;
const purlin = 0x6c7c86;
const lantern = 0xc9cdd0;

export interface MainStationOptions {
  /** Metres along the tracks. */
  laenge?: number;
  /** Metres of paving before the front hall. */
  platzTiefe?: number;
}

interface Hall {
  middleZ: number;
  halfWidth: number;
  springY: number;
  apexY: number;
  profile: readonly ProfilePoint[];
  /** Arch segments at either foot that are made of metal. */
  edgeStrips: number;
}

/** The main station: tracks under three arched glass halls, along x. Its front looks towards +z. */
export function mainStationHall({ dist = 700, ...options }: MainStationOptions & { dist?: number } = {}): Steps<LOD> {
  return twoLevelLod("city-hbf", (detail) => buildMainStationHall(detail, options), dist);
}

export function* buildMainStationHall(
  detail: DetailLevel,
  { laenge = 255, platzTiefe = 16 }: MainStationOptions = {},
): Steps<Group> {
  const isHigh = detail === "high";
  const builder = new AtlasMeshBuilder(8100);
  const halfM = laenge / 2;
  const hallOf = (middleZ: number, halfWidth: number, apexY: number, segments: number, edgeStrips: number): Hall => ({
    middleZ,
    halfWidth,
    springY: 9,
    apexY,
    profile: archProfile(middleZ, halfWidth, 9, apexY, segments),
    edgeStrips,
  });
  const main = hallOf(0, 32, 30, isHigh ? 18 : 8, isHigh ? 3 : 1);
  const sides = [-39, 39].map((z) => hallOf(z, 7, 19, isHigh ? 8 : 4, 1));

  base(builder, halfM, isHigh);
  for (const hall of [main, ...sides]) {
    vault(builder, hall, halfM);
    if (isHigh) purlins(builder, hall, halfM);
    yield;
  }
  if (isHigh) {
    builder.box(
      4 - halfM,
      main.apexY + 0.2,
      -2.5,
      halfM - 4,
      main.apexY + 1.6,
      2.5,
      lantern,
      modernCellSpec(ModernCell.METALL, 3, 1.5),
    );
    for (const end of [-1, 1]) gableFrame(builder, main, end * (halfM + 0.2));
  }
  yield;
  frontHall(builder, halfM, isHigh);
  if (platzTiefe > 0) forecourt(builder, halfM, platzTiefe, isHigh);

  yield;
  const xs = trussPlaces(laenge, isHigh ? 12 : 36);
  const name = `hbf-${detail}`;
  if (!isHigh) {
    // Few enough arches to be built into the hall's own mesh.
    for (const x of xs)
      for (const hall of [main, ...sides])
        addTruss(builder.frame(x, 0, hall.middleZ), hall, hall === main ? [1.4, 1.6] : [1.2, 1.2]);
    return namedGroup(name, [builderMesh(name, builder)]);
  }
  const places = (zs: readonly number[]): Matrix4[] => xs.flatMap((x) => zs.map((z) => poseMatrix(x, 0, z)));
  const truss = (hall: Hall, size: readonly number[]) => addTruss(new AtlasMeshBuilder(8200, 0), hall, size);
  return namedGroup(name, [
    builderMesh(name, builder),
    builderInstances("hbf-boegen-mitte-high", truss(main, [0.7, 1.1]), places([0])),
    builderInstances("hbf-boegen-seite-high", truss(sides[0], [0.5, 0.7]), places([-39, 39])),
    platzTiefe > 0 ? forecourtLamps("hbf-leuchten-high", halfM, platzTiefe) : undefined,
  ]);
}

/**
 * Places of the arches along the hall, `everyM` metres apart. One more stands at the hall's end, unless the last one is
 * within half a metre of it.
 */
export function trussPlaces(lengthM: number, everyM: number): number[] {
  const halfM = lengthM / 2;
  const places = Array.from({ length: Math.floor(lengthM / everyM) + 1 }, (_, i) => i * everyM - halfM);
  return halfM - places.at(-1)! > 0.5 ? [...places, halfM] : places;
}

function base(builder: AtlasMeshBuilder, halfM: number, isHigh: boolean): void {
  const [wall, halfZ] = [0xcdb894, 46];
  const paving = { top: modernCellSpec(ModernCell.PFLASTER, 3), topColor: 0x9c968b };
  builder.box(
    -halfM,
    0,
    -halfZ,
    halfM,
    stationBaseM,
    halfZ,
    wall,
    modernCellSpec(ModernCell.BRICKWIN, 5.2, stationBaseM, [-halfM, 0, 0]),
    isHigh ? { skip: ["-y", "+y"] } : paving,
  );
  if (isHigh)
    builder.box(-halfM - 0.4, stationBaseM - 0.6, -halfZ - 0.4, halfM + 0.4, stationBaseM, halfZ + 0.4, wall, paint, {
      skip: [],
      ...paving,
    });
}

function vault(builder: AtlasMeshBuilder, hall: Hall, halfM: number): void {
  const { middleZ, halfWidth, springY, profile, edgeStrips } = hall;
  const middle: Point = [0, stationBaseM, middleZ];
  const arch = profile.slice(1, -1);
  for (let k = 0; k < arch.length - 1; k++) {
    const [[az, ay], [bz, by]] = [arch[k], arch[k + 1]];
    const isMetal = Math.min(k, arch.length - 2 - k) < edgeStrips;
    const roof = modernCellSpec(ModernCell.GLASDACH, 2.4, 2.4, [-halfM, ay, az]);
    builder.poly(
      [
        [-halfM, ay, az],
        [halfM, ay, az],
        [halfM, by, bz],
        [-halfM, by, bz],
      ],
      isMetal ? sheet : glass,
      isMetal ? sheets : roof,
      { inside: middle },
    );
  }
  const wall = modernCellSpec(ModernCell.HALLE, 2.4, 3, [-halfM, stationBaseM, 0]);
  for (const z of [middleZ - halfWidth, middleZ + halfWidth]) {
    builder.poly(
      [
        [-halfM, stationBaseM, z],
        [halfM, stationBaseM, z],
        [halfM, springY, z],
        [-halfM, springY, z],
      ],
      glass,
      wall,
      { inside: middle },
    );
  }
  const gable = modernCellSpec(ModernCell.HALLE, 2.4, 3.2, [0, stationBaseM, middleZ]);
  for (const x of [-halfM, halfM]) {
    for (let k = 0; k < profile.length - 1; k++) {
      const [[az, ay], [bz, by]] = [profile[k], profile[k + 1]];
      builder.poly(
        [
          [x, stationBaseM, middleZ],
          [x, ay, az],
          [x, by, bz],
        ],
        glass,
        gable,
        { inside: middle },
      );
    }
  }
}

function purlins(builder: AtlasMeshBuilder, { profile }: Hall, halfM: number): void {
  for (let k = 3; k < profile.length - 2; k += 2) {
    const [z, y] = profile[k];
    builder.beam([-halfM, y + 0.45, z], [halfM, y + 0.45, z], 0.3, 0.3, purlin, paint);
  }
}

/** Bars before the glass at one end of the hall. */
function gableFrame(builder: AtlasMeshBuilder, { halfWidth, springY, apexY, profile }: Hall, x: number): void {
  const archY = (z: number) => springY + (apexY - springY) * Math.sqrt(1 - (z / halfWidth) ** 2);
  for (let z = -30; z <= 30; z += 4)
    builder.beam([x, stationBaseM, z], [x, archY(z) - 0.3, z], 0.3, 0.3, trussSteel, paint);
  for (let k = 1; k < profile.length - 2; k++) {
    const [[az, ay], [bz, by]] = [profile[k], profile[k + 1]];
    builder.beam([x, ay, az], [x, by, bz], 1, 1.2, trussSteel, paint, true);
  }
  for (const y of [14, 21]) {
    const reach = halfWidth * Math.sqrt(1 - ((y - springY) / (apexY - springY)) ** 2);
    builder.beam([x, y, -reach], [x, y, reach], 0.4, 0.4, trussSteel, paint);
  }
}

/** An arch that runs around the hall, a little outside of its glass. */
function addTruss(
  builder: AtlasMeshBuilder,
  { middleZ, profile }: Hall,
  [width, height]: readonly number[],
): AtlasMeshBuilder {
  const pushed = profile.map(([z, y]): Point => {
    const [away, up] = [z - middleZ, y - stationBaseM];
    const share = 1 + 0.35 / Math.hypot(away, up);
    return [0, stationBaseM + up * share, away * share];
  });
  for (let k = 0; k < pushed.length - 1; k++)
    builder.beam(pushed[k], pushed[k + 1], width, height, trussSteel, paint, true);
  return builder;
}

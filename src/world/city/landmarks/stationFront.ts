import type { InstancedMesh } from "three";
import type { LampData } from "../../nature/lamps/lampSpots";
import { ModernCell } from "../atlas/modernCells";
import { AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";
import { builderInstances, poseMatrix } from "../mesh/atlasMeshes";
import { ceilingLight } from "./landmarkLights";
import { signLetters } from "./signLetters";
import { gravel, paint, panels } from "./surfaces";

const metal = 0xc9cdd0;
const white = 0xecedeb;
const bars = 0x50606a;
const iron = 0x3c4246;
const signBlue = 0x24406b;

const [wallZ, frontZ, heightM, storeyM] = [46, 60, 13, 4.3];
/** Height of the forecourt: a kerb above the land, which isn't quite level. */
const courtM = 0.25;

/** The entrance hall, behind a row of columns. */
export function frontHall(builder: AtlasMeshBuilder, stationHalfM: number, isHigh: boolean): void {
  const halfM = Math.min(52, stationHalfM - 4);
  const glass = modernCellSpec(ModernCell.CURTAIN, 2, storeyM, [-halfM, 0, frontZ]);
  builder.box(-halfM, 0, wallZ, halfM, heightM, frontZ, metal, panels, { skip: ["-y", "+y", "-z", "+z"] });
  const front = (y0: number, y1: number, tiles: typeof glass) =>
    builder.poly(
      [
        [-halfM, y0, frontZ],
        [halfM, y0, frontZ],
        [halfM, y1, frontZ],
        [-halfM, y1, frontZ],
      ],
      0xffffff,
      tiles,
    );
  // Where people come and go, light burns behind all panes.
  front(0, storeyM, { ...glass, cell: ModernCell.HALLE });
  front(storeyM, heightM, glass);
  builder.box(-halfM - 2, heightM, wallZ - 1, halfM + 2, heightM + 1.2, 69, white, paint, {
    skip: [],
    top: gravel,
    topColor: 0x9d9a94,
  });
  if (!isHigh) return;
  for (let x = 6 - halfM; x <= halfM - 6; x += 12)
    builder.tube([x, 0, 67.8], [x, heightM, 67.8], 0.35, 12, white, paint);
  for (let x = 6 - halfM; x < halfM; x += 6) {
    for (const z of [62.5, 66]) ceilingLight(builder, x, heightM, z, 2, 0.4);
    builder.box(x - 0.12, 0, frontZ, x + 0.12, heightM, frontZ + 0.3, bars, paint, { skip: ["-y", "+y", "-z"] });
  }
  // Entrances lie between columns.
  const middleX = 12 - halfM + 12 * Math.floor((halfM - 12) / 12);
  for (const x of [middleX - 24, middleX + 24]) entrance(builder, x, 6);
  entrance(builder, middleX, 10);
  signLetters(builder.frame(middleX), "HAUPTBAHNHOF", 4.35, frontZ + 2.6, 0.92);
  builder.frame();
}

/** A porch with sliding doors before the glass front. */
function entrance(builder: AtlasMeshBuilder, x: number, widthM: number): void {
  const [halfM, topM, porchZ] = [widthM / 2, 3.6, frontZ + 2];
  builder.box(x - halfM - 0.4, topM, frontZ, x + halfM + 0.4, 4.3, porchZ + 0.8, signBlue, paint, { skip: ["-z"] });
  for (const side of [-1, 1])
    builder.box(x + side * halfM - 0.15, 0, frontZ, x + side * halfM + 0.15, topM, porchZ, bars, paint, {
      skip: ["-y", "+y", "-z"],
    });
  const doors = modernCellSpec(ModernCell.HALLE, 2.5, topM - courtM, [x - halfM, courtM, porchZ]);
  const z = porchZ - 0.2;
  builder.poly(
    [
      [x - halfM, 0, z],
      [x + halfM, 0, z],
      [x + halfM, topM, z],
      [x - halfM, topM, z],
    ],
    0xffffff,
    doors,
  );
  ceilingLight(builder, x, topM, porchZ + 0.4, widthM, 0.25);
}

const forecourtHalfM = (stationHalfM: number) => Math.min(90, stationHalfM);

export function forecourt(builder: AtlasMeshBuilder, stationHalfM: number, depthM: number, isHigh: boolean): void {
  const halfM = forecourtHalfM(stationHalfM);
  const edgeZ = frontZ + depthM;
  builder.box(-halfM, -0.3, frontZ, halfM, courtM, edgeZ, 0xc7c1b6, modernCellSpec(ModernCell.PFLASTER, 2));
  if (!isHigh) return;
  const concrete = modernCellSpec(ModernCell.BETON, 2);
  for (let x = 15 - halfM; x <= halfM - 15; x += 10)
    builder.box(x - 1.2, courtM, edgeZ - 6, x + 1.2, courtM + 0.45, edgeZ - 5.4, 0x8d8a85, concrete);
  for (const side of [-1, 1]) signPillar(builder, side * (halfM - 4), edgeZ - 3);
}

/**
 * A pillar with the letters HBF on the two sides that face along the station's front, so that riders read them from
 * afar.
 */
function signPillar(builder: AtlasMeshBuilder, x: number, z: number): void {
  builder.frame(x, 0, z).box(-0.2, 0, -0.75, 0.2, 6.2, 0.75, signBlue, paint);
  for (const yaw of [-Math.PI / 2, Math.PI / 2]) {
    builder.frame(x, 0, z, yaw);
    for (const [i, letter] of ["F", "B", "H"].entries()) signLetters(builder, letter, 1.7 + 1.45 * i, 0.2, 1.1);
  }
  builder.frame();
}

export function forecourtLamps(name: string, stationHalfM: number, depthM: number): InstancedMesh | undefined {
  const halfM = forecourtHalfM(stationHalfM);
  const builder = new AtlasMeshBuilder(8300);
  builder.prism(0, 0, 0, 6, 0.09, 0.07, 8, iron, paint);
  builder.box(-0.5, 6, -0.18, 0.5, 6.1, 0.18, iron, paint, { skip: ["-y"] });
  ceilingLight(builder, 0, 6, 0, 1, 0.36, 0.03);
  const places = Array.from({ length: Math.floor((2 * halfM - 20) / 20) + 1 }, (_, i) =>
    poseMatrix(i * 20 + 10 - halfM, courtM, frontZ + depthM - 2.5),
  );
  const lamps = builderInstances(name, builder, places);
  if (lamps)
    Object.assign(lamps.userData, {
      lampHead: [0, 5.95, 0],
      lampGlass: { at: [0, 5.98, 0], halfM: [0.5, 0.03, 0.18] },
    } satisfies LampData);
  return lamps;
}

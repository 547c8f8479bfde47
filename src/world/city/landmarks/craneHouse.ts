import type { Group, LOD } from "three";
import type { Steps } from "../../../core/steps";
import type { Point } from "../../mesh/polygons";
import type { BoxSide } from "../../mesh/solids";
import { ModernCell } from "../atlas/modernCells";
import { AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";
import { builderInstances, builderMesh, type DetailLevel, namedGroup, twoLevelLod } from "../mesh/atlasMeshes";
import { cranePaving } from "../sites/sightPaving";
import { apron, apronM } from "./apron";
import { lamella, lamellaPoses } from "./craneHouseLamellas";
import { craneHouseSize } from "./craneHouseSize";
import { ceilingLight, warningLight } from "./landmarkLights";
import { gravel, paint, panels } from "./surfaces";

const { halfX, halfZ, legX, legFootM, armFootM, roofM } = craneHouseSize;

const white = 0xffffff;
const steel = 0xdfe2e3;
const metal = 0xc9cdd0;
const bandColour = 0xf0f1f0;

interface Look {
  legStoreys: number;
  armStoreys: number;
  /** How far the edges of its floors stand out. */
  bandM: number;
  cell: ModernCell;
  cellM: number;
  hasLamellas: boolean;
}

const offices: Look = {
  legStoreys: 9,
  armStoreys: 5,
  bandM: 0.32,
  cell: ModernCell.KRAN,
  cellM: 1.35,
  hasLamellas: true,
};
const flats: Look = {
  legStoreys: 11,
  armStoreys: 6,
  bandM: 1.15,
  cell: ModernCell.WOHN,
  cellM: 2.7,
  hasLamellas: false,
};

/**
 * A harbour crane as a house: the arm reaches out towards +x, high above open ground. The third one has flats with
 * balconies.
 */
export function craneHouse(variant = 0, farM = 600): Steps<LOD> {
  return twoLevelLod(`city-kranhaus-${variant}`, (detail) => craneHouseModel(detail, variant), farM);
}

export function* craneHouseModel(detail: DetailLevel, variant: number): Steps<Group> {
  const isHigh = detail === "high";
  const look = variant === 2 ? flats : offices;
  const builder = new AtlasMeshBuilder(4100 + variant);
  ground(builder);
  walls(builder, look, variant);
  roof(builder);
  supports(builder, isHigh);
  if (isHigh) {
    frame(builder);
    floorBands(builder, look);
    underArm(builder);
    porch(builder);
    builder.tube([-29.1, 61.7, 0], [-29.1, 66.7, 0], 0.08, 5, metal, paint);
    warningLight(builder, -29.1, 66.9, 0, 0.2);
  }
  yield;
  const name = `kranhaus-${variant}-${detail}`;
  return namedGroup(name, [
    builderMesh(name, builder),
    isHigh && look.hasLamellas
      ? builderInstances(`kranhaus-${variant}-lamellen`, lamella(), lamellaPoses())
      : undefined,
  ]);
}

/**
 * Paving below a house and its stairs. One of the houses stands so near to the river that its stairs come up from the
 * water.
 */
function ground(builder: AtlasMeshBuilder): void {
  apron(builder, cranePaving.house);
  apron(builder, cranePaving.stairs, -7.5);
}

function walls(builder: AtlasMeshBuilder, { cell, cellM, legStoreys, armStoreys }: Look, variant: number): void {
  // Moves the windows' tiles down by whole storeys. That only changes which windows are lit, so that the houses differ
  // at night.
  const facade = (footM: number, storeyM: number) =>
    modernCellSpec(cell, cellM, storeyM, [-halfX, footM - 20 * variant * storeyM, -halfZ]);
  builder.box(
    -halfX,
    legFootM,
    -halfZ,
    legX,
    armFootM,
    halfZ,
    white,
    facade(legFootM, (armFootM - legFootM) / legStoreys),
    { skip: ["+y"], bottom: panels },
  );
  builder.box(
    -33.1,
    0,
    -14.875,
    -10.1,
    legFootM,
    14.875,
    white,
    modernCellSpec(ModernCell.CURTAIN, 1.5, 5, [-33.1, 0, -14.875]),
    { skip: ["-y", "+y"] },
  );
  const arm = facade(armFootM, (roofM - armFootM) / armStoreys);
  builder.box(-halfX, armFootM, -halfZ, halfX, roofM, halfZ, white, arm, {
    skip: [],
    top: gravel,
    topColor: 0x9a978f,
    bottom: panels,
  });
  builder.box(
    24.6,
    0,
    -4.2,
    31.6,
    armFootM,
    4.2,
    white,
    modernCellSpec(ModernCell.CURTAIN, 1.4, 3.4, [24.6, 0, -4.2]),
    { skip: ["-y", "+y"] },
  );
}

function roof(builder: AtlasMeshBuilder): void {
  const [thickM, topM] = [0.3, 61.1];
  for (const z of [-halfZ, halfZ - thickM]) builder.box(-halfX, roofM, z, halfX, topM, z + thickM, metal, panels);
  for (const x of [-halfX, halfX - thickM])
    builder.box(x, roofM, thickM - halfZ, x + thickM, topM, halfZ - thickM, metal, panels, {
      skip: ["-y", "-z", "+z"],
    });
  builder.box(-32.1, roofM, -9, -19.1, 61.7, 9, metal, panels, { topColor: 0xa9acad });
}

/** Struts that prop the arm where it leaves the leg. */
function supports(builder: AtlasMeshBuilder, isHigh: boolean): void {
  const widthM = isHigh ? 1.25 : 1.4;
  for (const z of [-14.675, 14.675]) {
    builder.beam([-5.6, 0, z], [8.9, armFootM, z], widthM, widthM, steel, paint, true);
    builder.box(-7.3, 0, z - 1.6, -3.7, 0.6, z + 1.6, 0xc4c2bc, modernCellSpec(ModernCell.BETON, 2));
  }
  builder.box(34.75, armFootM, -0.25, 35.95, roofM, 0.25, steel, paint, { skip: ["-x"] });
}

function frame(builder: AtlasMeshBuilder): void {
  const bar = (a: Point, b: Point) => builder.beam(a, b, 0.55, 0.55, steel, paint, true);
  const [outX, outZ, innerX] = [35.25, 17.025, -7.95];
  for (const z of [-outZ, outZ]) {
    for (const y of [armFootM, roofM]) bar([-outX, y, z], [outX, y, z]);
    bar([outX, armFootM, z], [outX, roofM, z]);
    bar([-outX, 0, z], [-outX, roofM, z]);
    bar([innerX, legFootM, z], [innerX, armFootM, z]);
  }
  for (const [x, y] of [
    [outX, armFootM],
    [outX, roofM],
    [-outX, roofM],
    [-outX, legFootM],
  ])
    bar([x, y, -outZ], [x, y, outZ]);
  for (const x of [24.6, 31.6])
    for (const z of [-4.2, 4.2]) builder.beam([x, 0, z], [x, armFootM, z], 0.35, 0.35, steel, paint);
  for (const x of [-32.6, -26.1, -19.6, -10.6])
    for (const z of [-16.275, 16.275]) builder.prism(x, z, 0, legFootM, 0.32, 0.32, 8, steel, paint, { top: null });
}

/** The edge of each floor, around the leg and around the arm. */
function floorBands(builder: AtlasMeshBuilder, { legStoreys, armStoreys, bandM }: Look): void {
  const around = (x0: number, x1: number, y: number) => {
    const band = (fromX: number, toX: number, fromZ: number, toZ: number, skip: BoxSide[]) => {
      builder.box(fromX, y - 0.14, fromZ, toX, y + 0.14, toZ, bandColour, paint, { skip });
    };
    band(x0 - bandM, x1 + bandM, -halfZ - bandM, -halfZ, ["+z"]);
    band(x0 - bandM, x1 + bandM, halfZ, halfZ + bandM, ["-z"]);
    band(x0 - bandM, x0, -halfZ, halfZ, ["+x", "-z", "+z"]);
    band(x1, x1 + bandM, -halfZ, halfZ, ["-x", "-z", "+z"]);
  };
  for (let k = 1; k < legStoreys; k++) around(-halfX, legX, legFootM + (k * (armFootM - legFootM)) / legStoreys);
  for (let k = 1; k < armStoreys; k++) around(-halfX, halfX, armFootM + (k * (roofM - armFootM)) / armStoreys);
}

/** The way in, on the side that looks to the road. */
function porch(builder: AtlasMeshBuilder): void {
  const dark = 0x4a5056;
  builder.box(-36.4, 3.3, -3.2, -33.1, 3.6, 3.2, dark, panels, { skip: ["+x"] });
  for (const z of [-2.6, 2.6])
    builder.box(-35.2, apronM, z - 0.12, -33.1, 3.3, z + 0.12, dark, paint, { skip: ["-y", "+y", "+x"] });
  const doors = modernCellSpec(ModernCell.HALLE, 2.6, 2.9, [-35, apronM, -2.6]);
  builder.poly(
    [
      [-35, apronM, -2.6],
      [-35, apronM, 2.6],
      [-35, 3.3, 2.6],
      [-35, 3.3, -2.6],
    ],
    white,
    doors,
    { inside: [0, 0, 0] },
  );
  for (const z of [-12, -6, 6, 12]) ceilingLight(builder, -34.1, legFootM, z, 0.5, 2.4);
}

function underArm(builder: AtlasMeshBuilder): void {
  for (let x = -4.1; x < 32; x += 6)
    for (const z of [-10, 0, 10]) ceilingLight(builder, x, armFootM - 0.01, z, 2.4, 0.3, 0.11);
}

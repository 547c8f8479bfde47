import type { Matrix4 } from "three";
import { ModernCell } from "../atlas/modernCells";
import { AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";
import { poseMatrix } from "../mesh/atlasMeshes";
import { craneHouseSize } from "./craneHouseSize";

const everyM = 2.7;
const { halfX, halfZ, legX, legFootM, armFootM, roofM } = craneHouseSize;

/** An upright fin that shades the windows, 1 m high. */
export function lamella(): AtlasMeshBuilder {
  const builder = new AtlasMeshBuilder(4200, 0);
  builder.box(-0.04, 0, 0, 0.04, 1, 0.6, 0xc9cdd0, modernCellSpec(ModernCell.METALL, 0.6, 1), {
    skip: ["-y", "+y", "-z"],
  });
  return builder;
}

/** Places of all fins, each as high as the wall that it stands before. */
export function lamellaPoses(): Matrix4[] {
  const along = (halfM: number, count: number) => Array.from({ length: count }, (_, k) => everyM * (k + 0.5) - halfM);
  const pose = (x: number, z: number, yaw: number, footM: number, topM: number) =>
    poseMatrix(x, footM, z, yaw, 1, topM - footM);
  return [
    ...along(halfX, 26).flatMap((x) =>
      [halfZ, -halfZ].map((z) => pose(x, z, z > 0 ? 0 : Math.PI, x < legX ? legFootM : armFootM, roofM)),
    ),
    ...along(halfZ, 12).flatMap((z) => [
      pose(halfX, z, Math.PI / 2, armFootM, roofM),
      pose(-halfX, z, -Math.PI / 2, legFootM, roofM),
      pose(legX, z, Math.PI / 2, legFootM, armFootM),
    ]),
  ];
}

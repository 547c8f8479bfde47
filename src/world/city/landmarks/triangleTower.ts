import type { Group, LOD } from "three";
import type { Steps } from "../../../core/steps";
import { ModernCell } from "../atlas/modernCells";
import { AtlasMeshBuilder, type GroundPoint, modernCellSpec } from "../mesh/atlasMeshBuilder";
import { builderMesh, type DetailLevel, namedGroup, twoLevelLod } from "../mesh/atlasMeshes";
import { roundApron } from "./apron";
import { warningLight } from "./landmarkLights";
import { gravel, paint, panels } from "./surfaces";

const glass = 0xffffff;
const white = 0xeef0f0;
const structure = 0xc7cbce;

const [lobbyM, roofM, storeys] = [6.4, 102.4, 28];
const storeyM = (roofM - lobbyM) / storeys;

export interface TriangleOptions {
  /** Whether to build the lower block at its foot. */
  sockel?: boolean;
}

/** The office tower on three bulging sides, 107 m high. */
export function triangleTower({ dist = 700, ...options }: TriangleOptions & { dist?: number } = {}): Steps<LOD> {
  return twoLevelLod("city-triangle", (detail) => buildTriangleTower(detail, options), dist);
}

/** Outline of the tower, whose sides look to 0, 120 and 240 degrees. A circle cuts off its corners. */
export function triangleOutline(points: number, base = 13.4, corner = 22.5, offset = 0): GroundPoint[] {
  const third = (2 * Math.PI) / 3;
  return Array.from({ length: points }, (_, k) => {
    const angle = (k * 2 * Math.PI) / points;
    const aside = ((angle + third / 2) % third) - third / 2;
    const reach = Math.min(corner, (base * (1 + 0.05 * Math.cos(1.5 * aside))) / Math.cos(aside)) + offset;
    return [Math.cos(angle) * reach, Math.sin(angle) * reach];
  });
}

export function* buildTriangleTower(detail: DetailLevel, { sockel = true }: TriangleOptions = {}): Steps<Group> {
  const isHigh = detail === "high";
  const points = isHigh ? 72 : 18;
  const builder = new AtlasMeshBuilder(7100);
  const outline = triangleOutline(points);
  roundApron(builder, triangleOutline(18, 20, 29));
  builder.ringWalls(
    triangleOutline(points, 12.1, 21),
    0,
    lobbyM,
    glass,
    modernCellSpec(ModernCell.CURTAIN, 1.5, lobbyM),
  );
  builder.cap(outline, lobbyM, 0xd0d4d6, panels, false);
  builder.ringWalls(outline, lobbyM, roofM, 0xcfe6ea, modernCellSpec(ModernCell.CURTAIN, 1.5, storeyM, [0, lobbyM, 0]));
  crown(builder, points, isHigh);
  yield;
  if (isHigh) {
    yield* floorBands(builder, outline);
    canopy(builder);
    for (const angle of [0, 2.1, 4.2]) warningLight(builder, 6.3 * Math.cos(angle), 106.9, 6.3 * Math.sin(angle), 0.3);
  }
  if (sockel) plinth(builder, isHigh);
  yield;
  const name = `koelntriangle-${detail}`;
  return namedGroup(name, [builderMesh(name, builder)]);
}

/** A glass parapet around the platform that visitors look down from. */
function crown(builder: AtlasMeshBuilder, points: number, isHigh: boolean): void {
  const rim = triangleOutline(points, undefined, undefined, 0.15);
  builder.cap(rim, roofM, 0xb8b6b0, paint, false);
  builder.ringWalls(rim, roofM, 103.2, white, paint);
  builder.ringWalls(rim, 103.2, 104.5, glass, modernCellSpec(ModernCell.GLASDACH, 1.2, 1.7, [0, 103.2, 0]));
  builder.cap(rim, 103.2, white, paint);
  builder.prism(0, 0, roofM, 106.6, 6.5, 6.5, isHigh ? 12 : 6, structure, panels, {
    top: modernCellSpec(ModernCell.KIES, 4),
    topColor: 0x9d9a93,
  });
}

/** Ledges around all floors. Only every fourth one has an underside, and none above the 25th. */
function* floorBands(builder: AtlasMeshBuilder, outline: readonly GroundPoint[]): Steps {
  const rim = triangleOutline(outline.length, undefined, undefined, 0.3);
  for (let floor = 1; floor <= storeys; floor++) {
    const y = lobbyM + floor * storeyM - 0.18;
    builder.ringWalls(rim, y, y + 0.42, white, paint);
    yield;
    if (floor > 25 || floor % 4 !== 1) continue;
    rim.forEach(([x, z], i) => {
      const next = (i + 1) % rim.length;
      const [[nx, nz], [ix, iz], [jx, jz]] = [rim[next], outline[next], outline[i]];
      builder.poly(
        [
          [x, y, z],
          [nx, y, nz],
          [ix, y, iz],
          [jx, y, jz],
        ],
        white,
        paint,
        { inside: [x, y + 1, z] },
      );
    });
  }
}

function canopy(builder: AtlasMeshBuilder): void {
  builder.box(13, 5.8, -7, 21, 6.2, 7, white, paint, { skip: [] });
  for (const z of [-6.4, 6.4]) builder.tube([20.4, 0, z], [20.4, 5.8, z], 0.18, 8, 0xe6e8e8, paint);
}

function plinth(builder: AtlasMeshBuilder, isHigh: boolean): void {
  const [x0, x1, halfM, heightM, floorM] = [-62, -20, 24, 25.2, 3.6];
  builder.box(x0, 0, -halfM, x1, heightM, halfM, glass, modernCellSpec(ModernCell.CURTAIN, 1.5, floorM), {
    skip: ["-y", "+y"],
  });
  builder.box(x0 - 0.4, heightM, -halfM - 0.4, x1, heightM + 1, halfM + 0.4, white, paint, {
    skip: [],
    top: gravel,
    topColor: 0xa29f98,
  });
  if (!isHigh) return;
  for (let floor = 1; floor <= 6; floor++)
    builder.box(x0 - 0.3, floor * floorM, -halfM - 0.3, x1 + 0.3, floor * floorM + 0.24, halfM + 0.3, white, paint, {
      skip: [],
    });
}

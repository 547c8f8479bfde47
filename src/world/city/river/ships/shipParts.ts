import type { Material } from "three";
import type { Point } from "../../../mesh/polygons";
import type { GroundPoint } from "../../mesh/atlasMeshBuilder";
import type { DetailLevel } from "../../mesh/atlasMeshes";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { type FacetModel, FacetModelAssembler } from "../../mesh/facetModel";

/** What ships are made of: hulls and cargo, windows that glow at night, rails. */
export type ShipMaterials = Readonly<Record<"matt" | "glas" | "stahl", Material>>;

export interface ShipOptions {
  detail: DetailLevel;
  mats: ShipMaterials;
  /** Seed of what differs from ship to ship. */
  seed: number;
}

/** Ships lie along x with the bow in front, and float at height 0. */
export type BuildShip = (options: ShipOptions) => FacetModel;

export interface ShipMeshBuilders {
  hull: FacetMeshBuilder;
  glass: FacetMeshBuilder;
  rails: FacetMeshBuilder;
}

/** Makes the builders of a ship. From afar, rails are as dull as the hull and belong to it: one mesh less. */
export function shipBuildersFor(detail: DetailLevel): ShipMeshBuilders {
  const hull = new FacetMeshBuilder();
  return { hull, glass: new FacetMeshBuilder(), rails: detail === "high" ? new FacetMeshBuilder() : hull };
}

export function shipModel(name: string, { hull, glass, rails }: ShipMeshBuilders, mats: ShipMaterials): FacetModel {
  const model = new FacetModelAssembler(name);
  model.netz("schiff-rumpf", hull, mats.matt);
  model.netz("schiff-glas", glass, mats.glas);
  if (rails !== hull) model.netz("schiff-reling", rails, mats.stahl);
  model.group.userData.sight = null;
  return model.fertig();
}

/** The corners of a deck or house whose right side mirrors its left one, given from stern to bow. */
export function mirrored(left: readonly GroundPoint[]): GroundPoint[] {
  return [...left.map(([x, z]): GroundPoint => [x, -z]), ...left.toReversed()];
}

/** Moves the corners of an outline. */
export function reshape(outline: readonly GroundPoint[], moveX: (x: number) => number, scaleZ: number): GroundPoint[] {
  return outline.map(([x, z]) => [moveX(x), z * scaleZ]);
}

/** Builds walls, windows all around, and walls above them, each from one of the heights to the next. */
export function glazedDeckHouse(
  body: FacetMeshBuilder,
  glass: FacetMeshBuilder,
  outline: readonly GroundPoint[],
  [y0, y1, y2, y3]: readonly [number, number, number, number],
  hex: number,
  spacingM: number,
  detailed: boolean,
): void {
  const middleX = outline.reduce((sum, [x]) => sum + x, 0) / outline.length;
  body.prisma(outline, y0, y1, hex, { ohneUnten: true });
  glass.prisma(
    reshape(outline, (x) => middleX + (x - middleX) * 0.995, 0.985),
    y1,
    y2,
    0x2b3946,
    { ohneUnten: true },
  );
  body.prisma(outline, y2, y3, hex, { ohneUnten: true });
  if (!detailed) return;
  const half = Math.max(...outline.map(([, z]) => Math.abs(z)));
  const xs = outline.filter(([, z]) => half - Math.abs(z) < 0.01).map(([x]) => x);
  const [from, to] = [Math.min(...xs), Math.max(...xs)];
  const bays = Math.max(1, Math.round((to - from) / spacingM));
  for (let k = 1; k < bays; k++) {
    const x = from + ((to - from) * k) / bays;
    for (const z of [-half, half]) body.box(x - 0.07, y1, z - 0.06, x + 0.07, y2, z + 0.06, hex, { ohneUnten: true });
  }
}

/** Rails over posts, along a line. */
export function railingAlong(
  builder: FacetMeshBuilder,
  points: readonly Point[],
  spacingM: number,
  hex: number,
  detailed: boolean,
  height = 1,
): void {
  const open = { ohneEnden: true };
  for (let i = 1; i < points.length; i++) {
    const [a, b] = [points[i - 1], points[i]];
    const above = ([x, y, z]: Point, h: number): Point => [x, y + h, z];
    builder.balken(above(a, height), above(b, height), 0.06, 0.06, hex, open);
    if (detailed) builder.balken(above(a, height / 2), above(b, height / 2), 0.035, 0.035, hex, open);
    const posts = Math.max(1, Math.round(Math.hypot(b[0] - a[0], b[2] - a[2]) / spacingM));
    for (let k = 0; k < posts; k++) {
      const foot = a.map((value, axis) => value + ((b[axis] - value) * k) / posts) as unknown as Point;
      builder.balken(foot, above(foot, height), 0.05, 0.05, hex, open);
    }
  }
}

/** The country's flag, at the stern. */
export function flagStaff(builder: FacetMeshBuilder, x: number, y: number, z: number): void {
  builder.balken([x, y, z], [x, y + 2.6, z], 0.06, 0.06, 0xdddddd, { ohneEnden: true });
  [0x1b1b1b, 0xc8281e, 0xf0c23a].forEach((hex, stripe) => {
    const top = y + 2.5 - 0.3 * stripe;
    builder.box(x - 1.5, top - 0.3, z - 0.01, x - 0.05, top, z + 0.01, hex);
  });
}

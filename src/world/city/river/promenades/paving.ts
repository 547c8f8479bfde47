import { Mesh } from "three";
import type { HeightAt } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import type { Span, WorldLayout } from "../../../records";
import { besideRoute } from "../../../routes/besideRoute";
import { FacadeCell } from "../../atlas/facadeCells";
import type { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";
import type { CityExtrasContext } from "../../records";
import { pave, type Paving } from "../../street/setPieces/paving";

/** How high paving lies above the ground. */
export const pavingM = 0.08;
/** Slabs in two shades, and bands of small stones between them. */
export const pavings = {
  light: { color: 0xc9c1b2, cell: FacadeCell.SLABS, scale: 2.4 },
  dark: { color: 0xbab1a1, cell: FacadeCell.SLABS, scale: 2.4 },
  band: { color: 0x8a847c, cell: FacadeCell.COBBLE, scale: 1.2 },
} as const satisfies Record<string, Paving>;

/**
 * Greatest height at which the ground is ever drawn: it changes a little when a finer mesh takes over near the rider.
 */
export const groundOf =
  ({ grid, field }: Pick<WorldLayout, "grid" | "field">): HeightAt =>
  (x, z) =>
    Math.max(grid.heightAt(x, z), field.sample(x, z, 4).h);

/** Lays a piece of a square between two route distances, and between two lines beside the road. */
export function pavePiece(
  to: ColorMeshBuilder,
  { route }: Pick<WorldLayout, "route">,
  heightAt: HeightAt,
  [from, until]: Span,
  [inner, outer]: Span,
  paving: Paving,
): void {
  const corner = (d: number, lateralM: number): Point => {
    const { x, z } = besideRoute(route, d, lateralM);
    return [x, heightAt(x, z) + pavingM, z];
  };
  pave(to, [corner(from, inner), corner(until, inner), corner(until, outer), corner(from, outer)], paving);
}

/** Puts what was paved into the section. */
export function addSquare(
  { kit, group, disposables }: Pick<CityExtrasContext, "kit" | "group" | "disposables">,
  paved: ColorMeshBuilder,
  name: string,
): void {
  if (paved.empty) return;
  const geometry = paved.toGeometry(true);
  disposables.push(geometry);
  const mesh = Object.assign(new Mesh(geometry, kit.ground), { name, receiveShadow: true });
  mesh.userData.sight = null;
  group.add(mesh);
}

import type { HeightAt } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import type { RoutePath, Span } from "../../../records";
import { besideRoute } from "../../../routes/besideRoute";
import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";

/** Above the ground. */
export const pavingM = 0.08;
export const pavingColours = { light: 0x9C9384, dark: 0x8F8778, band: 0x5F5A54 } as const;

/** Lays a piece of ground between two route distances, and between two lines beside the road. */
export function pave(ground: FacetMeshBuilder, route: RoutePath, heightAt: HeightAt, [from, to]: Span, [inner, outer]: Span, hex: number): void {
  const corner = (d: number, lateralM: number): Point => {
    const { x, z } = besideRoute(route, d, lateralM);
    return [x, heightAt(x, z) + pavingM, z];
  };
  const corners = [corner(from, inner), corner(to, inner), corner(to, outer), corner(from, outer)];
  ground.flaecheAussen(corners, null, hex, [corners[0][0], corners[0][1] - 50, corners[0][2]]);
}

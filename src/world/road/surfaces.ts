import type { RouteEntry, Span, SurfaceKind } from "../records";

/** A stretch of a route that isn't asphalt, in metres. */
export interface SurfaceSpan {
  span: Span;
  kind: SurfaceKind;
}

export function routeSurfaces({ surfaces = [] }: Pick<RouteEntry, "surfaces">, lengthM: number): SurfaceSpan[] {
  return surfaces
    .map(({ from, to, kind }): SurfaceSpan => ({
      span: [Math.max(0, Math.min(from, to)) * lengthM, Math.min(1, Math.max(from, to)) * lengthM],
      kind,
    }))
    .filter(({ span: [from, to] }) => to - from > 1)
    .sort((a, b) => a.span[0] - b.span[0]);
}

export function surfaceSpans(surfaces: readonly SurfaceSpan[], kind: SurfaceKind): Span[] {
  return surfaces.filter((surface) => surface.kind === kind).map(({ span }) => span);
}

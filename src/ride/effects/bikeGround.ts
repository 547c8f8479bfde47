import type { Span, WorldLayout } from "../../world/records";
import { type RoadStyle, roadStyleFor } from "../../world/road/roadStyles";
import { SurfaceSampler } from "../../world/road/surfaceSampler";
import { routeSurfaces, surfaceSpans } from "../../world/road/surfaces";

export const rideRoadStyle = ({ theme, def }: Pick<WorldLayout, "theme" | "def">): RoadStyle =>
  roadStyleFor(theme.id, def.city !== undefined);

/** Finds what the rider's own wheels roll on along the main road. */
export function groundOf(world: WorldLayout): SurfaceSampler {
  const {
    def: { city, surfaces },
    route,
    bridges,
  } = world;
  const { length, loop, tunnels } = route;
  const known = routeSurfaces({ surfaces }, length);
  const oldTown = (city?.rows ?? [])
    .filter(({ style }) => style === "altstadt")
    .map(({ from, to }): Span => [from * length, to * length]);
  return new SurfaceSampler({
    length,
    loop,
    tunnels,
    shoulder: rideRoadStyle(world).shoulder,
    bridges: (from, to) => bridges.spansIn(from, to),
    deck: city ? "metal" : "concrete",
    cobble: [...oldTown, ...surfaceSpans(known, "cobble")],
    extra: known.filter(({ kind }) => kind !== "cobble"),
  });
}

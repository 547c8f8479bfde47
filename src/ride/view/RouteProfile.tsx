import { useMemo } from "react";
import type { RouteEntry } from "../../world/records";
import { routePathFor } from "../../world/routes/catalog";
import { routeProfilePath } from "./routeShapes";

interface Props {
  route: RouteEntry;
  laps: number;
  width: number;
  height: number;
}

export function RouteProfile({ route, laps, width, height }: Props) {
  const path = useMemo(() => routeProfilePath(routePathFor(route), laps, width, height), [route, laps, width, height]);
  return (
    <svg className="rs-profile" viewBox={`0 0 ${width} ${height}`} preserveAspectRatio="none" aria-hidden="true">
      <path d={path} />
    </svg>
  );
}

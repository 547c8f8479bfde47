import { useMemo } from "react";
import type { RoutePath } from "../../world/records";
import { mapBox, routeMapPath } from "../view/routeShapes";

export function RouteMiniMap({ path }: { path: RoutePath }) {
  const { line, start, end } = useMemo(() => routeMapPath(path), [path]);
  return (
    <svg className="rs-map" viewBox={`0 0 ${mapBox.width} ${mapBox.height}`} aria-hidden="true">
      {["glow", "casing", "line"].map((layer) => (
        <path key={layer} className={layer} d={line} />
      ))}
      <circle cx={start[0]} cy={start[1]} r="4" />
      {!path.loop && <circle className="end" cx={end[0]} cy={end[1]} r="4" />}
    </svg>
  );
}

import { useMemo } from "react";
import { translate } from "../../i18n/translate";
import type { RoutePath } from "../../world/records";
import type { MapData } from "./hudState";
import { MapPathCache, mapSize } from "./mapPaths";

export function MiniMap({ map, route }: { map: MapData; route: RoutePath }) {
  const { roads, lap, pick, self, others } = map;
  const fit = useMemo(() => new MapPathCache(route, roads), [route, roads]);
  return (
    <svg className="w-map" viewBox={`0 0 ${mapSize} ${mapSize}`} role="img" aria-label={translate("Karte")}>
      {roads.map((road, i) => (
        <path key={i} className="side" d={fit.path(road)} />
      ))}
      <path className="casing" d={fit.path(route)} />
      <path className={lap ? "way dim" : "way"} d={fit.path(route)} />
      {lap && (
        <>
          <path className="casing" d={fit.path(lap)} />
          <path className="way" d={fit.path(lap)} />
        </>
      )}
      {pick && <path className="pick" d={fit.path(pick)} />}
      <circle className="start" cx={fit.x(route.xs[0])} cy={fit.y(route.zs[0])} r="2.6" />
      {others.map(({ x, z, kind }, i) => (
        <circle key={i} className={kind} cx={fit.x(x)} cy={fit.y(z)} r={kind === "ghost" ? 2.4 : 2.6} />
      ))}
      <path
        className="self"
        d="M0 5.5L4.6 -5.5L0 -3L-4.6 -5.5Z"
        transform={`translate(${fit.x(self.x).toFixed(1)} ${fit.y(self.z).toFixed(1)}) rotate(${Math.round((-self.hdg * 180) / Math.PI)})`}
      />
    </svg>
  );
}

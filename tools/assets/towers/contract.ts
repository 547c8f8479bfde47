import { Box3, Vector3 } from "three";
import { decorContract } from "../check/decor";
import type { ModelFacts } from "../check/model";
import { vertices } from "../check/vertices";
import { names } from "./recipes";

export const contract = decorContract(names, {
  triangles: (name) => [/^(tower_stone|castle_keep)$/.test(name) ? 4000 : 1500, 250],
  more: hubFaults,
  cheapest: "silo",
});

/** Height of the hub, as a share of the whole. */
const hubs: Readonly<Record<string, number>> = { fa_wind_turbine: 0.647, fa_windmill_old: 0.64 };

/** The program turns the material `rotor` around the mean of its vertices. */
function hubFaults(name: string, { document, size, lowestM }: ModelFacts): string[] {
  const places = vertices(document, "rotor");
  if (places.length === 0)
    return name in hubs || /windmill|windpumpe/.test(name) ? ["has no material named rotor"] : [];
  const hub = places.reduce((sum, place) => sum.add(place), new Vector3()).divideScalar(places.length);
  const rotor = new Box3().setFromPoints(places);
  const asideM = Math.abs(hub.x - (rotor.min.x + rotor.max.x) / 2);
  const wanted = hubs[name] as number | undefined;
  const foundShare = (hub.y - lowestM) / size[1];
  return [
    ...(asideM > 0.02 * size[0] ? [`turns ${asideM.toFixed(2)} m beside its axis: its blades aren't equal`] : []),
    ...(wanted && Math.abs(foundShare - wanted) > 0.01
      ? [`its hub is ${(foundShare * size[1]).toFixed(1)} m up, not ${(wanted * size[1]).toFixed(1)}`]
      : []),
  ];
}

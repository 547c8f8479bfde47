import { type Group, Mesh } from "three";
import { lerp, smoothUnit } from "../../../core/easing";
import type { RoutePoint, WorldLayout } from "../../records";
import type { CityKit } from "../kit";
import type { CityMover } from "../records";
import type { TramStretch } from "../sites/tramLines";
import { trackMiddlesM } from "./setPieces/tramTrack";

const fromEndsM = 18;
const meanMs = 9;
const stopS = 14;
/** Distance over which a tram changes to the other track at the start of each trip. */
const crossingM = 60;

export interface TramPlace {
  d: number;
  isBack: boolean;
}

/** Finds where a tram is at a time: out on one track, back on the other. */
export function tramAt({ d0, d1 }: TramStretch, timeS: number, out: TramPlace): TramPlace {
  const first = d0 + fromEndsM;
  const last = d1 - fromEndsM;
  const length = Math.max(1, last - first);
  const tripS = length / meanMs;
  const at = (timeS + 0.37 * d0) % (2 * (tripS + stopS));
  out.isBack = at >= tripS + stopS;
  const share = smoothUnit((out.isBack ? at - tripS - stopS : at) / tripS);
  out.d = out.isBack ? last - length * share : first + length * share;
  return out;
}

export function runTram(
  { route }: WorldLayout,
  kit: Pick<CityKit, "tram" | "plain">,
  line: TramStretch,
  group: Group,
): CityMover {
  const tram = Object.assign(new Mesh(kit.tram, kit.plain), {
    name: "city-bahn",
    castShadow: true,
    receiveShadow: true,
  });
  tram.userData.sight = null;
  group.add(tram);
  const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
  const place: TramPlace = { d: 0, isBack: false };
  const update = (timeS: number) => {
    tramAt(line, timeS, place);
    const { x, z, dirX, dirZ, alt } = route.pointAt(route.wrap(place.d), point);
    const goneM = (place.isBack ? line.d1 - place.d : place.d - line.d0) - fromEndsM;
    const crossed = smoothUnit(goneM / crossingM);
    const lat = line.side * lerp(trackMiddlesM[0], trackMiddlesM[1], place.isBack ? crossed : 1 - crossed);
    tram.position.set(x - dirZ * lat, alt + 0.1, z + dirX * lat);
    // It never turns around: on its way back, the other end is ahead.
    tram.rotation.y = -Math.atan2(dirZ, dirX);
  };
  update(0);
  return { update };
}

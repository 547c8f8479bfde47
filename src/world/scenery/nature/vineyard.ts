import type { Steps } from "../../../core/steps";
import { plotAt } from "../countryside/fields";
import type { Spot } from "../placement/spots";
import type { NatureSite } from "./natureSite";

const hasVinesBehind = (site: NatureSite, spot: Spot, furtherM: number) =>
  plotAt(site.placer, ...site.outward(spot, furtherM))?.kind === "vines";

/** What stands at the vines while grapes are picked. */
export function* placeHarvest(site: NatureSite): Steps {
  const { placer } = site;
  yield* site.search("lese", [2, 5], (spot, entry) => {
    const { atM, x, z } = spot;
    if (!hasVinesBehind(site, spot, 6) || !site.hasRoom(x, z, 1, 1.5)) return false;
    const yaw = entry.name.includes("pfaehle")
      ? placer.ground.roadYaw(atM) + Math.PI / 2
      : placer.ground.faceRoad(x, z) + site.jitter(0.6);
    return site.lie(entry, [x, z], yaw);
  });
}

export function* placeVineyardHuts(site: NatureSite): Steps {
  yield* site.search("weinberghaus", [6, 16], (spot, entry) => {
    const { x, z } = spot;
    if (!hasVinesBehind(site, spot, 7) || !site.hasRoom(x, z, 2.2, 5)) return false;
    const yaw = site.placer.ground.faceRoad(x, z) + site.jitter(0.25);
    if (!site.build(entry, [x, z], yaw)) return false;
    site.tread({ x, z, yaw }, 2, 1.2);
    return true;
  });
}

import type { Steps } from "../../../core/steps";
import type { NatureSite } from "./natureSite";

const directions = 8;
const lookM = 15;
const behindM = 10;

/** Logs that wait in front of the woods, parallel to the road. */
export function* placeLogPolters(site: NatureSite): Steps {
  const { placer, random } = site;
  yield* site.search("polter", [2.5, 5.5], (spot, entry) => {
    const { atM, x, z } = spot;
    if (
      !site.isFarFromVillages(atM, 250) ||
      site.forestAt(...site.outward(spot, behindM)) < 0 ||
      !site.hasRoom(x, z, 2.2, 1.5)
    )
      return false;
    return site.lie(
      entry,
      [x, z],
      placer.ground.roadYaw(atM) + Math.PI / 2 + site.jitter(0.075),
      -0.1,
      0.9 + 0.2 * random(),
    );
  });
}

/** Stumps and dead wood. */
export function* placeDeadWood(site: NatureSite): Steps {
  const { random } = site;
  yield* site.search("waldrand", [3, 31], ({ x, z }, entry) => {
    const edge = site.forestAt(x, z);
    if (edge < -0.08 || edge > 0.12 || !site.hasRoom(x, z, Math.min(site.reachOf(entry), 1.6), 2)) return false;
    return site.lie(entry, [x, z], 2 * Math.PI * random(), -0.08, 0.85 + 0.35 * random());
  });
}

/** Hunting stands look into the open. */
export function* placeHuntingStands(site: NatureSite): Steps {
  yield* site.search("hochsitz", [12, 57], ({ atM, x, z }, entry) => {
    const edge = site.forestAt(x, z);
    if (!site.isFarFromVillages(atM, 300) || edge < -0.05 || edge > 0.04 || !site.hasRoom(x, z, 1.8, 10)) return false;
    const views = Array.from({ length: directions }, (_, k) => {
      const yaw = (2 * Math.PI * k) / directions;
      return { yaw, woods: site.forestAt(x + lookM * Math.sin(yaw), z + lookM * Math.cos(yaw)) };
    });
    const { yaw } = views.reduce((best, view) => (view.woods < best.woods ? view : best));
    return site.stand(entry, [x, z], yaw + site.jitter(0.2), -0.15, 1, site.placer.lowGround(x, z, 1.2));
  });
}

/** Racks with hay for deer. */
export function* placeFeedingRacks(site: NatureSite): Steps {
  const { placer } = site;
  yield* site.search("futter", [15, 45], ({ x, z }, entry) => {
    const edge = site.forestAt(x, z);
    if (edge < -0.04 || edge > 0.06 || !site.hasRoom(x, z, 1.6, 12)) return false;
    return site.stand(
      entry,
      [x, z],
      placer.ground.faceRoad(x, z) + site.jitter(0.4),
      -0.1,
      1,
      placer.lowGround(x, z, 1),
    );
  });
}

import type { Steps } from "../../../core/steps";
import { placeBeside } from "../placement/housePlot";
import { isLevel, pickEntry, sideBy } from "../placement/spots";
import type { NatureSite } from "./natureSite";

const besideBenchM = 5;
const tableShare = 0.6;

/** Crosses and shrines, right beside the road. */
export function* placeWaysideCrosses(site: NatureSite): Steps {
  const { placer } = site;
  yield* site.search(
    "kreuz",
    [2.2, 4.2],
    ({ atM, x, z }, entry) =>
      site.isFarFromVillages(atM, 120) &&
      site.hasRoom(x, z, 0.8, 1.6) &&
      site.stand(entry, [x, z], placer.ground.faceRoad(x, z), -0.08),
  );
}

/** A bench that looks into the land, and sometimes a table beside it. */
export function* placeRests(site: NatureSite): Steps {
  const { placer, random } = site;
  const entries = site.of("rast");
  const bench = entries.find(({ name }) => name.includes("bank"));
  const table = entries.find(({ name }) => name.includes("picknick"));
  yield* site.search("rast", [4, 9], ({ atM, x, z }) => {
    if (!site.isFarFromVillages(atM, 150) || !site.hasRoom(x, z, 2.5, 3)) return false;
    const yaw = placer.ground.faceRoad(x, z) + Math.PI + site.jitter(0.1);
    const seat = bench ?? pickEntry(entries, random)!;
    if (!site.lie(seat, [x, z], yaw)) return false;
    site.tread({ x, z, yaw }, 0.6, 1.4);
    if (!table || table === seat || random() >= tableShare) return true;
    const place = placeBeside({ x, z, yaw }, besideBenchM * sideBy(random()), 0);
    if (site.hasRoom(...place, 1.6, 3) && site.lie(table, place, yaw + Math.PI / 2 + site.jitter(0.15)))
      site.tread({ x: place[0], z: place[1], yaw }, 0, 1.9);
    return true;
  });
}

/** Huts where walkers wait for the rain to end. */
export function* placeShelters(site: NatureSite): Steps {
  const { placer } = site;
  yield* site.search("huette", [9, 19], ({ atM, x, z }, entry) => {
    if (!site.isFarFromVillages(atM, 300) || !site.hasRoom(x, z, 3.2, 6) || !isLevel(placer, x, z, 2.5)) return false;
    const yaw = placer.ground.faceRoad(x, z) + site.jitter(0.15);
    if (!site.build(entry, [x, z], yaw)) return false;
    site.tread({ x, z, yaw }, 2.2, 2.4);
    return true;
  });
}

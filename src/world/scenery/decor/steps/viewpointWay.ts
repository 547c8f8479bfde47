import type { Steps } from "../../../../core/steps";
import type { Place } from "../../../records";
import { roadHalfWidthM, shoulderWidthM } from "../../../routes/roadProfile";
import { routeLandmarks } from "../../landmarks/siting/routeLandmarks";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import type { EggSink } from "../eggSink";
import { gravelWay } from "../troddenEarth";

/** Distance from the middle of a viewpoint to where one arrives. */
const frontM = 4.4;
const edgeM = roadHalfWidthM + shoulderWidthM;
const halfM = 1.1;
/** Metres of road before the viewpoint at which its way begins: if there is a guard rail, just behind its end. */
const bendM = 4;
const pieces = 12;

/** Lays a way to each viewpoint. They stand where the land falls away, which one doesn't see from the road. */
export function* placeViewpointWay(placer: SectionPlacer, { decal, group }: Pick<EggSink, "decal" | "group">): Steps {
  const {
    world,
    world: { def },
    section: { a, b },
  } = placer;
  for (const { kind, at, lat, x, z, yaw } of routeLandmarks(def.id, world)) {
    if (kind !== "aussichtspunkt" || at < a || at >= b) continue;
    const start = placer.ground.side(at - bendM, Math.sign(lat) * edgeM);
    const [endX, endZ] = [x + Math.sin(yaw) * frontM, z + Math.cos(yaw) * frontM];
    // The way bends towards this point: it leaves the road sideways, and ends straight before the viewpoint.
    const turn = placer.ground.side(at, Math.sign(lat) * (edgeM + 0.45 * (Math.abs(lat) - edgeM)));
    const path = Array.from({ length: pieces + 1 }, (_, k): Place => {
      const t = k / pieces;
      const [p, q, r] = [(1 - t) ** 2, 2 * t * (1 - t), t ** 2];
      return [p * start[0] + q * turn[0] + r * endX, p * start[1] + q * turn[1] + r * endZ];
    });
    decal.push(gravelWay(placer, path, halfM, group.position));
    yield;
  }
}

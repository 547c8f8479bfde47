import type { BufferGeometry } from "three";
import type { Steps } from "../../../../core/steps";
import type { ThemeId } from "../../../records";
import { routePlace } from "../../../routes/routePlace";
import { seededRandom } from "../../../space/random";
import { addStill, localFrame } from "../../eggs/eggShapes";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import { isLevel } from "../../placement/spots";
import { villageYards } from "../../villages/gardens";
import type { EggSink } from "../eggSink";
import { kitchenGarden, swing } from "../homeShapes";
import { troddenEarth } from "../troddenEarth";
import { washingLine } from "../washingLine";

interface Scene {
  build: (draw: () => number) => BufferGeometry[];
  /** Radians that it is turned from facing the road. */
  turned: number;
  /** Metres before and behind its middle within which feet have worn the ground bare. */
  wornM?: number;
}

/** Washing hangs across the road's direction, so that riders see all of it. */
const washing: Scene = { build: washingLine, turned: Math.PI / 2 };
const beds: Scene = { build: kitchenGarden, turned: 0 };
const play: Scene = { build: swing, turned: Math.PI / 2, wornM: 1.6 };

/** In winter, yards have their sledges and snowmen. */
const scenes: Partial<Record<ThemeId, readonly Scene[]>> = {
  lake: [washing, beds, play],
  hills: [beds, washing, play],
  alpine: [washing, beds],
  coast: [washing, beds, washing, play],
  vineyard: [washing, beds],
  canyon: [washing, play],
  farmland: [beds, washing, play],
};

/** What tells of those who live in a village's houses: washing on the line, a kitchen garden, a swing. */
export function* placeHomeLife(placer: SectionPlacer, sink: EggSink): Steps {
  const {
    world,
    section: { villages },
  } = placer;
  const own = scenes[world.theme.id];
  if (!own) return;
  for (const village of villages) {
    const placed: { scene: Scene; x: number; z: number }[] = [];
    for (const [i, { x, z, r }] of villageYards(world, village).entries()) {
      if (placer.isLow && i % 2 > 0) continue;
      const place = routePlace(world, x, z);
      if (!place || !placer.isRoadsideFree(place.d, x, z, r) || !isLevel(placer, x, z, r)) continue;
      const awayM = (scene: Scene) =>
        Math.min(
          Infinity,
          ...placed.filter((other) => other.scene === scene).map((other) => Math.hypot(other.x - x, other.z - z)),
        );
      // Two swings beside each other would look like a shop's.
      const scene = own
        .map((_, k) => own[(i + village + k) % own.length])
        .reduce((best, next) => (awayM(next) > awayM(best) ? next : best));
      placed.push({ scene, x, z });
      const { build, turned, wornM } = scene;
      const frame = localFrame(x, placer.lowGround(x, z, r), z, placer.ground.faceRoad(x, z) + turned);
      addStill({ sink }, build(seededRandom(world.def.seed + 977 * village + 31 * i)), frame);
      if (wornM)
        sink.decal.push(
          troddenEarth(placer, [frame.world(0, -wornM), frame.world(0, wornM)], 0.8, sink.group.position),
        );
      placer.ground.mark(x, z, r);
      yield;
    }
  }
}

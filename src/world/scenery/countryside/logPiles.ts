import type { Steps } from "../../../core/steps";
import { hash3 } from "../../space/random";
import { propModels } from "../catalog/propModels";
import { wantedCount } from "../catalog/sceneryDensities";
import { logsPerKm, themeDecorKits } from "../catalog/themeDecorKits";
import { footprintOf, isInRoadside } from "../placement/footprint";
import { layFlat } from "../placement/layFlat";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { searchSpots } from "../placement/spots";
import { stackLogs } from "./stackLogs";

const steepest = 0.3;
const roadM = 7.6;
/** Metres within which something else has to stand: somebody felled a tree there, or has a stove. */
const nearM = 8;
const roomM = 1.2;
const pileScale = 1.6;

/** Logs along the road, at the edge of woods and beside houses. */
export function* placeLogPiles(placer: SectionPlacer): Steps {
  const {
    world: {
      def: { seed },
      theme,
      grid,
    },
    section: { i },
    km,
    streamA,
  } = placer;
  const { logs } = themeDecorKits[theme.id];
  if (logs.length === 0) return;
  let piles = 0;
  yield* searchSpots(
    placer,
    { wanted: wantedCount(logsPerKm, km, hash3(i, 2, seed)), tries: 40, lateralM: [8.6, 11.6], random: streamA },
    ({ atM, x, z }) => {
      if (
        !placer.ground.isTaken(x, z, nearM) ||
        placer.ground.isTaken(x, z, roomM) ||
        grid.slopeAt(x, z) > steepest ||
        grid.dRoadAt(x, z) < roadM
      )
        return false;
      if (!placer.isRoadsideFree(atM, x, z, roomM)) return false;
      const { name } = logs[piles % logs.length];
      const yaw = placer.ground.roadYaw(atM) + Math.PI / 2;
      const size = placer.shelf.size(name);
      if (size && isInRoadside(placer, footprintOf({ x, z, yaw, scale: pileScale }, size))) return false;
      // Counted even if the model is missing, so that the next pile is of another kind.
      piles++;
      if (name === propModels.log.name)
        stackLogs(placer, x, z, yaw, 3 + Math.floor(3 * hash3(i * 31 + piles - 1, 7, seed)));
      else layFlat(placer, name, x, z, yaw, pileScale);
      return true;
    },
  );
}

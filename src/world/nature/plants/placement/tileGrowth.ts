import type { HeightAt } from "../../../landscape/buildSite";
import { OccupancyCells } from "../../../landscape/occupancy";
import type { Box, Felling, ScatterKind, ThemeId, WorldLayout } from "../../../records";
import { roadHalfWidthM } from "../../../routes/roadProfile";
import { expandBox, tileBox, tileM } from "../../../space/cells";
import { woodsAt } from "../../../terrain/woods";
import { isTurning, turnLeaves } from "../seasons";
import { themeClimate } from "../themeClimate";
import { clearSteepRock } from "./bareRock";
import { spreadBushes } from "./bushGroups";
import { fellCrowded, gatherGroves, keepPlantedPoplars } from "./groves";
import { landmarkFelling } from "./landmarkViews";
import { hasPoplars, isPoplarPlace } from "./poplars";
import { clearRaceGrounds } from "./raceGrounds";
import type { NodeAt } from "./rocksOnGround";
import { furnishShores } from "./shores";
import { ShoreViews } from "./shoreViews";
import { plantTerraceCorners } from "./terraceTrees";
import { dropLoneVines, finishVineRows } from "./vineRowEnds";
import { closeWoodEdges } from "./woodEdges";

const nothing = new Float32Array();
/** Least distance of added bushes from the middle of a road. */
const bushesFromM = roadHalfWidthM + 6;
/** Where woods mix several kinds of trees. */
const mixedWoods: Readonly<Record<ThemeId, boolean>> = {
  lake: true,
  hills: true,
  alpine: true,
  coast: true,
  winter: true,
  farmland: true,
  vineyard: false,
  canyon: false,
};
const growsOnSoil: readonly ScatterKind[] = ["broadleaf", "pine", "poplar", "bush"];

interface GrownTile {
  isWood: (x: number, z: number) => boolean;
  /** Returns all plants of one kind. */
  of: (kind: ScatterKind) => Float32Array;
}

/**
 * What grows and lies where: the world's own list, without what doesn't fit there, and with what belongs to woods and
 * shores.
 */
export class TileGrowth {
  readonly #fell: Felling;
  readonly #shoreViews: ShoreViews;

  /** `isPlain` leaves out some of what is added to the world's own plants, for machines to which each plant matters. */
  constructor(
    private readonly world: WorldLayout,
    private readonly heightAt: HeightAt,
    private readonly nodeAt: NodeAt,
    private readonly isPlain: boolean,
  ) {
    this.#fell = landmarkFelling(world);
    this.#shoreViews = new ShoreViews(world);
  }

  tile(ix: number, iz: number): GrownTile {
    const {
      world,
      heightAt,
      nodeAt,
      isPlain,
      world: { scenery, theme, def },
    } = this;
    const scattered = scenery.tile(ix, iz).layers;
    const isWooded = mixedWoods[theme.id];
    const rules = scenery.rulesAt((ix + 0.5) * tileM, (iz + 0.5) * tileM, ix, iz);
    const isWood = (x: number, z: number) => woodsAt(rules, x, z, def.seed) > 1 - rules.forestCover;
    const planted = hasPoplars[theme.id]
      ? keepPlantedPoplars(scattered, (x, z) => !isWood(x, z) && isPoplarPlace(world, x, z))
      : scattered;
    const box = tileBox(ix, iz);
    const isView = this.#shoreViews.within(box);
    const trees = fellCrowded(isWooded ? gatherGroves(planted, def.seed, isWood, isView) : planted);
    const grown = {
      ...scattered,
      vine: clearRaceGrounds(
        dropLoneVines(isPlain ? scattered.vine : finishVineRows(scattered.vine, world, box), box),
        world,
      ),
      ...trees,
      ...furnishShores(scattered.reed, scattered.rock, heightAt),
      // Woods in cities get no closed edges, as parks are mown up to their trees.
      ...(isWooded &&
        !def.city &&
        closeWoodEdges(
          trees,
          isPlain ? scattered.bush : this.#bushGroups(scattered.bush, box, isWood),
          rules,
          world,
          box,
          isView,
        )),
      ...(!isPlain &&
        theme.id === "vineyard" &&
        plantTerraceCorners({ broadleaf: trees.broadleaf, bush: scattered.bush }, world, box, isWood)),
      ...(def.city && { rock: nothing }),
    };
    const isDry = themeClimate(theme.id) === "dry";
    const fell = this.#fell;
    return {
      isWood,
      of(kind) {
        const rooted =
          isDry && growsOnSoil.includes(kind) ? clearSteepRock(grown[kind], heightAt, nodeAt) : grown[kind];
        const coloured = isTurning(theme.id, kind) ? turnLeaves(rooted, def.seed) : rooted;
        return fell(kind, coloured, ix, iz);
      },
    };
  }

  #bushGroups(bushes: Float32Array, box: Box, isWood: (x: number, z: number) => boolean): Float32Array {
    const {
      world: { scenery, grid, field, def },
      heightAt,
    } = this;
    const taken = new OccupancyCells(scenery.takenIn(expandBox(box, 8)));
    return spreadBushes(
      bushes,
      def.seed,
      heightAt,
      (x, z) =>
        !isWood(x, z) &&
        !taken.has(x, z) &&
        grid.dRoadAt(x, z) > bushesFromM &&
        heightAt(x, z) > (field.waterAt(x, z) ?? -Infinity) + 0.5 &&
        field.riverClear(x, z) > 4,
    );
  }
}

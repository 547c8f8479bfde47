import type { Circle, Place, WorldLayout } from "../../records";
import { type HousePlot, isOnPlot } from "../../scenery/placement/housePlot";
import { SpatialHash } from "../../space/spatialHash";
import { footprintRadius } from "../houses/backgroundBlocks";
import { isCityPaved } from "../sites/cityPaving";
import { inSightWedge, shipSightWedges, type SightWedge, siteSightWedges } from "../street/sightWedges";

const besideHouseM = 1;
const fromRoadM = 12;
const fromRiverM = 12;
const builtM = 6;
/** Distance of trees from views that are kept free, so that no crown reaches into one. */
const besideViewM = 5;

/** Where a town still has room for a tree or a bush. */
export class FreeGround {
  readonly #circles: Circle[] = [];
  readonly #circlesAt = new SpatialHash(32);
  readonly #housesAt = new SpatialHash(32);
  readonly #views: readonly SightWedge[];

  constructor(
    private readonly world: WorldLayout,
    taken: readonly Circle[],
    private readonly houses: readonly HousePlot[],
  ) {
    for (const circle of taken) this.take(circle);
    houses.forEach((house, i) => this.#housesAt.insert(i, house.x, house.z, footprintRadius(house) + besideHouseM));
    this.#views = [...siteSightWedges(world), ...shipSightWedges(world)];
  }

  take(circle: Circle): void {
    this.#circlesAt.insert(this.#circles.length, circle.x, circle.z, circle.r);
    this.#circles.push(circle);
  }

  has([x, z]: Place, roomM: number): boolean {
    const { field } = this.world;
    // Asks each road, not the grid of distances: that would be worked out for all the land, which takes a second.
    return (
      field.roads.every(({ index }) => !index.nearest(x, z, fromRoadM)) &&
      field.riverClear(x, z) > fromRiverM &&
      !this.#housesAt.at(x, z)?.some((i) => isOnPlot(this.houses[i], [x, z], besideHouseM)) &&
      this.#circlesAt
        .query({ minX: x - roomM, maxX: x + roomM, minZ: z - roomM, maxZ: z + roomM })
        .every((i) => Math.hypot(this.#circles[i].x - x, this.#circles[i].z - z) > this.#circles[i].r + roomM) &&
      !isCityPaved(this.world, x, z) &&
      !inSightWedge(this.#views, x, z, besideViewM) &&
      field.waterAt(x, z) === undefined
    );
  }

  /** Whether a house stands there, or close to it. */
  isBuilt([x, z]: Place): boolean {
    return this.#housesAt
      .query({ minX: x - builtM, maxX: x + builtM, minZ: z - builtM, maxZ: z + builtM })
      .some((i) => Math.hypot(this.houses[i].x - x, this.houses[i].z - z) < footprintRadius(this.houses[i]) + builtM);
  }
}

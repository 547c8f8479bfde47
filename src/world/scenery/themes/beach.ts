import type { Steps } from "../../../core/steps";
import type { Place } from "../../records";
import { layFlat } from "../placement/layFlat";
import { beforeWater, type Shore, shorelineOf, type Shoreline } from "../placement/shoreline";
import { isLevel } from "../placement/spots";
import { isInSight } from "../placement/sight";
import type { ThemeSite } from "./themeSite";

const fromRoadM = 8.6;
const steepest = 0.25;
/** Sand lies between these heights above the water. */
const sandM = [0.15, 6] as const;
const triesPerThing = 14;
/** Largest distance from the road to the water at which a beach is furnished: further away, umbrellas are dots. */
const farthestM = 160;
const looks = 3;
const sandBackM = 7;
const seenM = 2.2;
/** Height below which things lie on the sand as it slopes. Higher ones stand upright. */
const lyingM = 1.2;
/**
 * Width from which things need level sand. Upright ones stand as low as the lowest ground below them, so that no corner
 * hangs in the air.
 */
const wideM = 3;

/** Something on the sand, `backM` metres back from a place on the shore. */
export interface OnSand {
  name: string | undefined;
  shore: Shore | undefined;
  backM: number;
  /** Least height above the water. */
  dryM?: number;
  /** Radians that it is turned from facing the water. */
  turn?: number;
  scale?: number;
  aboveM?: number;
}

/** The sand between a section and the water. */
export class Beach {
  constructor(
    private readonly site: ThemeSite,
    readonly shoreline: Shoreline,
  ) {}

  static *of(site: ThemeSite): Steps<Beach | undefined> {
    const shoreline = yield* shorelineOf(site.placer);
    return shoreline && new Beach(site, shoreline);
  }

  /** Picks a random place in sight, rather near to the road. */
  pick(): Shore | undefined {
    const shore = this.shoreline.pickNear(farthestM, looks, this.site.draw);
    return shore && this.isInSight(shore) ? shore : undefined;
  }

  /**
   * Whether riders see something `tallM` high on the sand. Where the road runs high above, the edge of the land hides
   * it.
   */
  isInSight(shore: Shore, backM = sandBackM, tallM = seenM): boolean {
    return shore.roadM < farthestM && isInSight(this.site.placer, shore.atM, beforeWater(shore, backM), tallM);
  }

  /**
   * Looks for places around the first one that is found, or around `near`. Returns that middle, or undefined if nothing
   * was placed.
   */
  *gather(wanted: number, spreadM: number, take: (shore: Shore) => boolean, near?: Shore): Steps<Shore | undefined> {
    let middle = near;
    let placed = 0;
    for (let left = triesPerThing * wanted; placed < wanted && left > 0; left--) {
      const shore = middle ? this.along(middle, (2 * this.site.draw() - 1) * spreadM) : this.pick();
      if (shore && take(shore)) {
        placed++;
        middle ??= shore;
      }
      yield;
    }
    return placed > 0 ? middle : undefined;
  }

  /** The shore `alongM` metres further on; negative goes back. */
  along({ atM, side }: Shore, alongM: number): Shore | undefined {
    return this.shoreline.at(atM + alongM, side);
  }

  /** Whether there is sand, level and free, `backM` metres from the water. */
  isOpenSand(shore: Shore, backM: number, roomM = 1.5): boolean {
    const {
      world: { grid },
      groundAt,
    } = this.site.placer;
    const [x, z] = beforeWater(shore, backM);
    const aboveM = groundAt(x, z) - shore.levelM;
    return aboveM >= sandM[0] && aboveM <= sandM[1] && grid.slopeAt(x, z) <= steepest && this.#isEmpty([x, z], roomM);
  }

  /** Puts up things that belong together, each where there is room. Returns how many were placed. */
  put(...things: readonly OnSand[]): number {
    const { placer } = this.site;
    // Room is looked for first: things that stand close together take the same ground.
    const free = things.flatMap(({ name, shore, backM, dryM = 0.12, turn = 0, scale = 1, aboveM = -0.05 }) => {
      if (!name || !shore || !placer.shelf.has(name)) return [];
      // It may have to move up the beach, out of the reach of waves.
      const place = [0, 1, 2, 3, 4]
        .map((furtherM) => beforeWater(shore, backM + furtherM))
        .find((one) => placer.groundAt(...one) >= shore.levelM + dryM);
      return place &&
        this.#isEmpty(place, 0) &&
        (placer.shelf.size(name)!.x < wideM || isLevel(placer, ...place, placer.shelf.size(name)!.x / 2))
        ? [{ name, place, yaw: facingWater(shore) + turn, scale, aboveM }]
        : [];
    });
    for (const { name, place, yaw, scale, aboveM } of free) {
      const { x, y } = placer.shelf.size(name)!;
      if (y < lyingM) layFlat(placer, name, ...place, yaw, scale, aboveM);
      else placer.put(name, ...place, yaw, scale, aboveM, x < wideM ? undefined : placer.lowGround(...place, x / 2));
    }
    return free.length;
  }

  #isEmpty([x, z]: Place, roomM: number): boolean {
    const {
      placer,
      placer: {
        world: { grid },
      },
    } = this.site;
    return grid.dRoadAt(x, z) >= fromRoadM && !placer.ground.isInEvent(x, z) && !placer.ground.isTaken(x, z, roomM);
  }
}

export const facingWater = ({ outX, outZ }: Shore): number => Math.atan2(outX, outZ);

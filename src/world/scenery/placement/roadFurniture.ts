import type { Steps } from "../../../core/steps";
import type { WorldLayout, WorldSection } from "../../records";
import { type RoadsideThing, roadsideThings } from "../../road/section/roadsideThings";
import { arcDistance } from "../../routes/loopDistance";
import { streetEndM, villageStreetM } from "../../routes/villageReach";
import { postM, signpostM, signpostSites } from "../signposts/signpostSites";
import { routePlace } from "../../routes/routePlace";

/** Metres from the road's middle beyond which nothing of its own stands. */
const reachM = 14;
/** Metres by which barriers that begin in one section may reach into the next. */
const acrossM = 3;
/** Half the width of a signpost's post. */
const postHalfM = 0.07;

/** Where the road itself has posts, signs, walls and fences, around one section. */
export class RoadFurniture {
  readonly things: RoadsideThing[] = [];

  constructor(private readonly world: WorldLayout) {}

  /**
   * Lists what the road has in a section, also where its villages reach into the next ones, and where theirs reach into
   * it.
   */
  *take({ i, a, b, villages }: WorldSection, hasKmStones: boolean): Steps {
    const {
      world,
      world: {
        def,
        sections,
        route: { loop, length },
      },
    } = this;
    const reachOf = (village: number) => villageStreetM(def.villages[village]) + streetEndM;
    const beforeM = Math.max(
      acrossM,
      ...villages.map((village) => a - def.villages[village].at * length + reachOf(village)),
    );
    const afterM = Math.max(
      acrossM,
      ...villages.map((village) => def.villages[village].at * length + reachOf(village) - b),
    );
    const parts = [{ a, b, villages }];
    const before = sections.at(i > 0 || loop ? i - 1 : sections.length);
    if (before) parts.push({ a: before.b - beforeM, b: before.b, villages: before.villages });
    const after = sections.at(loop ? (i + 1) % sections.length : i + 1);
    if (after) parts.push({ a: after.a, b: after.a + afterM, villages: after.villages });
    for (const part of parts) this.things.push(...(yield* roadsideThings(world, part, hasKmStones)));
    for (const { at, side } of signpostSites(world)) {
      const post = side * (signpostM - postM);
      this.things.push({ a: at - postHalfM, b: at + postHalfM, left: post - postHalfM, right: post + postHalfM });
      // Room in front of the board, so that riders can read it.
      this.things.push({
        a: at - 1.5,
        b: at + 1.5,
        left: side * signpostM - 1.3,
        right: side * signpostM + 1.3,
        isKeptFree: true,
      });
    }
  }

  /**
   * Whether something of the road stands where something new would, which reaches `alongM` along the road and `acrossM`
   * across it to each side.
   */
  has(x: number, z: number, alongM: number, acrossM: number): boolean {
    const { route } = this.world;
    const place = routePlace(this.world, x, z);
    if (!place || Math.abs(place.lat) > reachM + acrossM) return false;
    const { d, lat } = place;
    return this.things.some(
      ({ a, b, left, right }) =>
        lat + acrossM > left &&
        lat - acrossM < right &&
        (route.loop ? arcDistance(d, a, b, route.length) : Math.max(a - d, d - b)) < alongM,
    );
  }
}

import { smoothStep } from "../../core/easing";
import { whole } from "../../core/steps";
import type { Side, Span, WorldLayout } from "../records";
import { markArchesAt } from "../routes/markPosts";
import { structureSpans } from "../scenery/landmarks/siting/roadStructures";
import { isInSpans } from "../routes/spans";
import { roadStyleFor } from "./roadStyles";
import { cityLift } from "./section/cityLift";
import { kerbProfile, roadsideHeight } from "./section/profiles";
import { guardRails } from "./section/roadside";
import { type RoadSection, roadSection } from "./section/roadSection";
import { startArches } from "./section/startArch";

/** How far the pavement rises above its usual height, for each metre of a stretch. */
interface Lift {
  left: Float32Array;
  right: Float32Array;
}

/**
 * Metres from the road's middle at which people run along a parapet, a guard rail or a tunnel's wall, or past the foot
 * of an arch.
 */
const besideWallM = 5.2;
/** Metres before a wall at which people turn in. */
const turnInM = 4;
/** Metres of road that are looked at in one go, in the frame in which somebody gets there. */
const stretchM = 48;

/** What people on foot have beside the main road: how much room, and which ground below them. */
export class Footway {
  /** Where something stands close to both sides of the road, besides bridges and tunnels. */
  readonly #narrows: readonly Span[];
  /** For each metre of a stretch, whether something stands there: 1 on the left, 2 on the right, 3 on both sides. */
  readonly #walls = new Map<number, Uint8Array>();
  readonly #lifts = new Map<number, Lift>();

  constructor(private readonly world: WorldLayout) {
    const { route } = world;
    const arches = [
      ...startArches({ route, from: 0, to: route.length, isLast: true }),
      ...markArchesAt(route),
      ...(route.loop ? [route.length] : []),
    ];
    this.#narrows = [...structureSpans(world), ...arches.map((at): Span => [at - 1, at + 1])];
  }

  /** Metres from the road's middle to where people can run at most; infinite where nothing stands beside the road. */
  roomAt(distanceM: number, side: Side): number {
    const d = this.world.route.wrap(distanceM);
    const i = Math.floor(d / stretchM);
    let walls = this.#walls.get(i);
    if (!walls) this.#walls.set(i, (walls = this.#wallsOf(this.#section(i))));
    return walls[Math.floor(d % stretchM)] & (side < 0 ? 1 : 2) ? besideWallM : Infinity;
  }

  /**
   * Height of the ground above the road's altitude. In a city, ask only where the road is built: its pavement takes
   * time to lay out.
   */
  heightAt(distanceM: number, lateralM: number): number {
    const { route, def } = this.world;
    const roadsideM = roadsideHeight(lateralM);
    const { face, back, top } = kerbProfile;
    if (!def.city || Math.abs(lateralM) <= face) return roadsideM;
    const d = route.wrap(distanceM);
    const i = Math.floor(d / stretchM);
    let lift = this.#lifts.get(i);
    if (!lift) this.#lifts.set(i, (lift = liftOf(this.#section(i))));
    const liftM = (lateralM < 0 ? lift.left : lift.right)[Math.floor(d % stretchM)];
    return roadsideM + smoothStep(face, back, Math.abs(lateralM)) * (top + liftM - roadsideM);
  }

  #section(i: number): RoadSection {
    const {
      world,
      world: { def, route, theme },
    } = this;
    const from = i * stretchM;
    const isCity = def.city !== undefined;
    return roadSection({
      world,
      from,
      to: Math.min(route.length, from + stretchM),
      isCity,
      style: roadStyleFor(theme.id, isCity),
    });
  }

  #wallsOf(section: RoadSection): Uint8Array {
    const { from, bridges, tunnels } = section;
    const both = [...bridges, ...tunnels, ...this.#narrows];
    const rails = guardRails(section);
    const isRailed = (d: number, side: Side) =>
      rails.some((rail) => rail.side === side && rail.a - turnInM <= d && d <= rail.b + turnInM);
    return Uint8Array.from({ length: stretchM }, (_, m) =>
      isInSpans(both, from + m, turnInM) ? 3 : (isRailed(from + m, -1) ? 1 : 0) + (isRailed(from + m, 1) ? 2 : 0),
    );
  }
}

function liftOf(section: RoadSection): Lift {
  const liftAt = whole(cityLift(section));
  const along = (side: Side) => Float32Array.from({ length: stretchM }, (_, m) => liftAt(section.from + m, side));
  return { left: along(-1), right: along(1) };
}

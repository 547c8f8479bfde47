import { smoothStep } from "../../core/easing";
import { whole } from "../../core/steps";
import type { Side, Span, WorldLayout } from "../records";
import { markArchesAt } from "../routes/markPosts";
import { structureSpans } from "../scenery/landmarks/siting/roadStructures";
import { roadStyleFor } from "./roadStyles";
import { type CityLift, cityLift } from "./section/cityLift";
import { kerbProfile, roadsideHeight } from "./section/profiles";
import { guardRails } from "./section/roadside";
import { roadSection } from "./section/roadSection";
import { isInSpans } from "./section/spans";
import { startArches } from "./section/startArch";

interface Stretch {
  /** For each metre of it, whether something stands there: 1 on the left, 2 on the right, 3 on both sides. */
  walled: Uint8Array;
  lift: CityLift | undefined;
}

/** From the road's middle to whoever runs along a parapet, a guard rail or a tunnel's wall, or past the foot of an arch. */
const besideWallM = 5.2;
/** People turn in before they reach a wall. */
const turnInM = 4;
/** Looked at in one go, in the frame in which somebody gets there. */
const stretchM = 48;

/** What people on foot have beside the main road: how much room, and which ground below them. */
export class Footway {
  /** Where something stands close to both sides of the road, besides bridges and tunnels. */
  readonly #narrows: readonly Span[];
  readonly #stretches = new Map<number, Stretch>();

  constructor(private readonly world: WorldLayout) {
    const { route } = world;
    const arches = [...startArches({ route, from: 0, to: route.length, isLast: true }), ...markArchesAt(route), ...route.loop ? [route.length] : []];
    this.#narrows = [...structureSpans(world), ...arches.map((at): Span => [at - 1, at + 1])];
  }

  /** From the road's middle; infinite where nothing stands beside the road. */
  roomAt(distanceM: number, side: Side): number {
    const d = this.world.route.wrap(distanceM);
    return this.#stretchAt(d).walled[Math.floor(d % stretchM)] & (side < 0 ? 1 : 2) ? besideWallM : Infinity;
  }

  /** Above the road's altitude. */
  heightAt(distanceM: number, lateralM: number): number {
    const d = this.world.route.wrap(distanceM);
    const { lift } = this.#stretchAt(d);
    const roadsideM = roadsideHeight(lateralM);
    if (!lift) return roadsideM;
    const { face, back, top } = kerbProfile;
    const onKerb = smoothStep(face, back, Math.abs(lateralM));
    return roadsideM + onKerb * (top + lift(d, lateralM < 0 ? -1 : 1) - roadsideM);
  }

  #stretchAt(d: number): Stretch {
    const i = Math.floor(d / stretchM);
    let stretch = this.#stretches.get(i);
    if (!stretch) this.#stretches.set(i, stretch = this.#look(i * stretchM));
    return stretch;
  }

  #look(from: number): Stretch {
    const { world, world: { def, route, theme } } = this;
    const isCity = def.city !== undefined;
    const section = roadSection({ world, from, to: Math.min(route.length, from + stretchM), isCity, style: roadStyleFor(theme.id, isCity) });
    const walls = [...section.bridges, ...section.tunnels, ...this.#narrows];
    const rails = guardRails(section);
    const isRailed = (d: number, side: Side) => rails.some((rail) => rail.side === side && rail.a - turnInM <= d && d <= rail.b + turnInM);
    return {
      walled: Uint8Array.from({ length: stretchM }, (_, m) => isInSpans(walls, from + m, turnInM) ? 3 : (isRailed(from + m, -1) ? 1 : 0) + (isRailed(from + m, 1) ? 2 : 0)),
      lift: isCity ? whole(cityLift(section)) : undefined,
    };
  }
}

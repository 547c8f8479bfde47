import type { JunctionLink, RouteFork, RoutePath, RoutePoint, Side, Span, WorldLayout } from "../../records";
import type { RoadStyle } from "../roadStyles";
import { isInSpans } from "../../routes/spans";
import { type SectionStart, sectionStart } from "./extrude";

/** What all builders of one section work with. Distances count along its own route: the main one, or that of a link. */
export interface RoadSection {
  world: WorldLayout;
  route: RoutePath;
  from: number;
  to: number;
  /** Whether the route ends with this section. */
  isLast: boolean;
  link?: JunctionLink;
  isCity: boolean;
  style: RoadStyle;
  start: SectionStart;
  /** Forks of the main road; none for a link. */
  forks: readonly RouteFork[];
  /** Bridges and tunnels that touch the section or the 20 m before and behind it. */
  bridges: readonly Span[];
  tunnels: readonly Span[];
}

export type SectionPlan = Pick<RoadSection, "world" | "from" | "to" | "link" | "isCity" | "style">;

export function roadSection({ world, from, to, link, isCity, style }: SectionPlan): RoadSection {
  const route = link?.route ?? world.route;
  return {
    world,
    route,
    from,
    to,
    link,
    isCity,
    style,
    isLast: to >= route.length - 1e-6,
    start: sectionStart(route, from),
    forks: link ? [] : world.forks,
    bridges: link ? [] : world.bridges.spansIn(from - 20, to + 20),
    tunnels: route.tunnels.filter(([a, b]) => b >= from - 20 && a <= to + 20),
  };
}

/** Whether a route distance belongs to the section. Each belongs to one section only. */
export function isInSection({ from, to, isLast }: Pick<RoadSection, "from" | "to" | "isLast">, d: number): boolean {
  return from <= d && (d < to || (isLast && d <= to));
}

/** Whether the road's edge is open there: at a fork, or where a link runs on the main road. */
export function isOpen({ forks, link }: Pick<RoadSection, "forks" | "link">, d: number, side: Side): boolean {
  if (link) return d < link.exitM || d > link.joinFromM;
  return forks.some((fork) => fork.side === side && fork.a <= d && d <= fork.b);
}

export function isBridge({ bridges }: Pick<RoadSection, "bridges">, d: number, marginM: number): boolean {
  return isInSpans(bridges, d, marginM);
}

const behind: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
const ahead: RoutePoint = { ...behind };

/** Curvature of the road in radians per metre, positive where it turns right. */
export function bendAt(route: RoutePath, d: number): number {
  route.pointAt(d - 12, behind);
  route.pointAt(d + 12, ahead);
  return (behind.dirX * ahead.dirZ - behind.dirZ * ahead.dirX) / 24;
}

/** Where the road's edge is open, on either side. */
export function forkSpans({ forks }: Pick<RoadSection, "forks">): Span[] {
  return forks.map(({ a, b }) => [a, b]);
}

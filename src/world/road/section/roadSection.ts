import type { JunctionLink, RouteFork, RoutePath, RoutePoint, Side, Span, WorldLayout } from "../../records";
import type { RoadStyle } from "../roadStyles";
import { isInSpans } from "../../routes/spans";
import { type SectionStart, sectionStart } from "./extrude";

/** What all builders of one section go by. Distances count along its own route: the main one, or that of a link. */
export interface RoadSection {
  world: WorldLayout;
  route: RoutePath;
  from: number;
  to: number;
  /** The route ends here. */
  isLast: boolean;
  link?: JunctionLink;
  isCity: boolean;
  /** Whose lines and shoulders the road has. */
  style: RoadStyle;
  start: SectionStart;
  /** None beside a link. */
  forks: readonly RouteFork[];
  /** Those that touch the section or its next 20 m. */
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

/** Each place along the route belongs to one section. */
export function isInSection({ from, to, isLast }: Pick<RoadSection, "from" | "to" | "isLast">, d: number): boolean {
  return from <= d && (d < to || (isLast && d <= to));
}

/** The road's edge is open there: a fork, or the main road which the link still shares. */
export function isOpen({ forks, link }: Pick<RoadSection, "forks" | "link">, d: number, side: Side): boolean {
  if (link) return d < link.exitM || d > link.joinFromM;
  return forks.some((fork) => fork.side === side && fork.a <= d && d <= fork.b);
}

export function isBridge({ bridges }: Pick<RoadSection, "bridges">, d: number, marginM: number): boolean {
  return isInSpans(bridges, d, marginM);
}

const behind: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
const ahead: RoutePoint = { ...behind };

/** In radians per metre, positive where the road turns right. */
export function bendAt(route: RoutePath, d: number): number {
  route.pointAt(d - 12, behind);
  route.pointAt(d + 12, ahead);
  return (behind.dirX * ahead.dirZ - behind.dirZ * ahead.dirX) / 24;
}

/** Where the road's edge is open, on either side. */
export function forkSpans({ forks }: Pick<RoadSection, "forks">): Span[] {
  return forks.map(({ a, b }) => [a, b]);
}

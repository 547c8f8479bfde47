import type { Steps } from "../../../core/steps";
import type { Side } from "../../records";
import { loopDistance } from "../../routes/loopDistance";
import { placedCitySites } from "../citySites";
import { fitLink } from "./fitLink";
import type { LinkLand, LinkPoint } from "./linkLand";
import type { LinkCandidate, LinkShape } from "./linkLine";
import { totalAscent } from "./linkProfile";
import { type LoopForm, loopShape } from "./linkShapes";
import { isOffSea, type LinkSpan, spanFits } from "./linkSpans";
import { nearLinkRoute } from "./nearLink";

const loopForms: readonly LoopForm[] = [
  { r: 160, ang: 100, hh: 700 },
  { r: 200, ang: 125, hh: 900 },
  { r: 160, ang: 95, hh: 1200 },
  { r: 130, ang: 80, hh: 500 },
];
const oppositeForms: readonly LoopForm[] = [
  { r: 55, ang: 95, hh: 700 },
  { r: 55, ang: 110, hh: 1000 },
  { r: 65, ang: 90, hh: 500 },
];
const spanLengths = [400, 600, 850, 1150, 1500, 1900, 2400];
const shortestM = 1500;
const longestM = 6000;
/**
 * What makes a climb: the least height of the land in its middle above its higher end, and the least that riders climb
 * in all.
 */
const hillM = 70;
const climbM = 50;
const mostClimbShapes = 10;
const mostCandidates = 40;

interface LoopSpan extends LinkSpan {
  side: Side;
}

interface LoopSearch {
  kind: "loop" | "climb";
  forms: readonly LoopForm[];
  mostFits: number;
  /**
   * Candidates on one side of the road are tried only once if both their starts and their ends are nearer to each other
   * than this.
   */
  apartM: number;
}

/** Finds a detour. With the kind `climb` it leads over a hill. */
export function* findLoop(
  land: LinkLand,
  links: readonly LinkCandidate[],
  kind: "loop" | "climb",
): Steps<LinkCandidate | undefined> {
  const {
    points,
    spacingM,
    route: { length, ds },
  } = land;
  const ends = links.flatMap(({ k, j }) => [k * ds, j * ds]);
  /** Distance from each point to the nearest end of another link. */
  const roomM = points.map(({ at }) => Math.min(length, ...ends.map((end) => loopDistance(at, end, length))));
  const score = ({ from, to, side }: LoopSpan) => {
    const room = Math.min(roomM[Math.round(from.at / spacingM)], roomM[Math.round(to.at / spacingM)]);
    return Math.abs(to.at - from.at - 1200) / 1500 + (side > 0 ? 0.35 : 0) - (Math.min(room, 6000) / 6000) * 0.6;
  };
  const scored: { span: LoopSpan; score: number }[] = [];
  for (const from of points) {
    for (const span of spansFrom(land, from, [-1, 1]))
      if (spanFits(land, links, span)) scored.push({ span, score: score(span) });
    yield;
  }
  const spans = scored.sort(
    (a, b) =>
      a.score - b.score || a.span.from.at - b.span.from.at || a.span.to.at - b.span.to.at || a.span.side - b.span.side,
  );
  return yield* search(
    land,
    links,
    spans.map(({ span }) => span),
    { kind, forms: loopForms, mostFits: kind === "climb" ? 5 : 24, apartM: 300 },
  );
}

/** Finds a detour that leaves across the road from another link, so that riders can choose among three ways. */
export function* findOppositeLoop(land: LinkLand, links: readonly LinkCandidate[]): Steps<LinkCandidate | undefined> {
  const {
    points,
    spacingM,
    route: { ds },
  } = land;
  const spans = links.flatMap(({ k, side }) =>
    [110, 130, 150].flatMap((beforeM) => {
      const from = points[Math.round((k * ds - beforeM) / spacingM)] as LinkPoint | undefined;
      return from ? spansFrom(land, from, [side > 0 ? -1 : 1]) : [];
    }),
  );
  return yield* search(
    land,
    links,
    spans.filter((span) => spanFits(land, links, span)),
    { kind: "loop", forms: oppositeForms, mostFits: 12, apartM: 0 },
  );
}

function spansFrom(land: LinkLand, from: LinkPoint, sides: readonly Side[]): LoopSpan[] {
  if (!from.isUsable) return [];
  const i = Math.round(from.at / land.spacingM);
  return spanLengths.flatMap((lengthM) => {
    const to = land.points[i + Math.round(lengthM / land.spacingM)] as LinkPoint | undefined;
    if (!to?.isUsable || Math.abs(to.alt - from.alt) > 40 || Math.hypot(to.x - from.x, to.z - from.z) < 250) return [];
    return sides
      .filter((side) => isOffSea(land, from, side) && isOffSea(land, to, side))
      .map((side) => ({ from, to, side }));
  });
}

function* search(
  land: LinkLand,
  links: readonly LinkCandidate[],
  spans: readonly LoopSpan[],
  { kind, forms, mostFits, apartM }: LoopSearch,
): Steps<LinkCandidate | undefined> {
  const { route, field } = land;
  const tried: LoopSpan[] = [];
  let fits = 0;
  let climbShapes = 0;
  for (const span of spans) {
    const { from, to, side } = span;
    const isNear = (a: LinkPoint, b: LinkPoint) => Math.abs(a.at - b.at) < apartM;
    if (tried.some((other) => other.side === side && isNear(other.from, from) && isNear(other.to, to))) continue;
    if (tried.push(span) > mostCandidates) return undefined;
    const [k, j] = [from, to].map(({ at }) => Math.round(at / route.ds));
    for (const form of forms) {
      yield;
      const shape = loopShape(route, k, j, side, form, route.ds);
      if (shape.len < shortestM || shape.len > longestM || !isLineFree(land, links, shape)) continue;
      if (kind === "climb") {
        if (++climbShapes > mostClimbShapes) return undefined;
        const middle = shape.xs.length >> 1;
        if (field.heightAt(shape.xs[middle], shape.zs[middle]) < Math.max(from.alt, to.alt) + hillM) continue;
      }
      if (++fits > mostFits) return undefined;
      const link = fitLink(land, k, j, shape, { kind, avoid: links, budgetM: longestM });
      if (link?.side === side && link.sideB === side && (kind === "loop" || totalAscent(link.alts) >= climbM))
        return link;
    }
  }
  return undefined;
}

/** Takes a quick look at every 40 m of a line: whether nothing is in the way, and all other roads are well away. */
export function isLineFree(
  { def, route, index, field, keepOuts }: LinkLand,
  links: readonly LinkCandidate[],
  { xs, zs, len }: LinkShape,
): boolean {
  const last = xs.length - 1;
  const sites = placedCitySites({ def, route });
  for (let i = 0; i <= last; i += Math.max(1, Math.round((40 * last) / len))) {
    const [x, z, alongM] = [xs[i], zs[i], (i * len) / last];
    const isAtEnd = Math.min(alongM, len - alongM) <= 360;
    if (
      keepOuts.isBlocked(x, z) ||
      (!isAtEnd && index.nearest(x, z, 60)) ||
      links.some((link) => nearLinkRoute(link, x, z))
    )
      return false;
    if (sites.some((site) => Math.hypot(site.x - x, site.z - z) < Math.max(site.r + 40, 450))) return false;
    if (def.coast && field.waterAt(x, z) !== undefined) return false;
  }
  return true;
}

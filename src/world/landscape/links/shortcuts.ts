import type { Steps } from "../../../core/steps";
import { fitLink } from "./fitLink";
import type { LinkLand, LinkPoint } from "./linkLand";
import type { LinkCandidate, LinkShape } from "./linkLine";
import { type ShortcutForm, shortcutShape } from "./linkShapes";

export const shortcutForms: readonly ShortcutForm[] = [
  { r: 220, turn: 1, h: 0.4 },
  { r: 220, turn: 0.6, h: 0.4 },
  { r: 400, turn: 1, h: 0.35 },
  { r: 150, turn: 1, h: 0.5 },
  { r: 300, turn: 0.4, h: 0.5 },
  { r: 220, turn: 1, h: 0.25 },
];

const longM = 60_000;
const mostPairs = 200;
const longestShare = 0.7;
const shortestShare = 0.4;

export interface ShortcutPair {
  from: LinkPoint;
  to: LinkPoint;
  score: number;
}

/** How long a lap over a shortcut should be, as a share of the main lap: at least, at most, and at best. */
export interface WantedShare {
  least: number;
  most: number;
  target: number;
}

/**
 * Finds ends for possible shortcuts, the most promising first. Looks at every `step`th point; `fits` may turn a pair
 * down.
 */
export function* shortcutPairs(
  { def, route, field, points, spacingM }: LinkLand,
  { least, most, target }: WantedShare,
  step = 1,
  fits?: (share: number, from: LinkPoint, to: LinkPoint) => boolean,
): Steps<ShortcutPair[]> {
  const { length } = route;
  const pairs: ShortcutPair[] = [];
  const apart = step * Math.ceil(((1 - most) * length) / spacingM / step);
  // Long routes have half a million pairs. These lists let most of them fall out before anybody looks at their points.
  const xs = Float64Array.from(points, ({ x, isUsable }) => (isUsable ? x : NaN));
  const zs = Float64Array.from(points, ({ z }) => z);
  for (let i = 0; i < points.length; i += step) {
    const from = points[i];
    if (!from.isUsable) continue;
    for (let j = i + apart; j < points.length; j += step) {
      const dx = xs[j] - xs[i];
      const dz = zs[j] - zs[i];
      const chord = Math.sqrt(dx * dx + dz * dz);
      const share = (length - (j - i) * spacingM + 1.3 * chord) / length;
      // The chord of an unusable point is NaN and fails this test.
      if (!(chord >= 150 && chord <= 0.3 * length && share >= least && share <= most)) continue;
      const to = points[j];
      if (Math.abs(to.alt - from.alt) / (1.3 * chord) > 0.04 || (fits && !fits(share, from, to))) continue;
      if (def.city && [0.25, 0.5, 0.75].some((part) => field.riverClear(from.x + part * dx, from.z + part * dz) < 40))
        continue;
      const aligned = (from.dirX * dx + from.dirZ * dz + to.dirX * dx + to.dirZ * dz) / chord;
      pairs.push({ from, to, score: Math.abs(share - target) * 3 + (chord / length) * 1.5 + (2 - aligned) * 0.1 });
    }
    yield;
  }
  return pairs.sort((a, b) => a.score - b.score || a.from.at - b.from.at || a.to.at - b.to.at);
}

/** Finds the shortcuts of a route. Long routes get two where both find room; otherwise there is one at most. */
export function* findShortcuts(land: LinkLand): Steps<LinkCandidate[]> {
  const { length, ds } = land.route;
  const pairs = yield* shortcutPairs(land, {
    least: 0.55 - 0.13,
    most: 0.55 + 0.13,
    target: length >= longM ? 0.66 : 0.55,
  });
  if (length >= longM) {
    const first = yield* findShortcut(land, pairs, 0, 0.6 * length, []);
    const second = first && (yield* findShortcut(land, pairs, first.j * ds + 300, length, [first]));
    if (second) return [first, second];
  }
  const only = yield* findShortcut(land, pairs, 0, length, []);
  return only ? [only] : [];
}

function* findShortcut(
  land: LinkLand,
  pairs: readonly ShortcutPair[],
  fromM: number,
  toM: number,
  avoid: readonly LinkCandidate[],
): Steps<LinkCandidate | undefined> {
  const { route, spacingM } = land;
  const tried: ShortcutPair[] = [];
  let count = 0;
  for (const pair of pairs) {
    const { from, to } = pair;
    const isNear = (a: LinkPoint, b: LinkPoint) => Math.abs(a.at - b.at) <= spacingM;
    if (from.at < fromM || to.at > toM || tried.some((other) => isNear(other.from, from) && isNear(other.to, to)))
      continue;
    if (++count > mostPairs) return undefined;
    const [k, j] = [from, to].map(({ at }) => Math.round(at / route.ds));
    const budgetM = longestShare * route.length - keptM(land, k, j);
    if (budgetM <= 0) continue;
    for (const form of shortcutForms) {
      yield;
      const link = tryShortcut(land, k, j, form, avoid, budgetM);
      const share = link && lapShare(land, link);
      if (share && share >= shortestShare && share <= longestShare) return link;
    }
    tried.push(pair);
  }
  return undefined;
}

function tryShortcut(
  land: LinkLand,
  k: number,
  j: number,
  form: ShortcutForm,
  avoid: readonly LinkCandidate[],
  budgetM: number,
) {
  const shape = draftShortcut(land, k, j, form);
  return shape && fitLink(land, k, j, shape, { kind: "short", avoid, budgetM });
}

/**
 * Draws the line of a shortcut, unless a rough sketch of it already leads deep into something. Most do, where there are
 * many lakes.
 */
export function draftShortcut(
  { route, keepOuts }: LinkLand,
  k: number,
  j: number,
  form: ShortcutForm,
): LinkShape | undefined {
  const { xs, zs } = shortcutShape(route, k, j, form, 40);
  return xs.some((x, i) => keepOuts.isBlocked(x, zs[i], -15)) ? undefined : shortcutShape(route, k, j, form, route.ds);
}

/** Metres of the main road that are left in a lap over a link from sample `k` to `j`. */
export function keptM({ route }: LinkLand, k: number, j: number): number {
  return (k + route.count - j) * route.ds;
}

/** Length of a lap over this link, as a share of the main lap. */
export function lapShare(land: LinkLand, { k, j, xs }: LinkCandidate): number {
  return (keptM(land, k, j) + (xs.length - 1) * land.route.ds) / land.route.length;
}

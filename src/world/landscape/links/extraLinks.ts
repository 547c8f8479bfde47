import type { Steps } from "../../../core/steps";
import { fitLink } from "./fitLink";
import type { LinkLand } from "./linkLand";
import type { LinkCandidate } from "./linkLine";
import { spanFits } from "./linkSpans";
import { findLoop, findOppositeLoop, isLineFree } from "./loops";
import { draftShortcut, keptM, lapShare, shortcutForms, type ShortcutPair, shortcutPairs } from "./shortcuts";

const mostLinks = 5;
const mostPairs = 30;
const longestShare = 0.8;

/** Adds detours, a climb and one more shortcut to the shortcuts of a route, as far as they find room. */
export function* findExtraLinks(land: LinkLand, shortcuts: readonly LinkCandidate[]): Steps<LinkCandidate[]> {
  const links = [...shortcuts];
  const add = function* (
    find: (land: LinkLand, links: readonly LinkCandidate[]) => Steps<LinkCandidate | undefined>,
  ): Steps<boolean> {
    const link = links.length < mostLinks ? yield* find(land, links) : undefined;
    if (link) links.push(link);
    return link !== undefined;
  };
  const addLoop = () => add((...found) => findLoop(...found, "loop"));
  const addClimb = () => add((...found) => findLoop(...found, "climb"));
  yield* add(findOppositeLoop);
  const hasHills = yield* addClimb();
  yield* add(findExtraShortcut);
  while ((yield* addLoop()) || (hasHills && (yield* addClimb())));
  return links;
}

/** Finds one more shortcut, which saves clearly more or less than those there are. */
function* findExtraShortcut(land: LinkLand, links: readonly LinkCandidate[]): Steps<LinkCandidate | undefined> {
  const { route } = land;
  const shares = links.filter(({ kind }) => kind === "short").map((link) => lapShare(land, link));
  const isOther = (share: number, byShare: number) => shares.every((other) => Math.abs(other - share) >= byShare);
  const target = shares.every((share) => share < 0.6) ? 0.74 : 0.4;
  const pairs = yield* shortcutPairs(
    land,
    { least: 0.32, most: 0.78, target },
    2,
    (share, from, to) => isOther(share, 0.13) && spanFits(land, links, { from, to, side: 0 }),
  );

  const tried: ShortcutPair[] = [];
  for (const pair of pairs) {
    const { from, to } = pair;
    if (tried.some((other) => Math.abs(other.from.at - from.at) <= 200 && Math.abs(other.to.at - to.at) <= 200))
      continue;
    if (tried.push(pair) > mostPairs) return undefined;
    const [k, j] = [from, to].map(({ at }) => Math.round(at / route.ds));
    const budgetM = longestShare * route.length - keptM(land, k, j);
    for (const form of shortcutForms) {
      yield;
      const shape = draftShortcut(land, k, j, form);
      if (!shape || shape.len > budgetM || !isLineFree(land, links, shape)) continue;
      const link = fitLink(land, k, j, shape, { kind: "short", avoid: links, budgetM });
      const share = link && lapShare(land, link);
      if (share && share >= 0.3 && share <= longestShare && isOther(share, 0.1)) return link;
    }
  }
  return undefined;
}

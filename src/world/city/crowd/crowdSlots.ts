import type { CrowdFigure } from "./records";

/** What one of the animated people wears, as long as the crowd lives. */
export interface SlotLook {
  c: number;
  coat: boolean;
  wave: boolean;
}

/**
 * Lead in metres of people who are animated: they stay so this much beyond the limit, and until somebody else is nearer
 * by more than this.
 */
const keptM = 10;

export function slotLooks(count: number, shirts: readonly number[]): SlotLook[] {
  return Array.from({ length: count }, (_, n) => ({
    c: shirts[n % shirts.length],
    coat: (7 * n) % 20 < 7,
    wave: n % 9 === 4,
  }));
}

const lookScore = (look: SlotLook, { c, coat, wave }: CrowdFigure): number =>
  (look.c === c ? 4 : 0) + (look.coat === coat ? 2 : 0) + (look.wave === wave ? 1 : 0);

const waiting: { figure: CrowdFigure; away: number }[] = [];

/**
 * Gives free places among the animated people to those nearest the camera. Each of them gets the free place whose
 * clothes are most like their own. `owners` changes in place; when no place is free, at most one changes hands.
 */
export function assignCrowdSlots(
  figures: readonly CrowdFigure[],
  looks: readonly SlotLook[],
  owners: (CrowdFigure | undefined)[],
  x: number,
  z: number,
  nearM: number,
): void {
  const awayOf = (figure: CrowdFigure) => (figure.x - x) * (figure.x - x) + (figure.z - z) * (figure.z - z);
  const kept = (nearM + keptM) * (nearM + keptM);
  let free = 0;
  for (let slot = 0; slot < owners.length; slot++) {
    const owner = owners[slot];
    if (owner && awayOf(owner) > kept) {
      owner.slot = -1;
      owners[slot] = undefined;
    }
    if (!owners[slot]) free++;
  }
  if (free === 0) {
    giveToNearest(figures, looks, owners, awayOf, nearM);
    return;
  }
  waiting.length = 0;
  for (const figure of figures) {
    if (figure.slot >= 0) continue;
    const away = awayOf(figure);
    if (away <= nearM * nearM) waiting.push({ figure, away });
  }
  if (waiting.length > 1) waiting.sort((a, b) => a.away - b.away);
  for (let i = 0; i < waiting.length && free > 0; i++, free--) {
    const { figure } = waiting[i];
    let best = -1;
    let score = -1;
    for (let slot = 0; slot < owners.length && score < 7; slot++) {
      if (owners[slot]) continue;
      const own = lookScore(looks[slot], figure);
      if (own > score) [best, score] = [slot, own];
    }
    owners[best] = figure;
    figure.slot = best;
  }
}

/**
 * Lets the nearest person who waits take the place of somebody in the distance, once all places are taken: a plain form
 * would be noticed beside the road.
 */
function giveToNearest(
  figures: readonly CrowdFigure[],
  looks: readonly SlotLook[],
  owners: (CrowdFigure | undefined)[],
  awayOf: (figure: CrowdFigure) => number,
  nearM: number,
): void {
  let nearest: CrowdFigure | undefined;
  let away = nearM * nearM;
  for (const figure of figures) {
    if (figure.slot >= 0) continue;
    const own = awayOf(figure);
    if (own < away) [nearest, away] = [figure, own];
  }
  if (!nearest) return;
  const least = (Math.sqrt(away) + keptM) ** 2;
  let best = -1;
  let score = -1;
  for (let slot = 0; slot < owners.length; slot++) {
    const ownerAway = awayOf(owners[slot]!);
    // Prefers owners who are far away, and among those somebody dressed alike.
    const own = ownerAway > least ? Math.sqrt(ownerAway) / keptM + lookScore(looks[slot], nearest) : -1;
    if (own > score) [best, score] = [slot, own];
  }
  if (best < 0) return;
  owners[best]!.slot = -1;
  owners[best] = nearest;
  nearest.slot = best;
}

import { clamp } from "../../core/numbers";

export interface GroupMember {
  lateralM: number;
  /** Distance behind the head of the group. */
  backM: number;
  speedMs: number;
  /** Phase of the wobble: no two sway alike. */
  phase: number;
}

/**
 * Makes up the next oncoming group: a single rider, two side by side, a line, or two pairs. `paces` are those of all
 * cyclists who are free to come.
 */
export function oncomingGroup(paces: readonly number[], random: () => number): GroupMember[] {
  const size = Math.min(paces.length, groupSize(random()));
  const speedMs = (6 + 5 * random()) * Math.min(...paces.slice(0, size));
  const inPairs = size === 4 || (size === 2 && random() < 0.5);
  const middleM = -2 - random();
  return Array.from({ length: size }, (_, i) => {
    const [lateralM, backM] = inPairs ? besideNext(i, random) : inLine(i, middleM, random);
    return { lateralM: clamp(lateralM, -3.5, -1.5), backM, speedMs, phase: 6.28 * random() };
  });
}

function groupSize(draw: number): number {
  if (draw < 0.5) return 1;
  if (draw < 0.76) return 2;
  return draw < 0.9 ? 3 : 4;
}

function besideNext(i: number, random: () => number): [lateralM: number, backM: number] {
  const rowM = Math.floor(i / 2) * (2.3 + 0.6 * random());
  return i % 2 === 0 ? [-1.8, rowM] : [-3, rowM + 0.3 + 0.5 * random()];
}

function inLine(i: number, middleM: number, random: () => number): [lateralM: number, backM: number] {
  const lateralM = middleM + (random() - 0.5) * 0.5;
  return [lateralM, i * (2.2 + 1.3 * random())];
}

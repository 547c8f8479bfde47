export interface Chance {
  /** 0 up to, but not including, 1. */
  (): number;
  between(from: number, to: number): number;
  pick<T>(list: readonly T[]): T;
  sign(): 1 | -1;
}

/** The same draws on every machine and in every run. A model's simple form, `NAME_low`, draws like the full one. */
export function chance(name: string): Chance {
  let state = textHash(name.replace(/_low$/, ""));
  const draw = () => {
    state = state + 0x6d2b79f5 >>> 0;
    let mixed = Math.imul(state ^ state >>> 15, state | 1);
    mixed ^= mixed + Math.imul(mixed ^ mixed >>> 7, mixed | 61);
    return ((mixed ^ mixed >>> 14) >>> 0) / 2 ** 32;
  };
  return Object.assign(draw, {
    between: (from: number, to: number) => from + (to - from) * draw(),
    pick: <T>(list: readonly T[]) => list[Math.floor(draw() * list.length)],
    sign: () => draw() < 0.5 ? -1 as const : 1 as const,
  });
}

function textHash(text: string): number {
  let hash = 2166136261;
  for (const character of text) hash = Math.imul(hash ^ character.codePointAt(0)!, 16777619);
  return hash >>> 0;
}

import type { Color } from "three";

/**
 * Which photo lies over a prop's colour. `light` marks panes with a light behind them, which have none. The numbers are
 * stored in vertices.
 */
export const surfaceKinds = {
  none: 0,
  putz: 1,
  ziegel: 2,
  schiefer: 3,
  holz: 4,
  rinde: 5,
  beton: 6,
  fels: 7,
  stein: 8,
  light: 9,
} as const;
export type SurfaceKind = (typeof surfaceKinds)[keyof typeof surfaceKinds];

/** The first match counts: dach_grau is slate, and holz_tot is bark. */
const patterns: readonly [RegExp, keyof typeof surfaceKinds][] = [
  [
    /schnee|snow|glas|fenster|scheibe|metall|messing|gold|kupfer|stahl|blech|lack|reifen|felge|lamp|leaves|needle|laub|bluete|frucht|blumen/i,
    "none",
  ],
  [/schiefer|schindel|dach_teer|dach_grau/i, "schiefer"],
  [/dach|ziegel|roof/i, "ziegel"],
  [/putz|plaster/i, "putz"],
  [/rinde|bark|rebstamm|holz_tot|trunk|stamm/i, "rinde"],
  [/holz|balken|scheune|plank|wood|tuer|laden_|pfahl|beute_/i, "holz"],
  [/beton|concrete|fundament/i, "beton"],
  [/^stone|strata|rock|cap_dark|^moss/i, "fels"],
  [/stein|mauer|turm/i, "stein"],
];

export function surfaceKindOf(materialName: string): SurfaceKind {
  const [, kind] = patterns.find(([pattern]) => pattern.test(materialName)) ?? [undefined, "none" as const];
  return surfaceKinds[kind];
}

export function isLeafName(materialName: string): boolean {
  return /leaf|leaves|foliage|green|grass|bush|needle/i.test(materialName);
}

export function isGreen({ r, g, b }: Pick<Color, "r" | "g" | "b">): boolean {
  return g > 1.05 * r && g > 1.05 * b;
}

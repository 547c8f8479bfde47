import { hash01 } from "../../kit/numbers";

/** Lengths are metres. Depth is measured downwards from the road. */
export interface RoadsidePine {
  x: number;
  depth: number;
  height: number;
  kind: number;
  isKnocked: boolean;
}

/** Empty places are null. Behind the road they stand closer than before it. */
export interface RoadsidePines {
  uphill: readonly (RoadsidePine | null)[];
  downhill: readonly (RoadsidePine | null)[];
}

/** From one place to the next. They begin before the start and go on behind the summit. */
export const uphillM = 4;
export const downhillM = 3;
export const beyondM = 60;

const row = (length: number, everyM: number, plant: (s: number) => RoadsidePine | null) =>
  Array.from({ length: Math.ceil((length + 2 * beyondM) / everyM) }, (_, i) => plant(i * everyM - beyondM));

/** The same for every run: who rides often knows them. */
export function plantPines(length: number): RoadsidePines {
  return {
    uphill: row(length, uphillM, (s) =>
      hash01(0.37 * s + 11) < 0.55
        ? null
        : {
            x: s + 3 * hash01(1.9 * s),
            depth: -0.15 - 0.4 * hash01(4.1 * s),
            height: 1.7 + 1.7 * hash01(2.7 * s),
            kind: Math.floor(4 * hash01(7.3 * s)),
            isKnocked: false,
          },
    ),
    downhill: row(length, downhillM, (s) => {
      const depth = 2 + 5 * hash01(3.1 * s);
      return hash01(0.53 * s + 5) < 0.5
        ? null
        : {
            x: s + 2.5 * hash01(1.7 * s),
            depth,
            height: depth * (0.7 + 0.25 * hash01(5.3 * s)),
            kind: Math.floor(4 * hash01(9.7 * s)),
            isKnocked: false,
          };
    }),
  };
}

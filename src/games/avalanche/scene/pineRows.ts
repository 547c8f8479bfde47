import { hash01 } from "../../kit/numbers";

/** Lengths are metres. Depth is measured downwards from the road. */
export interface RoadsidePine {
  x: number;
  depth: number;
  height: number;
  kind: number;
  isKnocked: boolean;
}

/**
 * One entry for each place in the row, null where no pine grows. Pines uphill of the road stand close to it, those
 * downhill further away.
 */
export interface RoadsidePines {
  uphill: readonly (RoadsidePine | null)[];
  downhill: readonly (RoadsidePine | null)[];
}

/**
 * Metres from one place to the next, uphill and downhill of the road, and how far the rows reach beyond start and
 * summit.
 */
export const uphillM = 4;
export const downhillM = 3;
export const beyondM = 60;

const row = (length: number, everyM: number, plant: (s: number) => RoadsidePine | null) =>
  Array.from({ length: Math.ceil((length + 2 * beyondM) / everyM) }, (_, i) => plant(i * everyM - beyondM));

/** Plants the same pines for every run, so that frequent riders recognise them. */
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

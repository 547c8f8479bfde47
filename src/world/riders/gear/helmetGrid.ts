import { smoothStep } from "../../../core/easing";

/** Everything here is in degrees: sideways from the crown, and along from the back to the brow. */
export const lateralEnd = 76;
export const [backEnd, frontEnd] = [-128, 79];
export const bandWidth = 7;
/** Elevation behind which the shell has its second colour. */
export const accentFrom = -102;

export interface Vent {
  side: readonly [inner: number, outer: number];
  along: readonly [back: number, front: number];
  bridge?: readonly [back: number, front: number];
}

/** Vents of one side; the other has the same. */
export const helmetVentTable: readonly Vent[] = [
  { side: [5, 15], along: [-98, 60], bridge: [-22, -8] },
  { side: [22, 32], along: [-86, 52] },
  { side: [38, 48], along: [-64, 34] },
  { side: [54, 64], along: [-10, 28] },
];

const isBetween = (value: number, [from, to]: readonly [number, number], margin = 0) =>
  value > from - margin && value < to + margin;
const isOpen = ({ along, bridge }: Vent, elevation: number) =>
  isBetween(elevation, along) && !(bridge && isBetween(elevation, bridge));

export const inVent = (lateral: number, elevation: number): boolean =>
  helmetVentTable.some((vent) => isBetween(Math.abs(lateral), vent.side) && isOpen(vent, elevation));

/** Where a line of the grid really runs: vents taper towards their ends and their bridge. */
export function ventWarp(lateral: number, elevation: number): number {
  const vent = helmetVentTable.find(({ side }) => isBetween(Math.abs(lateral), side, 1e-6));
  if (!vent) return lateral;
  const {
    side: [inner, outer],
    along,
    bridge = [],
  } = vent;
  const toEnd = isOpen(vent, elevation)
    ? Math.min(...[...along, ...bridge].map((end) => Math.abs(elevation - end)))
    : 0;
  const middle = (inner + outer) / 2;
  return Math.sign(lateral) * (middle + (Math.abs(lateral) - middle) * (0.3 + 0.7 * smoothStep(0, 16, toEnd)));
}

/** Lines from one end to the other that meet every mark, about `step` apart. */
export function gridBreaks(from: number, to: number, marks: readonly number[], step: number): number[] {
  const fixed = [...new Set([from, ...marks.filter((mark) => mark > from + 0.5 && mark < to - 0.5), to])].sort(
    (a, b) => a - b,
  );
  return [
    ...fixed.slice(1).flatMap((end, i) => {
      const start = fixed[i];
      const parts = Math.max(1, Math.round((end - start) / step));
      return Array.from({ length: parts }, (_, k) => start + ((end - start) * k) / parts);
    }),
    to,
  ];
}

export interface HelmetGrid {
  laterals: readonly number[];
  elevations: readonly number[];
}

const both = (value: number) => [-value, value];
const fine: HelmetGrid = {
  laterals: gridBreaks(
    -lateralEnd,
    lateralEnd,
    [...helmetVentTable.flatMap(({ side }) => side.flatMap(both)), ...both(lateralEnd - bandWidth)],
    6.2,
  ),
  elevations: gridBreaks(
    backEnd,
    frontEnd,
    [
      ...helmetVentTable.flatMap(({ along, bridge = [] }) => [...along, ...bridge]),
      accentFrom,
      backEnd + bandWidth,
      frontEnd - bandWidth,
    ],
    7.5,
  ),
};
const coarse: HelmetGrid = {
  laterals: gridBreaks(-lateralEnd, lateralEnd, [], 19),
  elevations: gridBreaks(backEnd, frontEnd, [accentFrom], 20.7),
};

export const helmetGrid = (isHigh: boolean): HelmetGrid => (isHigh ? fine : coarse);

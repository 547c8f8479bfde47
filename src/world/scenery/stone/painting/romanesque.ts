import { fract } from "../../../../core/numbers";
import { grain, inset, stainedGlass, stone, type Texel } from "./masonry";
import { type ArchShape, roundArch } from "./shapes";

interface Storey {
  extent: number;
  courseHeight: number;
  /** Small arches below the cornice, six across. */
  frieze: { radius: number; spring: number; line: number; field?: number };
  cornice: { from: number; tone: number };
}

/** A plain wall between two flat buttresses that an arched frieze joins. */
function storey(u: number, v: number, { extent, courseHeight, frieze, cornice }: Storey): number {
  if (v > cornice.from) return cornice.tone;
  const toEdge = Math.min(u, 1 - u);
  if (toEdge < 0.06) return toEdge < 0.048 ? 0.97 : 0.72;
  const { radius, spring, line, field } = frieze;
  if (v > spring - 0.06) {
    const arch = roundArch(fract(u * 6) / 6, v, { x: 1 / 12, halfWidth: radius, spring, sill: 0 });
    if (Math.abs(arch) < 0.01) return line;
    if (arch < 0 && field) return field;
  }
  const tone = 0.88 + 0.05 * grain(u, v, 40, 40, 23, extent);
  return fract(v / courseHeight) < 0.08 ? 0.93 * tone : tone;
}

const windowStorey: Storey = {
  extent: 1.6,
  courseHeight: 0.1,
  frieze: { radius: 0.06, spring: 1.5, line: 0.68 },
  cornice: { from: 1.56, tone: 0.97 },
};

export function romanWindow(u: number, v: number): Texel {
  const opening = roundArch(u, v, { x: 0.5, halfWidth: 0.13, spring: 1, sill: 0.45 });
  if (opening < 0) return stainedGlass(u, v, opening > -0.012 ? 0.5 : 1);
  return stone(opening < 0.025 ? 0.74 : opening < 0.05 ? 0.98 : storey(u, v, windowStorey));
}

const bandStorey: Storey = {
  extent: 1.2,
  courseHeight: 1 / 12,
  frieze: { radius: 0.065, spring: 1.1, line: 0.62, field: 0.78 },
  cornice: { from: 1.16, tone: 0.98 },
};

export const romanBand = (u: number, v: number): Texel => stone(storey(u, v, bandStorey));

/** Small columns in front of a dark passage, as around an apse. */
export function dwarfGallery(u: number, v: number): Texel {
  if (v < 0.06) return stone(v > 0.05 ? 0.7 : 0.95);
  if (v > 0.39) return stone(v > 0.4 ? 0.97 : 0.65);
  const across = fract(u * 4);
  const arch = roundArch(across / 4, v, { x: 1 / 8, halfWidth: 0.085, spring: 0.26, sill: 0.06 });
  if (arch >= 0) return stone(arch < 0.012 ? 0.75 : 0.93);
  return Math.abs(across - 0.5) < 0.035 ? stone(0.92) : inset(0.09, 0.085, 0.08);
}

const towerStorey: Storey = {
  extent: 1.4,
  courseHeight: 0.1,
  frieze: { radius: 0.06, spring: 1.3, line: 0.66 },
  cornice: { from: 1.36, tone: 0.97 },
};
const twin: ArchShape = { x: 0.5, halfWidth: 0.34, spring: 0.74, sill: 0.22 };

export function romanTower(u: number, v: number): Texel {
  const outer = roundArch(u, v, twin);
  if (outer >= 0) return stone(outer < 0.012 ? 0.66 : storey(u, v, towerStorey));
  if (Math.abs(u - 0.5) < 0.018 && v > 0.3 && v < 0.82) return stone(0.98);
  const light = roundArch(u, v, { x: u < 0.5 ? 0.36 : 0.64, halfWidth: 0.11, spring: 0.78, sill: 0.3 });
  if (light < 0) return inset(0.06, 0.06, 0.065);
  return stone(light < 0.012 ? 0.66 : 0.8);
}

import { fract } from "../../../../core/numbers";
import { ashlar, grain, inset, plainWall, soot, stainedGlass, stone, type Texel } from "./masonry";
import { type ArchShape, foil, pointedArch } from "./shapes";

/** A window in its wall. `opening` is the distance to the glass within. */
function lancet(u: number, v: number, extent: number, arch: ArchShape, opening: () => number): Texel {
  const outside = pointedArch(u, v, arch);
  if (outside >= 0) {
    const isSill = v < arch.sill && v > arch.sill - 0.04 && Math.abs(u - arch.x) < arch.halfWidth + 0.08;
    if (isSill) return stone(0.95);
    if (outside < 0.06) return stone(0.55 + 0.14 * Math.floor(outside / 0.02));
    const belowSill = Math.abs(u - arch.x) < arch.halfWidth + 0.08 ? arch.sill - 0.04 - v : -1;
    return stone(plainWall * soot(u, extent - v, 5) * soot(u, belowSill, 6));
  }
  const toGlass = opening();
  if (toGlass >= 0) return stone(toGlass < 0.007 ? 0.5 : toGlass < 0.014 ? 0.92 : 0.8);
  return stainedGlass(u, v, toGlass > -0.012 ? 0.55 : 1);
}

const twoLights: ArchShape = { x: 0.5, halfWidth: 0.3, spring: 2 - 0.3 * Math.sqrt(3), sill: 0.16 };

export function lancet2(u: number, v: number): Texel {
  const { spring, sill } = twoLights;
  return lancet(u, v, 2.1, twoLights, () =>
    Math.min(
      pointedArch(u, v, { x: u < 0.5 ? 0.35 : 0.65, halfWidth: 0.13, spring: spring - 0.04, sill }),
      foil(u - 0.5, v - spring - 0.34, 4, 0.07, 0.07, Math.PI / 4),
    ),
  );
}

const fourLights: ArchShape = { x: 0.5, halfWidth: 0.34, spring: 2.8 - 0.34 * Math.sqrt(3), sill: 0.12 };

export function lancet4(u: number, v: number): Texel {
  const { spring, sill } = fourLights;
  const pair = u < 0.5 ? 0.33 : 0.67;
  return lancet(u, v, 2.9, fourLights, () =>
    Math.min(
      pointedArch(u, v, { x: pair + (u < pair ? -0.075 : 0.075), halfWidth: 0.058, spring: spring - 0.07, sill }),
      foil(u - pair, v - spring - 0.15, 3, 0.03, 0.026, Math.PI / 2),
      foil(u - 0.5, v - spring - 0.34, 6, 0.072, 0.05, 0),
      Math.hypot(u - 0.5, v - spring - 0.34) - 0.035,
    ),
  );
}

export function blindArcade(u: number, v: number): Texel {
  const x = u < 0.5 ? 0.25 : 0.75;
  let tone = plainWall * soot(u, 2 - v, 9);
  const arch = pointedArch(u, v, { x, halfWidth: 0.19, spring: 1.42, sill: 0.1 });
  if (arch < 0) {
    const tracery = Math.min(
      pointedArch(u, v, { x: x + (u < x ? -0.095 : 0.095), halfWidth: 0.075, spring: 1.32, sill: 0.1 }),
      foil(u - x, v - 1.6, 3, 0.04, 0.045, Math.PI / 2),
    );
    // Soot gathers below the arch's head, where no rain washes the wall.
    tone *=
      soot(u, 1.72 - v, 10) *
      (arch > -0.012 ? 0.6 : tracery < 0 ? (tracery > -0.012 ? 0.55 : 0.78) : tracery < 0.012 ? 1.1 : 0.88);
  } else if (arch < 0.02) {
    tone *= 1.12;
  }
  const toPilaster = Math.min(Math.abs(u - 0.5), u, 1 - u);
  if (toPilaster < 0.01) tone *= 1.15;
  else if (toPilaster < 0.025) tone *= 1.02;
  else if (toPilaster < 0.035) tone *= 0.7;
  if (v < 0.035) tone *= v < 0.012 ? 0.6 : 1.1;
  return stone(tone);
}

const doorHead = 0.52;

export function portal(u: number, v: number): Texel {
  // The portal's mouldings run down to the ground.
  const arch = pointedArch(u, v, { x: 0.5, halfWidth: 0.42, spring: doorHead, sill: -1 });
  if (arch >= 0) return stone(plainWall * soot(u, 1.3 - v, 17) * (arch < 0.02 ? 1.12 : 1));
  if (arch > -0.17) {
    const band = Math.floor(-arch / 0.034);
    const step = Math.floor(Math.atan2(v - doorHead, u - 0.5) * 18);
    const tone = band % 2 === 1 ? 0.62 : step % 2 === 0 ? 0.95 : 0.95 * 0.85;
    return stone(tone * (1 - 0.05 * band));
  }
  if (v >= 0.5) return stone((0.745 + 0.25 * grain(u, v, 16, 16, 19, 1.3)) * (v < 0.54 ? 0.7 : 1));
  if (Math.abs(u - 0.5) < 0.022) return stone(0.9);
  return inset(0.17, 0.11, 0.07, fract(u * 8) < 0.08 ? 0.6 : 1);
}

export function belfry(u: number, v: number): Texel {
  const opening = pointedArch(u, v, { x: u < 0.5 ? 0.3 : 0.7, halfWidth: 0.13, spring: 1.95, sill: 0.15 });
  if (opening < -0.015) return fract(v * 14) < 0.25 ? inset(0.16, 0.15, 0.14) : inset(0.05, 0.05, 0.055);
  if (opening < 0) return stone(0.5);

  const wall = plainWall * soot(u, 3 - v, 13);
  const beside = Math.abs(u - 0.5);
  if (v > 2.2 && beside < 0.55 * (2.95 - v)) {
    if (v < 2.27 || beside > 0.5 * (2.88 - v)) return stone(1.15 * wall);
    const trefoil = foil(u - 0.5, v - 2.48, 3, 0.05, 0.05, Math.PI / 2);
    return stone(wall * (Math.abs(trefoil) < 0.01 ? 0.5 : trefoil < 0 ? 0.65 : 0.85));
  }
  if (opening < 0.045) return stone(0.7 + 0.13 * Math.floor(opening / 0.015));
  const isPilaster = v < 2.3 && Math.min(beside, u, 1 - u) < 0.03;
  return stone(isPilaster ? 1.1 * wall : wall);
}

export function roseWindow(u: number, v: number): Texel {
  const [x, y] = [u - 0.5, v - 0.5];
  const radius = Math.hypot(x, y);
  if (radius > 0.38) return stone(ashlar(u, v, 0.33, 0.1, 81) * soot(u, 1 - v, 81) * (radius < 0.42 ? 0.6 : 1));
  const spoke = Math.PI / 6;
  const angle = Math.atan2(y, x);
  const toSpoke = radius * Math.abs(Math.sin(angle - Math.round(angle / spoke) * spoke));
  const isHubRing = radius > 0.075 && radius < 0.09;
  const isTracery = isHubRing || Math.abs(radius - 0.24) < 0.015 || (radius >= 0.09 && toSpoke < 0.012);
  return isTracery ? stone(0.95) : stainedGlass(u, v, radius > 0.09 ? 1.3 : 1);
}

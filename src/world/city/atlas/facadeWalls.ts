import { fract } from "../../../core/numbers";
import type { Texel } from "./bakeCells";
import { fixed, inRect, pane, plaster, type Rgb } from "./facadeTexel";
import { metal, paintWindow, revealShadow, windows, wood } from "./facadeWindows";

const sill: Rgb = [214, 208, 198];

/** Whether a point lies within a round arch: straight sides up to `spring`, then an ellipse. */
const inArch = (
  u: number,
  v: number,
  half: number,
  foot: number,
  spring: number,
  wide: number,
  high: number,
  radius: number,
): boolean =>
  v >= foot && (v < spring ? Math.abs(u - 0.5) < half : Math.hypot((u - 0.5) * wide, (v - spring) * high) < radius);

export function oldWindow(u: number, v: number, n: number): Texel {
  const window = paintWindow(u, v, windows.sash, n);
  if (window) return window;
  if (inRect(u, v, 0.25, 0.21, 0.75, 0.25)) return fixed(sill);
  return plaster(revealShadow(u, v, windows.sash, 0.03) ? 0.78 : 1, n);
}

export function oldWindowWithShutters(u: number, v: number, n: number): Texel {
  const window = paintWindow(u, v, windows.narrowSash, n);
  if (window) return window;
  if (inRect(u, v, 0.15, 0.25, 0.31, 0.83) || inRect(u, v, 0.69, 0.25, 0.85, 0.83)) {
    const light = Math.floor(90 * v) % 2 === 0 ? 0.86 : 1;
    return fixed([64 * light, 102 * light, 78 * light]);
  }
  return inRect(u, v, 0.28, 0.21, 0.72, 0.25) ? fixed(sill) : plaster(1, n);
}

export function oldWindowWithKeystone(u: number, v: number, n: number): Texel {
  const window = paintWindow(u, v, windows.keystone, n);
  if (window) return window;
  if (inRect(u, v, 0.46, 0.84, 0.54, 0.9)) return fixed([232, 226, 214]);
  if (inRect(u, v, 0.24, 0.17, 0.76, 0.22)) return fixed([222, 216, 204]);
  if (inRect(u, v, 0.24, 0.16, 0.76, 0.17)) return plaster(0.7, n);
  const surround = { u0: 0.255, u1: 0.745, v0: 0.22, v1: 0.84 };
  if (inRect(u, v, surround.u0, surround.v0, surround.u1, surround.v1)) return fixed([240, 236, 226], n / 2);
  return plaster(revealShadow(u, v, surround, 0.022) ? 0.82 : 1, n);
}

export function oldGroundFloor(u: number, v: number, n: number): Texel {
  if (v < 0.07) return fixed([150, 146, 140], n);
  const isWithin = (half: number, radius: number) => inArch(u, v, half, 0.07, 0.6, 2.2, 3.6, radius);
  if (isWithin(0.38, 0.836)) {
    const isWood = !isWithin(0.34, 0.746) || Math.abs(u - 0.5) < 0.012 || Math.abs(v - 0.42) < 0.01;
    return isWood ? fixed(wood) : pane((v - 0.07) / 0.8, n);
  }
  return v > 0.6 && isWithin(0, 0.906) ? fixed([222, 214, 200]) : plaster(0.96, n);
}

export function statelyWindow(u: number, v: number, n: number): Texel {
  const window = paintWindow(u, v, windows.tall, n);
  if (window) return window;
  if (inRect(u, v, 0.24, 0.78, 0.76, 0.88)) return plaster(v < 0.8 ? 0.7 : 1.07, n);
  if (inRect(u, v, 0.26, 0.13, 0.74, 0.2)) return plaster(v < 0.15 ? 0.72 : 1.07, n);
  if (v < 0.05) return plaster(v < 0.035 ? 1.07 : 0.75, n);
  return plaster(revealShadow(u, v, windows.tall, 0.025) ? 0.8 : 1, n);
}

export function statelyWindowWithGable(u: number, v: number, n: number): Texel {
  const window = paintWindow(u, v, windows.tallLowBar, n);
  if (window) return window;
  if (v >= 0.8 && v < 0.96 && Math.abs(u - 0.5) < 0.27 * (1 - (v - 0.8) / 0.16))
    return plaster(v < 0.815 ? 0.7 : 1.08, n);
  if (inRect(u, v, 0.27, 0.15, 0.73, 0.2)) return plaster(1.07, n);
  if (u < 0.05) return plaster(1.06, n);
  if (u >= 0.95) return plaster(0.86, n);
  return plaster(v < 0.03 ? 1.07 : 1, n);
}

export function statelyWindowWithApron(u: number, v: number, n: number): Texel {
  const window = paintWindow(u, v, windows.tall, n);
  if (window) return window;
  const beside = Math.abs(u - 0.5);
  const gable = 0.13 * (1 - beside / 0.27);
  if (v >= 0.8 && v < 0.93 && beside < 0.27 && v - 0.8 < gable)
    return plaster(v - 0.8 > gable - 0.025 ? 1.1 : v < 0.815 ? 0.72 : 0.97, n);
  if (inRect(u, v, 0.24, 0.78, 0.76, 0.8)) return plaster(1.1, n);
  if (inRect(u, v, 0.26, 0.2, 0.74, 0.78)) return plaster(1.08, n);
  if (inRect(u, v, 0.26, 0.17, 0.74, 0.2)) return plaster(1.08, n);
  if (inRect(u, v, 0.3, 0.05, 0.7, 0.17)) return plaster(inRect(u, v, 0.32, 0.07, 0.68, 0.15) ? 0.93 : 1.07, n);
  if (inRect(u, v, 0.26, 0.165, 0.74, 0.17)) return plaster(0.72, n);
  return plaster(v < 0.03 ? 1.07 : 1, n);
}

export function statelyGroundFloor(u: number, v: number, n: number): Texel {
  const isWithin = (half: number, radius: number) => inArch(u, v, half, 0.12, 0.55, 2.4, 4.2, radius);
  if (isWithin(0.25, 0.6))
    return !isWithin(0.23, 0.54) || Math.abs(u - 0.5) < 0.01 ? fixed(metal) : pane((v - 0.12) / 0.7, n);
  return plaster(fract(6 * v) < 0.08 ? 0.74 : v > 0.93 ? 1.06 : 0.98, n);
}

export function plainWindow(u: number, v: number, n: number): Texel {
  return (
    paintWindow(u, v, windows.wide, n) ?? (inRect(u, v, 0.18, 0.27, 0.82, 0.3) ? fixed([150, 150, 152]) : plaster(1, n))
  );
}

export const balcony = (u: number, v: number, n: number): Texel =>
  paintWindow(u, v, windows.balconyDoor, n) ?? paintWindow(u, v, windows.besideBalcony, n) ?? plaster(1, n);

export function frontDoor(u: number, v: number, n: number): Texel {
  if (v < 0.1) return fixed([168, 162, 152], n);
  if (inRect(u, v, 0.33, 0.1, 0.67, 0.74)) {
    if (u < 0.36 || u >= 0.64 || v >= 0.71) return fixed([220, 216, 208]);
    if (v >= 0.6) return pane((v - 0.6) / 0.11, n);
    const isGroove = Math.abs(u - 0.5) < 0.008 || Math.abs(v - 0.35) < 0.008;
    return isGroove ? fixed([0.8 * wood[0], 0.8 * wood[1], 0.8 * wood[2]]) : fixed(wood, n);
  }
  return paintWindow(u, v, windows.leftOfDoor, n) ?? paintWindow(u, v, windows.rightOfDoor, n) ?? plaster(0.97, n);
}

export function office(u: number, v: number, n: number): Texel {
  if (v >= 0.36 && v < 0.95) {
    return u < 0.02 || u >= 0.98 || Math.abs(u - 0.5) < 0.012 ? fixed([74, 78, 84]) : pane((v - 0.36) / 0.59, n);
  }
  return v >= 0.33 ? fixed([80, 84, 90]) : plaster(v < 0.02 ? 0.85 : 1, n);
}

export function curtainWall(u: number, v: number, n: number): Texel {
  if (u < 0.03 || u >= 0.985) return fixed([178, 186, 192]);
  if (v < 0.07) return fixed([132, 142, 150], 0, 0.3);
  return Math.abs(u - 0.5) < 0.006 ? fixed([150, 158, 164]) : pane(0.15 + (v - 0.07) * 0.9, n);
}

export function craneHouse(u: number, v: number, n: number): Texel {
  if (v < 0.24) return fixed([232, 234, 234], n / 2);
  return u < 0.022 || u >= 0.988 ? fixed([196, 202, 206]) : pane(0.1 + (v - 0.24) * 1.1, n);
}

export function lancet(u: number, v: number, n: number): Texel {
  const beside = Math.abs(u - 0.5);
  const half = v < 0.62 ? 0.2 : 0.2 * Math.sqrt(Math.max(0, 1 - ((v - 0.62) / 0.3) ** 1.6));
  if (v < 0.12 || v >= 0.92 || beside >= half) return plaster(1, 1.6 * n);
  return beside < 0.015 || Math.abs(v - 0.38) < 0.01 ? fixed([120, 112, 104]) : pane((v - 0.12) / 0.8, n / 2);
}

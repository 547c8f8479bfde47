import { hash01 } from "../../kit/numbers";
import { fillFacet, type Ctx, type Point } from "../../kit/paint";
import { hexToRgba, mixHex } from "../../kit/palette";
import type { BeatTheme } from "./beatThemes";
import { edgeLight } from "./shapes";

/** Size of the picture, and the rock in it: its radius, and the point where it stands. */
export const rockSize = { w: 360, h: 140, r: 100, x: 170, y: 112 } as const;
export const rockSeeds = [50, 63, 89] as const;

/** Paints a rock with few faces, and its shadow. */
export function paintRock(ctx: Ctx, seed: number, { groundFar, groundNear, light }: BeatTheme): void {
  const { r, x, y } = rockSize;
  ctx.fillStyle = "rgba(0,0,0,0.35)";
  ctx.beginPath();
  ctx.ellipse(x + 0.25 * r, y + 0.12 * r, 1.55 * r, 0.2 * r, 0, 0, 2 * Math.PI);
  ctx.fill();
  const base = mixHex(groundFar, light, 0.14);
  const outline: Point[] = [
    [x - 1.3 * r, y + 0.12 * r],
    ...Array.from({ length: 7 }, (_, k): Point => {
      const angle = Math.PI + ((k + 0.5) / 7) * Math.PI;
      const reach = r * (0.7 + 0.4 * hash01(seed + 1.9 * k));
      return [x + 1.25 * reach * Math.cos(angle), y + reach * Math.sin(angle)];
    }),
    [x + 1.3 * r, y + 0.12 * r],
  ];
  const apex: Point = [x - 0.25 * r, y - 0.5 * r];
  outline.forEach((from, k) => {
    const to = outline[(k + 1) % outline.length];
    const facing = edgeLight(from, to);
    // The last face looks at the rider, not at the ground.
    const isFront = k === outline.length - 1;
    fillFacet(
      ctx,
      isFront
        ? mixHex(base, groundNear, 0.35)
        : facing > 0
          ? mixHex(base, light, 0.05 + 0.3 * facing)
          : mixHex(base, groundNear, -0.8 * facing),
      [from, to, apex],
    );
  });
  ctx.strokeStyle = hexToRgba(light, 0.5);
  ctx.lineWidth = Math.max(1, 0.03 * r);
  ctx.beginPath();
  outline.slice(0, 5).forEach(([px, py], k) => (k === 0 ? ctx.moveTo(px, py) : ctx.lineTo(px, py)));
  ctx.stroke();
}

import type { Aurora } from "../art/avalancheBackdrop";

/** Paints three waving bands of northern lights, laid out for a screen of w × h pixels. */
export function paintAurora({ ctx, lights, picture }: Aurora, w: number, h: number, time: number): void {
  ctx.setTransform(1, 0, 0, 1, 0, 0);
  ctx.clearRect(0, 0, picture.w, picture.h);
  ctx.scale(picture.w / w, picture.h / h);
  ctx.globalCompositeOperation = "lighter";
  const step = Math.max(8, w / 60);
  for (let n = 0; n < lights.length; n++) {
    ctx.globalAlpha = 0.13 + 0.04 * Math.sin(time + n);
    ctx.fillStyle = lights[n];
    ctx.beginPath();
    for (let x = 0; x <= w + step; x += step) ctx.lineTo(x, upperEdge(n, x, w, h, time));
    for (let x = w + step; x >= -step; x -= step) ctx.lineTo(x, upperEdge(n, x, w, h, time) + 0.12 * h);
    ctx.fill();
  }
}

const upperEdge = (n: number, x: number, w: number, h: number, time: number) =>
  h *
  (0.12 + 0.07 * n + 0.05 * Math.sin(x / (0.18 * w) + 0.25 * time + n) + 0.015 * Math.sin(x / (0.07 * w) - 0.4 * time));

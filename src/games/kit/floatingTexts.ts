import { drawCachedText } from "./text";

interface FloatingText {
  text: string;
  x: number;
  y: number;
  t: number;
  max: number;
  color: string;
  size: number;
}

const most = 13;

/** Points and words that rise from where they were earned. */
export class FloatingTexts {
  list: FloatingText[] = [];

  add(text: string, x: number, y: number, color: string, size = 1, max = 0.9): void {
    if (this.list.length >= most) this.list.shift();
    this.list.push({ text, x, y, t: 0, max, color, size });
  }

  update(dt: number): void {
    if (this.list.length === 0) return;
    for (const text of this.list) text.t += dt;
    if (this.list.some(({ t, max }) => t >= max)) this.list = this.list.filter(({ t, max }) => t < max);
  }
}

export function drawFloatingTexts(
  ctx: CanvasRenderingContext2D,
  { list }: FloatingTexts,
  mapX: (x: number) => number,
  mapY: (y: number) => number,
  unit: number,
): void {
  for (const { text, x, y, t, max, color, size } of list) {
    const p = t / max;
    const pop = p < 0.15 ? 0.6 + (p / 0.15) * 0.5 : 1.1 - Math.min(0.1, 0.4 * (p - 0.15));
    ctx.globalAlpha = p <= 0.7 ? 1 : Math.max(0, (1 - p) / 0.3);
    drawCachedText(
      ctx,
      text,
      mapX(x),
      mapY(y) - 3 * unit * p,
      1.6 * unit * size * pop,
      color,
      "center",
      800,
      1.6 * unit * size * 1.1,
    );
  }
  ctx.globalAlpha = 1;
}

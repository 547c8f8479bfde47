import { translate } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { roundRectPath } from "../../kit/panels";
import { hudTextWidth } from "../../kit/text";
import { beatBottomBar, beatFontSize, type BeatLayout } from "../beatLayout";

export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** Places of the panels and their gauges in whole pixels: edges look sharp, and integers need no memory on the heap. */
export interface HudPlaces {
  radius: number;
  score: Box;
  time: Box;
  cadence: Box;
  cadenceTrack: Box;
  /** Panel around the fever meter beside a wide road. On upright screens it is the same as the meter's track. */
  fever: Box;
  feverTrack: Box;
  /** Size of the small texts in all boxes. */
  small: number;
}

export const advices = ["Im Band ×2", "Schneller treten", "Langsamer treten"] as const;

const box = (x: number, y: number, w: number, h: number): Box => ({
  x: Math.round(x),
  y: Math.round(y),
  w: Math.round(w),
  h: Math.round(h),
});

export function placeHud(ctx: Ctx, layout: BeatLayout): HudPlaces {
  const { w, h, wide, hu } = layout;
  const margin = 1.2 * hu;
  const timeW = (wide ? 9 : 7.2) * hu;
  const top = {
    radius: Math.round(0.8 * hu),
    score: box(margin, margin, (wide ? 10 : 9.4) * hu, 4.6 * hu),
    time: box(w - margin - timeW, margin, timeW, 4.6 * hu),
  };
  if (!wide) {
    const barY = h - beatBottomBar(w, h) - 1.1 * hu;
    const bar = box(4.6 * hu, barY, w - 6 * hu, 1.1 * hu);
    return {
      ...top,
      cadence: box(0.8 * hu, 6.2 * hu, w - 1.6 * hu, 4.4 * hu),
      cadenceTrack: box(1.7 * hu, 7.1 * hu, w - 3.4 * hu, 1.4 * hu),
      fever: bar,
      feverTrack: bar,
      small: Math.round(beatFontSize(hu, 0.95)),
    };
  }
  const [trackY, trackH] = [Math.max(0.3 * h, 9.5 * hu), 0.78 * h - Math.max(0.3 * h, 9.5 * hu)];
  const small = Math.round(beatFontSize(hu, 0.72));
  const widest = Math.max(
    ...(["Trittfrequenz", ...advices] as const).map((text) => hudTextWidth(ctx, translate(text), small, 800)),
  );
  const cadenceW = Math.max(8.8 * hu, widest + 1.2 * hu);
  const cadenceX = w - margin - cadenceW;
  return {
    ...top,
    small,
    cadence: box(cadenceX, trackY - 2.6 * hu, cadenceW, trackH + 4.6 * hu),
    cadenceTrack: box(cadenceX + 1.1 * hu, trackY, 1.7 * hu, trackH),
    fever: box(margin, trackY - 2.6 * hu, 4.6 * hu, trackH + 4.6 * hu),
    feverTrack: box(margin + 1.45 * hu, trackY, 1.7 * hu, trackH),
  };
}

export function fillBar(ctx: Ctx, x: number, y: number, w: number, h: number, radius: number, colour: string): void {
  if (w <= 0 || h <= 0) return;
  roundRectPath(ctx, x, y, w, h, radius);
  ctx.fillStyle = colour;
  ctx.fill();
}

import { Disposer } from "../../core/disposer";
import type { Unsubscribe } from "../../core/emitter";
import { prefersReducedMotion } from "../../ui/reducedMotion";
import { isDarkTheme } from "../kit/darkTheme";
import { frameDeltaS } from "../kit/numbers";
import type { GameSession } from "../records";

/** Milliseconds of each frame for painting the backdrop. */
const budgetMs = 6;
const ratioCap = 2;

/**
 * Draws a run once its backdrop is painted, and from then on in every frame or, unless it moves, when the canvas
 * changes its size. The canvas gets `data-drawn`.
 */
export function showPreview(
  canvas: HTMLCanvasElement,
  openRun: () => GameSession,
  moves: boolean,
  onFault: (error: unknown) => void,
): Unsubscribe {
  const shown = new Disposer();
  const ctx = canvas.getContext("2d", { alpha: false });
  if (!ctx) return () => {};
  let time = 2;
  let drawnMs: number | undefined;
  let request = 0;

  /** Returns whether there is something to see. */
  const draw = (dt: number): boolean => {
    const run = openRun();
    const [w, h] = [Math.max(1, Math.round(canvas.clientWidth)), Math.max(1, Math.round(canvas.clientHeight))];
    const dpr = Math.min(ratioCap, devicePixelRatio || 1);
    const view = { w, h, dpr, dark: isDarkTheme() };
    if (!run.prepare(view, budgetMs)) return false;
    const [width, height] = [Math.round(w * dpr), Math.round(h * dpr)];
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
    ctx.setTransform(dpr, 0, 0, dpr, 0, 0);
    time += dt;
    run.draw(ctx, {
      ...view,
      time,
      dt,
      aheadS: 0,
      phase: "intro",
      preview: true,
      best: null,
      calm: prefersReducedMotion(),
      device: "buttons",
    });
    canvas.dataset.drawn = "";
    return true;
  };

  const frame = (nowMs: number) => {
    cancelAnimationFrame(request);
    try {
      const isDrawn = draw(drawnMs === undefined ? 0 : frameDeltaS(nowMs, drawnMs));
      if (isDrawn) drawnMs = moves ? nowMs : undefined;
      if (moves || !isDrawn) request = requestAnimationFrame(frame);
    } catch (error) {
      shown.dispose();
      onFault(error);
    }
  };
  const sizes = new ResizeObserver(() => {
    drawnMs = undefined;
    frame(performance.now());
  });
  shown.defer(() => cancelAnimationFrame(request));
  shown.defer(() => sizes.disconnect());
  // The observer also reports the first size of the canvas, so this draws the first frame.
  sizes.observe(canvas);
  return () => shown.dispose();
}

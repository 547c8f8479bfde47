import { whole, type Steps } from "../../src/core/steps";
import type { PaintSprite } from "../../src/games/kit/backdrop";
import type { GameCanvas, GameView } from "../../src/games/records";
import { countingCanvas } from "./countingCanvas";

/** A frame in the middle of a game, on a large screen by day. */
export const gameView = (fields: Partial<GameView> = {}): GameView => ({
  w: 1920,
  h: 1080,
  dpr: 1,
  dark: false,
  time: 1,
  dt: 1 / 60,
  aheadS: 0,
  phase: "play",
  preview: false,
  best: 1000,
  calm: false,
  device: "buttons",
  ...fields,
});

/** Paints a game's real backdrop on a canvas that only counts calls, for tests that draw frames in Node. */
export function paintedBackdrop<B>(
  paint: (canvas: GameCanvas, sprite: PaintSprite) => Steps<B>,
  canvas: GameCanvas,
): B {
  const { ctx } = countingCanvas();
  return whole(
    paint(canvas, function* (w, h, _scale, draw) {
      const steps = draw(ctx, w, h);
      if (steps) yield* steps;
      return { image: { width: w, height: h } as HTMLCanvasElement, w, h };
    }),
  );
}

/**
 * Most bytes of garbage that a frame may leave in a test. The budget is 1 KB, which `npm run bench games` checks on a
 * quiet machine. On a busy one the optimiser takes longer, and until then code allocates some of its numbers.
 */
export const mostFrameBytes = 2048;

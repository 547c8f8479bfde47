import type { GameRenderer, GameState } from "../records";

const stepS = 1 / 60;

/**
 * Returns a renderer for previews, which nobody rides: `play` moves the game on in each drawn frame, unless the rider
 * asked for less motion.
 */
export function playingOn<S extends GameState>(
  renderer: GameRenderer<S>,
  play: (state: S, dt: number) => void,
): GameRenderer<S> {
  return {
    ...renderer,
    draw(ctx, state, view) {
      if (!view.calm)
        for (let left = Math.min(view.dt, 0.1); left > 1e-6; left -= stepS) play(state, Math.min(stepS, left));
      for (const event of state.events) renderer.event(event, state);
      state.events.length = 0;
      renderer.draw(ctx, state, view);
    },
  };
}

import type { GameConfig, GameEvent, GameLogic, GameRenderer, GameSession, GameState, GameSummary } from "../records";

/**
 * Joins rules, picture and summary of a game into one run. The picture learns of each event in the step that brought
 * it.
 */
export function createGameSession<S extends GameState>(
  logic: GameLogic<S>,
  renderer: GameRenderer<S>,
  cfg: GameConfig,
  summarize: (state: S) => GameSummary,
  state: S = logic.create(cfg),
): GameSession {
  let pending: GameEvent[] = [];
  const flush = () => {
    if (state.events.length === 0) return;
    for (const event of state.events) {
      renderer.event(event, state);
      pending.push(event);
    }
    state.events.length = 0;
  };
  return {
    cfg,
    get over() {
      return state.over;
    },
    get score() {
      return state.score;
    },
    get time() {
      return state.t;
    },
    step(input, dt) {
      logic.step(state, input, dt);
      flush();
    },
    wait: (input, dt) => logic.wait?.(state, input, dt),
    action(name) {
      logic.action(state, name);
      flush();
    },
    button(id, down, aheadS = 0) {
      logic.button?.(state, id, down, aheadS);
      flush();
    },
    target: () => logic.target(state),
    drainEvents() {
      if (pending.length === 0) return pending;
      const drained = pending;
      pending = [];
      return drained;
    },
    draw: (ctx, view) => renderer.draw(ctx, state, view),
    prepare: (view, budgetMs) => renderer.prepare?.(view, budgetMs) ?? true,
    summary: () => summarize(state),
  };
}

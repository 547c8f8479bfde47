import { finiteOr } from "../../core/numbers";
import type { GameConfig, GameEvent, GameSession } from "../records";
import type { GameScript, ScriptedInput } from "./gameScript";

const stepS = 1 / 120;

/** Plays a game without a screen, in the steps that its stage takes. */
export class ScriptedPlay {
  readonly session: GameSession;
  playedS = 0;
  readonly #ride: (input: ScriptedInput) => void;
  readonly #input: ScriptedInput = { powerW: 0, cadenceRpm: 85, gear: 9, held: new Set() };

  constructor(script: GameScript, cfg: GameConfig) {
    ({ session: this.session, ride: this.#ride } = script.open(cfg));
  }

  /** Plays on, at most until the game ends. Returns what happened. */
  pass(seconds: number): readonly GameEvent[] {
    const events: GameEvent[] = [];
    for (let i = Math.round(seconds / stepS); i > 0 && !this.session.over; i--) {
      this.#ride(this.#input);
      this.session.step(this.#input, stepS);
      this.playedS += stepS;
      for (const event of this.session.drainEvents()) {
        events.push(event);
        if (event.tag === "gear") this.#input.gear = finiteOr(event.value, this.#input.gear);
      }
    }
    return events;
  }

  /**
   * Plays until the n-th event with this tag and returns its time. Null when it doesn't happen before the game ends, or
   * within ten minutes.
   */
  findS(wantedTag: string, nth = 1): number | null {
    for (let left = nth; !this.session.over && this.playedS < 600;) {
      left -= this.pass(1 / 60).filter(({ tag }) => tag === wantedTag).length;
      if (left <= 0) return this.playedS;
    }
    return null;
  }
}

import type { ControllerButton } from "../../core/records";
import type { GameConfig, GameDefinition, GameInput, GameSession } from "../records";

export interface ScriptedInput extends GameInput {
  held: Set<ControllerButton>;
}

/** A run with somebody on the bike. */
export interface ScriptedRun {
  session: GameSession;
  /**
   * Called before each step: sets how hard the rider pedals, and presses through `session.action` and `session.button`
   * as the stage would.
   */
  ride: (input: ScriptedInput) => void;
}

/** A short piece of a run: the n-th event with this tag, and the seconds around it. */
export interface Film {
  tag: string;
  nth?: number;
  beforeS: number;
  lastsS: number;
}

/**
 * A game with its rider, for tests and pictures. Each game has one in its folder, as the default of `scriptedRider.ts`.
 * `npm run pictures games-` photographs it; the preview page plays it to any second.
 */
export interface GameScript {
  def: GameDefinition;
  open: (cfg: GameConfig) => ScriptedRun;
  /**
   * Seconds by name: `{ start: 2, storm: 41 }` makes games-flight-start and games-flight-storm, by day and by night.
   */
  stills: Readonly<Record<string, number>>;
  /** Strips of eight frames by name. */
  films: Readonly<Record<string, Film>>;
}

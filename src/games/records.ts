import type { ControllerAction, ControllerButton, RideTarget } from "../core/records";

export const gameDifficulties = ["easy", "medium", "hard"] as const;
export type GameDifficulty = (typeof gameDifficulties)[number];

/** What a run is made for: the rider, their bike and a course that follows from the seed. */
export interface GameConfig {
  difficulty: GameDifficulty;
  ftpW: number;
  /** Mass of rider and bike together. */
  massKg: number;
  seed: number;
  minGradePct: number;
  maxGradePct: number;
  gearRatios: readonly number[];
  /** Circumference of the wheel. */
  wheelM: number;
}

/** The rider at this moment. One record per frame. */
export interface GameInput {
  powerW: number;
  cadenceRpm: number;
  /** Index of the gear, from 0. */
  gear: number;
  /** Buttons that are down. */
  held: ReadonlySet<ControllerButton>;
}

/** Something that happened in a game. Where `x` and `y` are, each game decides. */
export interface GameEvent<Tag extends string = string> {
  kind: "info" | "good" | "great" | "bad" | "pickup" | "power";
  tag: Tag;
  x: number;
  y: number;
  /** How long the controllers vibrate; 0 for not at all. */
  vibrateMs: number;
  value?: number;
  lane?: number;
}

/** What every game's state has. `Tag` names all that can happen in the game. */
export interface GameState<Tag extends string = string> {
  /** Seconds played. */
  t: number;
  over: boolean;
  score: number;
  /** What has happened since somebody last took the events. */
  events: GameEvent<Tag>[];
}

/** The rules of a game. They change the state and nothing else, so that whole games run without a screen. */
export interface GameLogic<S extends GameState> {
  create: (cfg: GameConfig) => S;
  step: (state: S, input: GameInput, dt: number) => void;
  /** Called instead of `step` during a countdown, when nothing moves but the rider's legs. */
  wait?: (state: S, input: GameInput, dt: number) => void;
  action: (state: S, name: ControllerAction) => void;
  /** `aheadS`: seconds since the last step. Presses come between two frames. */
  button?: (state: S, id: ControllerButton, down: boolean, aheadS: number) => void;
  target: (state: S) => RideTarget;
}

/** Score of a finished run, as it is stored. */
export interface GameScoreEntry {
  score: number;
  /** When it ended, ms since 1970. */
  at: number;
  diff: GameDifficulty;
  /** From 0 to 3; missing when the game gave none. */
  stars?: number;
}

export type GamePhase = "intro" | "countdown" | "play" | "paused" | "result";

/** What a backdrop is painted for. */
export interface GameCanvas {
  /** In layout pixels, each `dpr` pixels of the screen wide. */
  w: number;
  h: number;
  dpr: number;
  dark: boolean;
}

/** What riders press: buttons on their bars, or keys that stand for them. */
export type GameDevice = "buttons" | "keys";

/** How a frame is to be drawn. */
export interface GameView extends GameCanvas {
  /** Seconds on screen, in every phase. */
  time: number;
  /** Seconds since the last drawn frame. */
  dt: number;
  /** Seconds since the last step, by which whatever moves along the course is drawn further on. */
  aheadS: number;
  phase: GamePhase;
  /** Whether the game is shown on a tile, where riders choose a game. */
  preview: boolean;
  best: number | null;
  /** The rider asked for less motion. */
  calm: boolean;
  device: GameDevice;
}

export interface GameRenderer<S extends GameState> {
  draw: (ctx: CanvasRenderingContext2D, state: S, view: GameView) => void;
  event: (event: S["events"][number], state: S) => void;
  /**
   * Paints what takes long, a piece at a time, while the intro shows; gives true when all is there, and then costs
   * nothing. Asked before every frame, and no game is stepped until it is true. From the countdown to the result `view`
   * stays the same: if the screen changes meanwhile, `draw` gets another size and has to make do with what is there.
   */
  prepare?: (view: GameCanvas, budgetMs: number) => boolean;
}

export interface GameSummary {
  title: string;
  stats: readonly { label: string; value: string }[];
  /** From 0 to 3. */
  stars: number;
  note: string;
}

/** One run of a game, as the stage plays it. */
export interface GameSession {
  readonly cfg: GameConfig;
  readonly over: boolean;
  readonly score: number;
  readonly time: number;
  step: (input: GameInput, dt: number) => void;
  wait: (input: GameInput, dt: number) => void;
  action: (name: ControllerAction) => void;
  button: (id: ControllerButton, down: boolean, aheadS?: number) => void;
  target: () => RideTarget;
  /** Returns all events since the last call. */
  drainEvents: () => readonly GameEvent[];
  draw: (ctx: CanvasRenderingContext2D, view: GameView) => void;
  prepare: (view: GameCanvas, budgetMs: number) => boolean;
  summary: () => GameSummary;
}

export interface GameDefinition {
  /** Key in the score table and in the list of games that were explained, and name of the picture. */
  id: "flight" | "sprint" | "beat" | "avalanche";
  name: () => string;
  tagline: () => string;
  goal?: () => string;
  howTo: () => readonly { keys: readonly string[]; text: string }[];
  diffHint: (difficulty: GameDifficulty, ftpW: number) => string;
  /** Whether the game shows the speed itself, so that the stage doesn't. */
  ownSpeed?: boolean;
  /** Whether the game has a start of its own, so that the stage doesn't count down. */
  ownCountdown?: boolean;
  /** Whether the game can't be won without shifting. */
  needsGears?: boolean;
  create: (cfg: GameConfig) => GameSession;
  /** Opens a run for previews, in the middle of something worth looking at. */
  preview: (cfg: GameConfig) => GameSession;
}

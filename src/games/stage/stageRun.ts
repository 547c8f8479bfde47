import { Disposer } from "../../core/disposer";
import { Emitter, type Unsubscribe } from "../../core/emitter";
import { clamp } from "../../core/numbers";
import { buttonActions, type ControllerAction, type ControllerButton } from "../../core/records";
import { trainerHub } from "../../core/trainerHub";
import { menuMusic } from "../../audio/menuMusic";
import { RecordedRide, type RideState } from "../../training/record/recordedRide";
import { prefersReducedMotion } from "../../ui/reducedMotion";
import { goS } from "../kit/countdown";
import {
  gameDifficulties,
  type GameDefinition,
  type GameDevice,
  type GameDifficulty,
  type GamePhase,
  type GameScoreEntry,
  type GameSession,
} from "../records";
import { hasSeenGame, loadGameDifficulty, markGameSeen, saveGameDifficulty } from "../scores/gameChoices";
import { loadGameScores } from "../scores/gameScores";
import { gameSound, type GameSound } from "../sound/gameSound";
import { keepResult, type GameResult } from "./gameResult";
import { playResult, revealS } from "./resultSounds";
import { RiddenGame, type RidingParts } from "./riddenGame";
import { gameConfigFromSettings, newSeed } from "./stageConfig";

export interface StageParts extends RidingParts {
  sound: Pick<GameSound, "setVolume" | "setLive" | "beep" | "arp" | "pling" | "silenceLoops">;
  holdMusic: (on: boolean) => void;
  wallMs: () => number;
  random: () => number;
}

const programParts: StageParts = {
  hub: trainerHub,
  sound: gameSound,
  record: (title, setTarget) => new RecordedRide({ kind: "game", title }, { setTarget }),
  holdMusic: (on) => menuMusic()?.hold("spiel", on),
  steadyMs: () => performance.now(),
  wallMs: () => Date.now(),
  random: () => Math.random(),
};

const [startS, resumeS] = [3, 2];
/** Fixed, so that chance changes nothing in the preview behind the intro. */
const previewSeed = 7;

const rideStates: Readonly<Record<GamePhase, RideState>> = {
  intro: "ready",
  countdown: "riding",
  play: "riding",
  paused: "paused",
  result: "over",
};

/** State of one game from its intro to the result. It draws nothing itself. */
export class StageRun {
  readonly onChange = new Emitter();
  phase: GamePhase = "intro";
  difficulty: GameDifficulty = loadGameDifficulty();
  /**
   * Why the game is being explained: because this is the first run, or because the rider has asked. Null while it
   * isn't.
   */
  howTo: "first" | "again" | null = null;
  result: GameResult | null = null;
  /** Best first. */
  scores: readonly GameScoreEntry[];
  calm = prefersReducedMotion();
  /** Seconds until the game starts, or goes on after a pause. */
  countdown = 0;
  /** Seconds for which "Los!" still shows. */
  goT = 0;
  #best: number | null = null;
  #game: RiddenGame | null = null;
  #preview: GameSession | null = null;
  #revealAtMs = -Infinity;
  #hushing: ReturnType<typeof setTimeout> | undefined;
  readonly #parts: StageParts;

  constructor(
    readonly def: GameDefinition,
    parts: Partial<StageParts> = {},
  ) {
    this.#parts = { ...programParts, ...parts };
    this.scores = loadGameScores()[def.id] ?? [];
  }

  /** The session to draw: the rider's own, or the preview behind the intro. Null if the preview has failed. */
  get session(): GameSession | null {
    return this.#game?.session ?? this.#preview;
  }
  get rideState(): RideState {
    return rideStates[this.phase];
  }
  get aheadS(): number {
    return this.phase === "play" && this.#game ? this.#game.aheadS : 0;
  }
  /** The score to beat: during a run and on its result the best one before it, otherwise the best so far. */
  get best(): number | null {
    return this.#game ? this.#best : (this.scores[0]?.score ?? null);
  }
  /**
   * Which controls the hints on the screen name. A phone without a controller rarely has a keyboard, and gets the hints
   * for a controller's buttons.
   */
  get device(): GameDevice {
    const hasButtons = this.#parts.hub.controllers.some(({ kind, state }) => kind !== "sim" && state === "connected");
    return hasButtons || !matchMedia("(any-pointer: fine)").matches ? "buttons" : "keys";
  }
  /**
   * Whether the game has just ended and its result isn't visible yet. Whoever still hammers a button then means the
   * game, so presses are ignored.
   */
  get isSettling(): boolean {
    return (
      this.phase === "result" && this.#parts.steadyMs() - this.#revealAtMs < 1000 * revealS(this.result?.calm ?? true)
    );
  }

  /** Starts the wait for the result anew once its card is drawn, since a slow phone needs a moment for that. */
  beginReveal(): void {
    this.#revealAtMs = this.#parts.steadyMs();
  }

  /** Shows the preview and listens to the controllers. Returns a function that ends whatever is going on. */
  open(): Unsubscribe {
    const opened = new Disposer();
    const { hub } = this.#parts;
    this.#showPreview();
    this.onChange.emit();
    opened.defer(() => this.#close());
    opened.defer(hub.onButton.on(({ button, down }) => this.hold(button, down)));
    // Gear changes arrive here once the hub has shifted. All other actions come by way of `useStageControls`.
    opened.defer(
      hub.onAction.on((action) => {
        if (action === "gearUp" || action === "gearDown") this.act(action);
      }),
    );
    return () => opened.dispose();
  }

  chooseDifficulty(difficulty: GameDifficulty): void {
    if (difficulty === this.difficulty) return;
    this.difficulty = difficulty;
    saveGameDifficulty(difficulty);
    if (this.phase === "intro") this.#showPreview();
    this.onChange.emit();
  }

  stepDifficulty(by: -1 | 1): void {
    const last = gameDifficulties.length - 1;
    this.chooseDifficulty(gameDifficulties[clamp(gameDifficulties.indexOf(this.difficulty) + by, 0, last)]);
  }

  explain(): void {
    this.howTo = "again";
    this.onChange.emit();
  }

  /**
   * Closes the explanation. The one before the first run leads into the game, unless the rider went back: then `start`
   * is false.
   */
  closeHowTo(start: boolean): void {
    const isFirst = this.howTo === "first";
    this.howTo = null;
    markGameSeen(this.def.id);
    if (start && isFirst) this.start();
    else this.onChange.emit();
  }

  request(): void {
    if (hasSeenGame(this.def.id)) this.start();
    else {
      this.howTo = "first";
      this.onChange.emit();
    }
  }

  start(): void {
    const { hub, wallMs, random } = this.#parts;
    this.#endGame();
    const session = this.def.create(gameConfigFromSettings(hub, this.difficulty, newSeed(wallMs(), random)));
    this.#game = new RiddenGame(session, this.def.name(), this.#parts);
    this.#best = this.scores[0]?.score ?? null;
    this.result = null;
    this.howTo = null;
    this.#countFrom(startS);
    if (this.phase === "countdown") this.#parts.sound.beep(false);
  }

  pause(): void {
    if (this.rideState !== "riding") return;
    this.#game?.pause();
    this.#enter("paused");
  }

  resume(): void {
    if (this.phase === "paused") this.#countFrom(resumeS);
  }

  /** Ends the game and returns to the intro. */
  quit(): void {
    this.#endGame();
    this.#showPreview();
    this.#enter("intro");
  }

  /**
   * Passes a controller's action to the game. Returns false when the action isn't meant for the game, as in a pause.
   */
  act(action: ControllerAction): boolean {
    if (this.phase === "play") this.#game?.session.action(action);
    return this.rideState === "riding";
  }

  /**
   * Reports a button that goes down or up. `atMs` is the time of the press, if known: a busy page hears of it later.
   */
  hold(button: ControllerButton, down: boolean, atMs = this.#parts.steadyMs()): void {
    this.#game?.hold(button, down);
    if (this.phase === "play") this.#game?.press(button, down, atMs);
  }

  /** Treats a key like the controller button that it stands for. */
  pressKey(button: ControllerButton, atMs?: number): void {
    if (this.#game?.isHeld(button)) return;
    this.hold(button, true, atMs);
    const action = buttonActions[button];
    if (action) this.act(action);
  }

  shift(by: -1 | 1): void {
    this.#parts.hub.shift(by);
    this.act(by > 0 ? "gearUp" : "gearDown");
  }

  /** Advances countdown and game by `dt` seconds. */
  pass(dt: number): void {
    if (this.phase === "countdown") this.#countDown(dt);
    if (this.goT > 0) this.goT -= dt;
    if (this.phase !== "play" || !this.#game) return;
    this.#game.play(dt);
    if (this.#game.session.over) this.#finish(this.#game);
  }

  setCalm(calm: boolean): void {
    if (calm === this.calm) return;
    this.calm = calm;
    this.onChange.emit();
  }

  #countFrom(seconds: number): void {
    this.goT = 0;
    this.countdown = seconds;
    if (this.def.ownCountdown) this.#enter("play");
    else this.#enter("countdown");
  }

  #countDown(dt: number): void {
    const before = Math.ceil(this.countdown);
    this.countdown -= dt;
    this.#game?.wait(dt);
    if (Math.ceil(this.countdown) !== before) this.#parts.sound.beep(this.countdown <= 0);
    if (this.countdown > 0) return;
    this.goT = goS;
    this.#enter("play");
  }

  #finish(game: RiddenGame): void {
    const { sound, wallMs } = this.#parts;
    game.end();
    this.result = keepResult(this.def, game.session, wallMs(), this.calm);
    this.scores = this.result.list;
    this.beginReveal();
    this.#enter("result");
    playResult(sound, this.result.isRecord, this.result.stars ?? 0, this.calm);
    this.#hushing = setTimeout(() => sound.setLive(false), (revealS(this.calm) + 2) * 1000);
  }

  #enter(phase: GamePhase): void {
    const { hub, sound, holdMusic } = this.#parts;
    this.phase = phase;
    const isRiding = this.rideState === "riding";
    clearTimeout(this.#hushing);
    sound.setVolume(hub.settings.fxVolume);
    sound.setLive(isRiding || phase === "result");
    if (phase !== "play") sound.silenceLoops();
    holdMusic(isRiding);
    this.onChange.emit();
  }

  #showPreview(): void {
    try {
      this.#preview = this.def.preview(gameConfigFromSettings(this.#parts.hub, this.difficulty, previewSeed));
    } catch (error) {
      this.failPreview(error);
    }
  }

  /** Drops a preview that threw an error. The game itself may still work. */
  failPreview(error: unknown): void {
    console.error(`Vorschau ${this.def.id}:`, error);
    this.#preview = null;
  }

  #endGame(): void {
    this.#game?.end();
    this.#game = null;
  }

  #close(): void {
    this.#endGame();
    this.#preview = null;
    this.result = null;
    this.howTo = null;
    this.#enter("intro");
  }
}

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
/** The preview behind the intro is always the same. */
const previewSeed = 7;

const rideStates: Readonly<Record<GamePhase, RideState>> = {
  intro: "ready",
  countdown: "riding",
  play: "riding",
  paused: "paused",
  result: "over",
};

/** One game from its intro to the result: all that the stage knows, without its picture. */
export class StageRun {
  readonly onChange = new Emitter();
  phase: GamePhase = "intro";
  difficulty: GameDifficulty = loadGameDifficulty();
  /** Why the game is being explained, if it is. */
  howTo: "first" | "again" | null = null;
  result: GameResult | null = null;
  /** Best first. */
  scores: readonly GameScoreEntry[];
  calm = prefersReducedMotion();
  /** Seconds until the start. */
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

  /** None where a game can't show itself. */
  get session(): GameSession | null {
    return this.#game?.session ?? this.#preview;
  }
  get rideState(): RideState {
    return rideStates[this.phase];
  }
  get aheadS(): number {
    return this.phase === "play" && this.#game ? this.#game.aheadS : 0;
  }
  /** The score to beat; none in a preview. */
  get best(): number | null {
    return this.#game ? this.#best : (this.scores[0]?.score ?? null);
  }
  /** A phone without a controller has neither, and shows the buttons that it could have. */
  get device(): GameDevice {
    const hasButtons = this.#parts.hub.controllers.some(({ kind, state }) => kind !== "sim" && state === "connected");
    return hasButtons || !matchMedia("(any-pointer: fine)").matches ? "buttons" : "keys";
  }
  /** Whoever still hammers a button as the game ends means the game, not the card that is about to come up. */
  get isSettling(): boolean {
    return (
      this.phase === "result" && this.#parts.steadyMs() - this.#revealAtMs < 1000 * revealS(this.result?.calm ?? true)
    );
  }

  /** The result's card is there. A slow phone needs a moment for it, and its reveal begins only then. */
  beginReveal(): void {
    this.#revealAtMs = this.#parts.steadyMs();
  }

  /** Comes to life. The function that comes back ends whatever is going on. */
  open(): Unsubscribe {
    const opened = new Disposer();
    const { hub } = this.#parts;
    this.#showPreview();
    this.onChange.emit();
    opened.defer(() => this.#close());
    opened.defer(hub.onButton.on(({ button, down }) => this.hold(button, down)));
    // Once the hub has shifted.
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

  /** What is closed by a step back doesn't start the game. */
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

  /** Back to the intro. */
  quit(): void {
    this.#endGame();
    this.#showPreview();
    this.#enter("intro");
  }

  /** What a button does in the game. Returns whether it was one for the game. */
  act(action: ControllerAction): boolean {
    if (this.phase === "play") this.#game?.session.action(action);
    return this.rideState === "riding";
  }

  /** `atMs` is when it was pressed, if that is known: a page that is busy hears of it later. */
  hold(button: ControllerButton, down: boolean, atMs = this.#parts.steadyMs()): void {
    this.#game?.hold(button, down);
    if (this.phase === "play") this.#game?.press(button, down, atMs);
  }

  /** A key that stands for a button of a controller. */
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

  /** Lets time pass, with the trainer and its rider as they are now. */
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

  /** The game may work all the same. */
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

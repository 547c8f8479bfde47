import { Disposer } from "../../core/disposer";
import { trainerHub } from "../../core/trainerHub";
import { prefersReducedMotion } from "../../ui/reducedMotion";
import "./intro.css";
import { leaveFirstPicture } from "./firstPicture";
import { introSoundAllowed } from "./introSoundAllowed";
import { leaveAfterMs } from "./introMotion";
import { introStage } from "./introStage";
import { startSting, type Sting } from "./sting";

export interface IntroOptions {
  sound?: boolean;
  /** Plays the intro even if it has been shown already. */
  force?: boolean;
  canPlaySound?: () => Promise<boolean>;
}

let showing: Intro | undefined;
let wasShown = false;

/**
 * Plays the intro over whatever is on the screen, once per page: the parts of the logo come together. Resolves when it
 * is gone; any press ends it.
 */
export function playIntro({
  sound = true,
  force = false,
  canPlaySound = introSoundAllowed,
}: IntroOptions = {}): Promise<void> {
  if (showing && !force) return showing.gone;
  if (wasShown && !force) return Promise.resolve();
  showing?.finish();
  wasShown = true;
  if (document.hidden) return Promise.resolve();

  const intro = new Intro(sound && !prefersReducedMotion(), canPlaySound);
  showing = intro;
  void intro.gone.then(() => {
    if (showing === intro) showing = undefined;
  });
  return intro.gone;
}

const warn = (step: string, error: unknown) => console.warn(`Intro: ${step}`, error);

class Intro {
  readonly gone: Promise<void>;
  #resolve = () => {};
  readonly #owned = new Disposer();
  readonly #stage = introStage();
  readonly #calm = prefersReducedMotion();
  #phase: "waiting" | "moving" | "leaving" | "finished" = "waiting";
  #startedMs = 0;
  #sting: Sting | undefined;

  constructor(
    private readonly withSound: boolean,
    private readonly canPlaySound: () => Promise<boolean>,
  ) {
    this.gone = new Promise((resolve) => {
      this.#resolve = resolve;
    });
    const { root } = this.#stage;
    const listening = new AbortController();
    this.#owned.defer(() => listening.abort());
    const skip = (event: Event) => {
      event.preventDefault();
      event.stopPropagation();
      this.#leave();
    };
    const { signal } = listening;
    // On a touch screen, the same press would also click what lies below, unless the touch's default action is
    // prevented.
    for (const type of ["pointerdown", "touchstart", "click"])
      root.addEventListener(type, skip, { signal, passive: false });
    // No screen below gets the key or the controller's button that ends the intro.
    document.addEventListener("keydown", skip, { signal, capture: true });
    this.#owned.defer(
      trainerHub.takeActions(() => {
        this.#leave();
        return true;
      }),
    );
    document.addEventListener(
      "visibilitychange",
      () => {
        if (document.hidden) this.finish();
      },
      { signal },
    );

    document.body.append(root);
    this.#owned.defer(() => root.remove());
    this.#after(this.#calm ? 1100 : 3200, () => this.finish());
    this.#after(100, () => this.#start());
    void this.#stage.ready(warn).then(() => {
      // On a slow line, the page's own logo stays until these pictures have loaded. It stands at the same place.
      leaveFirstPicture();
      this.#start();
    });
  }

  finish(): void {
    if (this.#phase === "finished") return;
    this.#phase = "finished";
    this.#owned.dispose();
    this.#sting?.close();
    this.#resolve();
  }

  #after(ms: number, run: () => void): void {
    const timer = setTimeout(run, ms);
    this.#owned.defer(() => clearTimeout(timer));
  }

  #start(): void {
    if (this.#phase !== "waiting") return;
    this.#phase = "moving";
    this.#startedMs = performance.now();
    if (this.#calm || typeof this.#stage.root.animate !== "function") return this.#showStill(this.#calm ? 700 : 2600);
    try {
      const animations = this.#stage.animate();
      this.#owned.defer(() => animations.forEach((animation) => animation.cancel()));
    } catch (error) {
      warn("Animation", error);
      return this.#showStill(1800);
    }
    this.#after(leaveAfterMs, () => this.#leave());
    if (this.withSound) void this.#play();
  }

  #showStill(ms: number): void {
    this.#stage.showStill();
    this.#after(ms, () => this.#leave());
  }

  async #play(): Promise<void> {
    const isOver = () => this.#phase === "leaving" || this.#phase === "finished";
    const sting = await startSting({
      canPlay: this.canPlaySound,
      elapsedMs: () => performance.now() - this.#startedMs,
      isOver,
      warn,
    });
    if (isOver()) sting?.close();
    else this.#sting = sting;
  }

  #leave(): void {
    if (this.#phase === "leaving" || this.#phase === "finished") return;
    this.#phase = "leaving";
    this.#stage.root.classList.add("tni-leaving");
    this.#sting?.fade();
    this.#after(180, () => this.finish());
  }
}

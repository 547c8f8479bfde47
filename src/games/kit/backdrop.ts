import { StepRunner, type Steps } from "../../core/steps";
import type { GameCanvas } from "../records";
import type { Ctx } from "./paint";
import { dropSprite, openSprite, type Sprite } from "./sprites";

/** Paints one picture of a backdrop; it may pause. */
export type PaintSprite = (
  w: number,
  h: number,
  scale: number,
  paint: (ctx: Ctx, w: number, h: number) => Steps<unknown> | void,
) => Steps<Sprite>;

/**
 * Pixels from which a backdrop counts as large. Its layers take a hundred megabytes, so only one game may have a large
 * one. The backdrops of preview tiles are small.
 */
const largePixels = 1_000_000;
let dropLarge: (() => void) | undefined;

/**
 * The pictures that a game paints once for all its runs. They outlive the renderers, so that the next run finds them
 * ready, and there is never more than one set of them.
 */
export class GameBackdrop<B extends object> {
  /**
   * The painted pictures. Undefined until all are there, and where nothing can be painted: games then draw plain
   * colours.
   */
  current: B | undefined;
  readonly #paint: (canvas: GameCanvas, sprite: PaintSprite) => Steps<B>;
  readonly #sprites: Sprite[] = [];
  #canvas: GameCanvas | undefined;
  #runner: StepRunner<B> | undefined;

  constructor(paint: (canvas: GameCanvas, sprite: PaintSprite) => Steps<B>) {
    this.#paint = paint;
  }

  /** Goes on painting for `budgetMs`. Returns true when there is nothing left to do. */
  prepare(canvas: GameCanvas, budgetMs: number): boolean {
    if (typeof document === "undefined") return true;
    if (!this.#canvas || !isSame(this.#canvas, canvas)) {
      this.drop();
      if (canvas.w * canvas.h * canvas.dpr ** 2 > largePixels) {
        dropLarge?.();
        dropLarge = () => this.drop();
      }
      this.#canvas = { w: canvas.w, h: canvas.h, dpr: canvas.dpr, dark: canvas.dark };
      this.#runner = new StepRunner(
        this.#paint(this.#canvas, (w, h, scale, paint) => this.#sprite(w, h, scale, paint)),
      );
    }
    if (!this.#runner) return true;
    try {
      if (!this.#runner.runUntil(performance.now() + budgetMs)) return false;
      this.current = this.#runner.result;
    } catch (error) {
      console.warn("Minispiel: kein Hintergrund", error);
      this.#free();
    }
    this.#runner = undefined;
    return true;
  }

  drop(): void {
    this.#runner?.dispose();
    this.#runner = this.#canvas = this.current = undefined;
    this.#free();
  }

  *#sprite(
    w: number,
    h: number,
    scale: number,
    paint: (ctx: Ctx, w: number, h: number) => Steps<unknown> | void,
  ): Steps<Sprite> {
    const opened = openSprite(w, h, scale);
    if (!opened) throw new Error("no canvas");
    const { sprite, ctx } = opened;
    this.#sprites.push(sprite);
    const steps = paint(ctx, sprite.w, sprite.h);
    if (steps) yield* steps;
    yield;
    return sprite;
  }

  #free(): void {
    this.#sprites.forEach(dropSprite);
    this.#sprites.length = 0;
  }
}

const isSame = (a: GameCanvas, b: GameCanvas) => a.w === b.w && a.h === b.h && a.dpr === b.dpr && a.dark === b.dark;

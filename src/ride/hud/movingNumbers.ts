import { approach } from "../../core/easing";
import { formatNumber } from "../../i18n/format";
import { prefersReducedMotion } from "../../ui/reducedMotion";

const followsS = 0.09;

/** A number in the page that runs smoothly towards its target. */
export class MovingNumber {
  target: number;
  #shown: number;
  #text = "";

  constructor(
    private readonly element: Element,
    value: number,
    private readonly digits: number,
  ) {
    this.target = this.#shown = Number.isFinite(value) ? value : 0;
    this.write();
  }

  /** Returns whether the number has still to move on. */
  move(stepS: number): boolean {
    this.#shown = approach(this.#shown, this.target, stepS, followsS);
    const moves = Math.abs(this.target - this.#shown) >= 0.5 * 10 ** -this.digits;
    if (!moves) this.#shown = this.target;
    this.write();
    return moves;
  }

  jump(): void {
    this.#shown = this.target;
    this.write();
  }

  private write(): void {
    const text = formatNumber(this.#shown, this.digits);
    if (text !== this.#text) this.element.textContent = this.#text = text;
  }
}

const moving = new Set<MovingNumber>();
let request = 0;
let lastMs = 0;

/** Moves all numbers, one step per frame. The loop stops while none has to move. */
function step(nowMs: number): void {
  const stepS = Math.min(0.1, Math.max(0, nowMs - lastMs) / 1000);
  lastMs = nowMs;
  for (const number of moving) if (!number.move(stepS)) moving.delete(number);
  request = moving.size > 0 ? requestAnimationFrame(step) : 0;
}

export function setMovingNumber(number: MovingNumber, value: number): void {
  number.target = Number.isFinite(value) ? value : 0;
  if (prefersReducedMotion()) return number.jump();
  moving.add(number);
  if (request !== 0) return;
  lastMs = performance.now();
  request = requestAnimationFrame(step);
}

export function forgetMovingNumber(number: MovingNumber): void {
  moving.delete(number);
  if (moving.size > 0 || request === 0) return;
  cancelAnimationFrame(request);
  request = 0;
}

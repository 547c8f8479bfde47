import { finiteOr } from "../../core/numbers";
import type { ControllerSnapshot } from "../../core/records";

/** One controller's paddle, −1 to 1: gentle at first, so that a light pull is a small correction. */
export function paddleSteer({ pressed, analogLR }: ControllerSnapshot): number {
  const [left, right] = [pressed.has("paddleL"), pressed.has("paddleR")];
  if (left === right) return 0;
  const pull = Math.min(1, Math.abs(finiteOr(analogLR, 0)));
  const size = pull < 0.25 ? 0 : 0.2 + 0.8 * ((pull - 0.25) / 0.75) ** 1.5;
  return right ? size : -size;
}

const longestTapS = 0.35;

/** A short tap while a fork is announced picks a side of it; holding steers. */
export class TapPicker {
  readonly #pressed = new Map<string, { dir: -1 | 1; atS: number }>();

  press(id: string, dir: -1 | 1, down: boolean, timeS: number, isForkAhead: boolean): -1 | 1 | null {
    const tap = this.#pressed.get(id);
    this.#pressed.delete(id);
    if (!down) return tap && timeS - tap.atS <= longestTapS ? tap.dir : null;
    if (isForkAhead) this.#pressed.set(id, { dir, atS: timeS });
    return null;
  }

  clear(): void {
    this.#pressed.clear();
  }
}

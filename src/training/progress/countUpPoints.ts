import { roundTo } from "../../core/numbers";
import { plusPoints } from "./pointsTexts";

/** Writes the points into the element, from 0 up to all of them, slower towards the end. Returns how to stop it. */
export function countUpPoints(element: HTMLElement, target: number, durationMs: number, delayMs: number, onDone: () => void): () => void {
  let frame = 0;
  let firstMs: number | undefined;
  let shown: number | undefined;
  const step = (nowMs: number) => {
    firstMs ??= nowMs;
    const share = Math.min(1, (nowMs - firstMs) / durationMs);
    const value = roundTo(target * (1 - (1 - share) ** 3));
    if (value !== shown) element.textContent = plusPoints(value);
    shown = value;
    if (share < 1) frame = requestAnimationFrame(step);
    else onDone();
  };
  const timer = setTimeout(() => { frame = requestAnimationFrame(step); }, delayMs);
  return () => {
    clearTimeout(timer);
    cancelAnimationFrame(frame);
  };
}

import { roundTo } from "../core/numbers";
import { prefersReducedMotion } from "./reducedMotion";

interface Counting {
  durationMs: number;
  delayMs: number;
  text: (value: number) => string;
  onDone: () => void;
}

/** Writes whole numbers into the element, from 0 up to the last one, slower towards the end. Returns how to stop it. */
export function countUp(element: Element, last: number, { durationMs, delayMs, text, onDone }: Counting): () => void {
  const target = Math.max(0, roundTo(last));
  if (target === 0 || prefersReducedMotion()) {
    element.textContent = text(target);
    onDone();
    return () => {};
  }
  let frame = 0;
  let firstMs: number | undefined;
  let shown: number | undefined;
  const step = (nowMs: number) => {
    firstMs ??= nowMs;
    const share = Math.min(1, (nowMs - firstMs) / durationMs);
    const value = roundTo(target * (1 - (1 - share) ** 3));
    if (value !== shown) element.textContent = text(value);
    shown = value;
    if (share < 1) frame = requestAnimationFrame(step);
    else onDone();
  };
  const timer = setTimeout(() => {
    frame = requestAnimationFrame(step);
  }, delayMs);
  return () => {
    clearTimeout(timer);
    cancelAnimationFrame(frame);
  };
}

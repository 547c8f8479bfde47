import { useEffect, useRef } from "react";
import { formatNumber } from "../../i18n/format";
import { countUp } from "../../ui/countUp";

/** Seconds that the counting takes: more for larger numbers, but never so many that somebody waits. */
const durationS = (value: number): number => Math.min(1.5, 0.6 + 0.2 * Math.log10(Math.max(10, value)));

/** Counts up in front of the rider's eyes. */
export function CountingTotal({ value, delayS, calm }: { value: number; delayS: number; calm: boolean }) {
  const ref = useRef<HTMLElement>(null);
  useEffect(() => {
    const element = ref.current;
    if (!element) return undefined;
    const isStill = calm || value <= 0;
    element.textContent = formatNumber(isStill ? value : 0);
    return isStill
      ? undefined
      : countUp(element, value, {
          durationMs: 1000 * durationS(value),
          delayMs: 1000 * delayS,
          text: (shown) => formatNumber(shown),
          onDone() {},
        });
  }, [value, delayS, calm]);
  // For React this text never changes, so it leaves alone what the counting writes.
  return (
    <b className="g-total" ref={ref}>
      0
    </b>
  );
}

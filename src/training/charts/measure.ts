import { useCallback, useState } from "react";

/** Font size of chart labels in px, the same as in charts.css. */
export function chartFontPx(): number {
  const rootPx =
    typeof document === "undefined" ? NaN : parseFloat(getComputedStyle(document.documentElement).fontSize);
  return Math.max(11, 0.72 * (rootPx || 16));
}

/** The inner width of the element that gets the reference, in px; 0 before it is laid out. */
export function useElementWidth(): [ref: (element: HTMLElement | null) => void | (() => void), widthPx: number] {
  const [widthPx, setWidthPx] = useState(0);
  const ref = useCallback((element: HTMLElement | null) => {
    if (!element) return undefined;
    const measure = () => setWidthPx(element.clientWidth);
    measure();
    if (typeof ResizeObserver === "undefined") return undefined;
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return [ref, widthPx];
}

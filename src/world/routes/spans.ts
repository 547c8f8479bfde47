import type { Span } from "../records";

/** What is left of a stretch without the spans, in order. Pieces of `shortestM` or less fall away. */
export function subtractSpans(from: number, to: number, spans: readonly Span[], shortestM = 1): Span[] {
  const left: Span[] = [];
  let at = from;
  for (const [a, b] of spans.toSorted((one, other) => one[0] - other[0])) {
    if (b <= at || a >= to) continue;
    left.push([at, a]);
    at = b;
  }
  left.push([at, to]);
  return left.filter(([a, b]) => b - a > shortestM);
}

/** The parts of spans that lie within a stretch, in order. */
export function intersectSpans(from: number, to: number, spans: readonly Span[]): Span[] {
  return spans
    .map(([a, b]): Span => [Math.max(a, from), Math.min(b, to)])
    .filter(([a, b]) => b - a > 1e-6)
    .sort((one, other) => one[0] - other[0]);
}

export function isInSpans(spans: readonly Span[], at: number, marginM = 0): boolean {
  return spans.some(([a, b]) => a - marginM <= at && at <= b + marginM);
}

const apartM = 150;
const closestM = 30;

/** Whether a way comes back to where it has been before. Such a road would cross or touch itself. */
export function meetsItself({ xs, zs }: { xs: ArrayLike<number>; zs: ArrayLike<number> }, spacingM: number): boolean {
  const far = Math.ceil(apartM / spacingM);
  const step = Math.max(1, Math.floor(8 / spacingM));
  for (let a = 0; a < xs.length; a += step) {
    for (let b = a + far; b < xs.length;) {
      const awayM = Math.hypot(xs[a] - xs[b], zs[a] - zs[b]);
      if (awayM < closestM) return true;
      // Skips points that are surely too far away: a stretch of the way brings it nearer by no more than its own
      // length.
      b += step * Math.max(1, Math.floor((awayM - closestM) / (step * spacingM)));
    }
  }
  return false;
}

/** Tells long work when to pause: true once so many milliseconds have passed since the last pause. */
export function frameDeadline(ms = 2, now: () => number = () => performance.now()): () => boolean {
  let startMs = now();
  return () => {
    const isDue = now() - startMs >= ms;
    if (isDue) startMs = now();
    return isDue;
  };
}

/** A stretch on which one key holds, in metres. */
export interface KeyRun<K> {
  a: number;
  b: number;
  key: K;
}

/**
 * Cuts a range into stretches of one key, looked up every `step` metres; where there is no key, there is no stretch.
 * The first may begin before `from` and the last end after `to`, each up to `reach` metres further and within `min` and
 * `max`.
 */
export function keyRuns<K>(
  from: number,
  to: number,
  step: number,
  min: number,
  max: number,
  keyAt: (at: number) => K | undefined,
  reach = 4000,
): KeyRun<K>[] {
  const runs: KeyRun<K>[] = [];
  const first = Math.max(min, Math.ceil(from / step) * step);
  for (let at = first; at <= to && at <= max;) {
    const key = keyAt(at);
    if (key === undefined) {
      at += step;
      continue;
    }
    let start = at;
    while (at === first && start - step >= min && at - start < reach && keyAt(start - step) === key) start -= step;
    let end = at;
    while (end + step <= max && end - at < reach && keyAt(end + step) === key) end += step;
    runs.push({ a: start, b: end + step, key });
    at = end + step;
  }
  return runs;
}

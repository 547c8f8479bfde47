const longestStepMs = 1000;

/**
 * Calls `act` once the page has been able to hear its devices for this long. While a 3D world starts, the page is
 * blocked for seconds at a time; each such pause counts as one second at most. Returns the function that cancels it.
 */
export function afterListening(ms: number, act: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const listen = (leftMs: number) => {
    const stepMs = Math.min(leftMs, longestStepMs);
    timer = setTimeout(() => (leftMs > stepMs ? listen(leftMs - stepMs) : act()), stepMs);
  };
  listen(ms);
  return () => clearTimeout(timer);
}

/**
 * Returns the promise's own result, or fails when the time is over, with a message that names the step. The step itself
 * goes on.
 */
export function withTimeout<T>(promise: Promise<T>, ms: number, label: string): Promise<T> {
  return new Promise((resolve, reject) => {
    const stop = afterListening(ms, () => reject(new Error(`${label}: keine Antwort nach ${Math.round(ms / 1000)} s`)));
    promise.then(resolve, reject).finally(stop);
  });
}

/** What to tell the rider of anything that was thrown. */
export function errorText(error: unknown): string {
  if (error instanceof Error) return error.message;
  return typeof error === "string" ? error : (JSON.stringify(error) ?? "");
}

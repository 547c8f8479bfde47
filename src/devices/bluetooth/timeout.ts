const longestStepMs = 1000;

/** Acts once the page has listened for so long. While a world starts, it is held for seconds at a time and hears nobody: that counts as a second at most. Comes back with the function that ends it. */
export function afterListening(ms: number, act: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const listen = (leftMs: number) => {
    const stepMs = Math.min(leftMs, longestStepMs);
    timer = setTimeout(() => (leftMs > stepMs ? listen(leftMs - stepMs) : act()), stepMs);
  };
  listen(ms);
  return () => clearTimeout(timer);
}

/** The promise's own result, or a failure that names the step which got no answer. The step itself goes on. */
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

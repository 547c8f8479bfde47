import type { BrowserContext } from "playwright";

/**
 * Lets pages draw with the browser's own frames even if a test controls their clock. The controlled clock would run
 * sixty frames a second however long each takes: they would pile up, and key presses would wait behind them. While the
 * clock stands, no frame comes.
 */
export const keepOwnFrames = (context: BrowserContext) =>
  context.addInitScript(() => {
    const [ask, cancel] = [requestAnimationFrame.bind(window), cancelAnimationFrame.bind(window)];
    const asked = new Map<number, number>();
    let requests = 0;
    const own = {
      requestAnimationFrame(run: FrameRequestCallback): number {
        const request = ++requests;
        const beforeMs = performance.now();
        const wait = () => {
          asked.set(request, ask(draw));
        };
        const draw = () => {
          const nowMs = performance.now();
          if (nowMs === beforeMs) {
            wait();
            return;
          }
          asked.delete(request);
          run(nowMs);
        };
        wait();
        return request;
      },
      cancelAnimationFrame(request: number): void {
        cancel(asked.get(request) ?? 0);
        asked.delete(request);
      },
    };
    // The setter does nothing. Otherwise, the controlled clock would put its own functions in their place.
    for (const [name, value] of Object.entries(own))
      Object.defineProperty(window, name, { get: () => value, set() {} });
  });

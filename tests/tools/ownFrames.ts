import type { BrowserContext } from "playwright";

/**
 * Lets pages draw when their browser is ready, also once their clock is set. Such a clock asks for sixty frames a second, however long each takes: they pile up, and presses wait behind them.
 * While the clock stands, no frame comes.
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
    // The clock would put its own in their place.
    for (const [name, value] of Object.entries(own))
      Object.defineProperty(window, name, { get: () => value, set() {} });
  });

import { sleep } from "./sleep";

const turnMs = 50;

/** Goes on without the result, as undefined, when it takes too long. While the page itself is busy, little time counts: what has come waits for it, too. */
export function settleWithin<T>(result: Promise<T>, limitMs: number): Promise<T | undefined> {
  let isSettled = false;
  const settled = () => {
    isSettled = true;
  };
  result.then(settled, settled);
  const patience = async (): Promise<undefined> => {
    for (let leftMs = limitMs; leftMs > 0 && !isSettled; leftMs -= turnMs) await sleep(Math.min(turnMs, leftMs));
    return undefined;
  };
  return Promise.race([result, patience()]);
}

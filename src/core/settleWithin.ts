import { sleep } from "./sleep";

const turnMs = 50;

/**
 * Resolves with the result, or with undefined when it takes too long. A page that is busy for seconds uses up only 50
 * ms of the limit, since the result may be waiting for the page as well.
 */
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

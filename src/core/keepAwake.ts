import { hubPage } from "./trainer/hubPage";

/** Keeps the screen on until the function that comes back is called: a dark one hides the page, and a hidden page takes the hill from the legs. */
export function keepAwake(page: Pick<typeof hubPage, "isHidden" | "onVisibility"> = hubPage): () => void {
  let lock = ask();
  // The browser has let go of it meanwhile, and gives it only to a page in view.
  const stop = page.onVisibility(() => {
    if (page.isHidden()) return;
    release(lock);
    lock = ask();
  });
  return () => {
    stop();
    release(lock);
  };
}

type Lock = Promise<WakeLockSentinel | undefined>;

/** Where there is none, or the device saves energy, the ride goes on without. */
async function ask(): Lock {
  try {
    return await globalThis.navigator?.wakeLock?.request("screen");
  } catch {
    return undefined;
  }
}

function release(lock: Lock): void {
  void lock.then((held) => held?.release()).catch(() => {});
}

import { Capacitor, registerPlugin } from "@capacitor/core";
import { isNative } from "./platform";
import { hubPage } from "./trainer/hubPage";

/** Android plugin that keeps the phone's screen on. The page inside of the app has no wake lock. */
interface TarnwellScreen {
  keepOn(wish: { on: boolean }): Promise<void>;
}

const plugin = registerPlugin<TarnwellScreen>("TarnwellScreen");
const phoneScreen = () => (isNative() && Capacitor.isPluginAvailable("TarnwellScreen") ? plugin : null);

/**
 * Keeps the screen on until the returned function is called. A dark screen hides the page, and while the page is
 * hidden, the trainer's resistance is held low.
 */
export function keepAwake(
  page: Pick<typeof hubPage, "isHidden" | "onVisibility"> = hubPage,
  phone = phoneScreen(),
): () => void {
  if (phone) return keepPhoneOn(phone);
  let lock = ask();
  // Browsers release the lock when the page is hidden, and grant a new one only to a visible page.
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

/**
 * One entry for each ride that wants the phone's screen on. The next ride may begin before the last one has ended, so
 * the screen may go off only when none is left.
 */
const wakeful = new Set<object>();

function keepPhoneOn(phone: TarnwellScreen): () => void {
  const wish = {};
  const tell = () => {
    phone.keepOn({ on: wakeful.size > 0 }).catch(() => {});
  };
  wakeful.add(wish);
  tell();
  return () => {
    wakeful.delete(wish);
    tell();
  };
}

type Lock = Promise<WakeLockSentinel | undefined>;

/**
 * Asks the browser for a wake lock. Undefined where there is none or the device saves energy: the ride goes on without.
 */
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

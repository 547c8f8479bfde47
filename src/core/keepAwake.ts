import { Capacitor, registerPlugin } from "@capacitor/core";
import { isNative } from "./platform";
import { hubPage } from "./trainer/hubPage";

/** The Android app's own way to the phone's screen: its page has no lock to ask for. */
interface TarnwellScreen {
  keepOn(wish: { on: boolean }): Promise<void>;
}

const plugin = registerPlugin<TarnwellScreen>("TarnwellScreen");
const phoneScreen = () => (isNative() && Capacitor.isPluginAvailable("TarnwellScreen") ? plugin : null);

/** Keeps the screen on until the function that comes back is called: a dark one hides the page, and a hidden page takes the hill from the legs. */
export function keepAwake(
  page: Pick<typeof hubPage, "isHidden" | "onVisibility"> = hubPage,
  phone = phoneScreen(),
): () => void {
  if (phone) return keepPhoneOn(phone);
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

/** The phone knows only on and off, and the next ride may begin before the last one has let go. */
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

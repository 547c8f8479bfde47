import { Capacitor, registerPlugin, type PluginListenerHandle } from "@capacitor/core";
import type { Unsubscribe } from "./emitter";
import { isNative } from "./platform";
import { Takers } from "./takers";

interface TarnwellLink {
  addListener(event: "link", listener: (opened: { url?: unknown }) => void): Promise<PluginListenerHandle>;
}

const longestLink = 4096;
const takers = new Takers<string>();
let isListening = false;
/** The latest link that nobody has taken yet. */
let waiting: string | undefined;

/**
 * Registers a handler for Tarnwell's own links, which open the desktop program or the Android app. A handler that
 * returns true has taken the link. A link that nobody takes waits for handlers that come later: Strava's answer, for
 * example, may arrive while the rider still has to sign in. Of that answer, the desktop program passes on only the part
 * behind "?".
 */
export function onProgramLink(taker: (link: string) => boolean): Unsubscribe {
  const stop = takers.add(taker);
  if (waiting !== undefined && taker(waiting)) waiting = undefined;
  listen();
  return stop;
}

/** Starts to listen, only once: the Android app tells just its first listener of the link that it was started with. */
function listen(): void {
  if (isListening) return;
  isListening = true;
  addEventListener("tarnwell-link", (event) => offer((event as CustomEvent<unknown>).detail));
  if (!isNative() || !Capacitor.isPluginAvailable("TarnwellLink")) return;
  void registerPlugin<TarnwellLink>("TarnwellLink").addListener("link", ({ url }) => offer(url));
}

function offer(link: unknown): void {
  if (typeof link === "string" && link.length <= longestLink && !takers.offer(link)) waiting = link;
}

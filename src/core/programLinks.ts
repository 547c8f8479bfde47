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
 * Offers links of ours that the rider opens while an app runs; whoever returns true has taken the link. One that nobody takes waits for
 * those who come later: Strava's answer for the sign-in. The desktop program hands over only the part of that answer behind "?".
 */
export function onProgramLink(taker: (link: string) => boolean): Unsubscribe {
  const stop = takers.add(taker);
  if (waiting !== undefined && taker(waiting)) waiting = undefined;
  listen();
  return stop;
}

/** Once for all: the Android app tells only its first listener of the link that it was started with. */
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

import { Capacitor, registerPlugin, type PluginListenerHandle } from "@capacitor/core";
import { isNative } from "./platform";

interface TarnwellLink {
  addListener(event: "link", listener: (opened: { url?: unknown }) => void): Promise<PluginListenerHandle>;
}

const longestLink = 4096;

/** Tells of links of ours that the rider opens while an app runs. The desktop program hands over only the part behind "?" when it is an answer from Strava. */
export function onProgramLink(listener: (link: string) => void): void {
  const take = (link: unknown) => { if (typeof link === "string" && link.length <= longestLink) listener(link); };
  addEventListener("tarnwell-link", (event) => take((event as CustomEvent<unknown>).detail));
  if (!isNative() || !Capacitor.isPluginAvailable("TarnwellLink")) return;
  void registerPlugin<TarnwellLink>("TarnwellLink").addListener("link", ({ url }) => take(url));
}

import { isNative } from "./platform";

const socketPath = "/api/groups/live";

type Page = Pick<Location, "protocol" | "host">;

/** The WebSocket address of the service through which riders meet; empty when there is none. */
export function groupServiceUrl(
  configured: string | undefined = import.meta.env.VITE_GROUP_SERVICE,
  page: Page | undefined = globalThis.location,
): string {
  const address = configured ?? localService(page);
  return /^wss?:\/\/\S+$/.test(address) ? address : "";
}

/**
 * Address of the group service that runs beside the program: on the web on the page's own server, for the apps on this
 * machine.
 */
function localService(page: Page | undefined): string {
  if (!page) return "";
  const isWeb = /^https?:$/.test(page.protocol) && !isNative();
  return isWeb
    ? `${page.protocol.replace("http", "ws")}//${page.host}${socketPath}`
    : `ws://localhost:5180${socketPath}`;
}

/** Origin at which the group service answers HTTP requests, without a slash at the end; empty when there is none. */
export function groupServiceOrigin(socketUrl = groupServiceUrl()): string {
  const [, secure = "", host] = /^ws(s?):\/\/([^\s/?#]+)/.exec(socketUrl) ?? [];
  return host ? `http${secure}://${host}` : "";
}

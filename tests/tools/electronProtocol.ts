import type { CustomScheme } from "electron";
import type { Route } from "playwright";

type Handler = (request: Request) => Response | Promise<Response>;

const handlers = new Map<string, Handler>();

export const protocol = {
  /** What the host has registered, for tests to ask. */
  schemes: [] as CustomScheme[],
  registerSchemesAsPrivileged(schemes: CustomScheme[]): void {
    this.schemes = schemes;
  },
  handle(scheme: string, handler: Handler): void {
    handlers.set(scheme, handler);
  },
};

/** Chromium knows no private schemes: there, `app://tarnwell/` is `https://app.tarnwell.test/`. */
export function toBrowser(address: string): string {
  return address.replace(/^([a-z]+):\/\/([^/?#]+)/, (origin, scheme: string, host: string) =>
    handlers.has(scheme) ? `https://${scheme}.${host}.test` : origin,
  );
}

export function toHost(address: string): string {
  return address.replace(/^https:\/\/([a-z]+)\.([^/?#]+)\.test/, (origin, scheme: string, host: string) =>
    handlers.has(scheme) ? `${scheme}://${host}` : origin,
  );
}

/**
 * Lets the host answer requests to its own schemes. Those to other services are sent on as if they came from the host's
 * page.
 */
export async function answerRequest(route: Route): Promise<void> {
  const asked = route.request();
  const address = toHost(asked.url());
  const handler = handlers.get(address.slice(0, address.indexOf(":")));
  if (!handler) return address.startsWith("http") ? passOn(route) : route.continue();
  const sent = asked.postDataBuffer();
  try {
    const response = await handler(
      new Request(address, { method: asked.method(), headers: asked.headers(), body: sent && new Uint8Array(sent) }),
    );
    await route.fulfill({
      status: response.status,
      headers: Object.fromEntries(response.headers),
      body: Buffer.from(await response.arrayBuffer()),
    });
  } catch {
    await route.abort();
  }
}

/** Sends a request on to a service, which knows the host's pages by their own address and not by Chromium's. */
async function passOn(route: Route): Promise<void> {
  const asked = route.request();
  const { origin: shown } = new URL(asked.frame().url());
  const origin = toHost(`${shown}/`).slice(0, -1);
  try {
    const response = await route.fetch({ headers: { ...(await asked.allHeaders()), origin } });
    const { "access-control-allow-origin": allowed, ...headers } = response.headers();
    await route.fulfill({
      response,
      headers: allowed === origin ? { ...headers, "access-control-allow-origin": shown } : headers,
    });
  } catch {
    // Nobody answers, or the page has gone meanwhile.
    await route.abort().catch(() => {});
  }
}

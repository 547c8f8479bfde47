import type { Route } from "playwright";

type Handler = (request: Request) => Response | Promise<Response>;

const handlers = new Map<string, Handler>();

export const protocol = {
  registerSchemesAsPrivileged(): void {},
  handle(scheme: string, handler: Handler): void { handlers.set(scheme, handler); },
};

/** Chromium knows no private schemes: there, `app://tarnwell/` is `https://app.tarnwell.test/`. */
export function toBrowser(address: string): string {
  return address.replace(/^([a-z]+):\/\/([^/?#]+)/, (origin, scheme: string, host: string) =>
    handlers.has(scheme) ? `https://${scheme}.${host}.test` : origin);
}

export function toHost(address: string): string {
  return address.replace(/^https:\/\/([a-z]+)\.([^/?#]+)\.test/, (origin, scheme: string, host: string) =>
    handlers.has(scheme) ? `${scheme}://${host}` : origin);
}

/** Lets the host answer what belongs to one of its schemes. */
export async function answerRequest(route: Route): Promise<void> {
  const asked = route.request();
  const address = toHost(asked.url());
  const handler = handlers.get(address.slice(0, address.indexOf(":")));
  if (!handler) return route.continue();
  const sent = asked.postDataBuffer();
  try {
    const response = await handler(new Request(address, { method: asked.method(), headers: asked.headers(), body: sent && new Uint8Array(sent) }));
    await route.fulfill({ status: response.status, headers: Object.fromEntries(response.headers), body: Buffer.from(await response.arrayBuffer()) });
  } catch {
    await route.abort();
  }
}

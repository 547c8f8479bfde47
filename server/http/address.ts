import type { IncomingMessage } from "node:http";

/** The two halves of a request's address, both still URL-encoded. */
export function splitAddress(url = ""): { path: string; query: string } {
  const mark = url.indexOf("?");
  return mark < 0 ? { path: url, query: "" } : { path: url.slice(0, mark), query: url.slice(mark + 1) };
}

/**
 * The network address that a request comes from. Each proxy adds the one that it was asked by to a list: only what the
 * last `proxies` of them wrote is true, since anybody can send a list of their own.
 */
export function remoteAddress({ headers, socket }: IncomingMessage, proxies = 0): string {
  const forwarded =
    proxies > 0
      ? [headers["x-forwarded-for"] ?? []]
          .flat()
          .join(",")
          .split(",")
          .map((address) => address.trim())
      : [];
  return forwarded.at(-proxies) || (socket.remoteAddress ?? "");
}

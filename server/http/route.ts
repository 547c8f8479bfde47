import type { IncomingHttpHeaders, OutgoingHttpHeaders } from "node:http";

export interface Route {
  method: "GET" | "POST" | "PUT" | "PATCH" | "DELETE";
  /**
   * A part that starts with a colon stands for any text: `/konto/v1/data/:key`. Of two routes that fit, the first one
   * answers.
   */
  path: string;
  /** Bytes, 16 KB unless given. */
  bodyLimit?: number | ((headers: IncomingHttpHeaders) => number);
  /** Requests for which this gives the same name are answered one after the other, and their bodies wait as well. */
  turn?(head: CallHead): string | undefined;
  /** Called before the body is read. If it returns a reply, that is sent at once. */
  refuse?(head: CallHead): Reply | undefined;
  handle(call: Call): Promise<Reply>;
}

/** What is known before the body has come. */
export interface CallHead {
  params: Readonly<Record<string, string>>;
  headers: IncomingHttpHeaders;
}

export interface Call extends CallHead {
  query: URLSearchParams;
  remoteAddress: string;
  /** Any JSON value, undefined without a body. */
  body: unknown;
}

export interface Reply {
  status: number;
  /** Whatever this is, it is sent as JSON. */
  body?: unknown;
  /** In place of `body`, when it is JSON already. */
  json?: string;
  headers?: OutgoingHttpHeaders;
}

export const badRequest: Reply = { status: 400, body: { error: "bad_request" } };
export const notFound: Reply = { status: 404, body: { error: "not_found" } };
export const tooLarge: Reply = { status: 413, body: { error: "too_large" } };
export const serverFault: Reply = { status: 500, body: { error: "server" } };
export const unavailable: Reply = { status: 503, body: { error: "server" } };

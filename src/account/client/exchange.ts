import { clientHeader, revisionHeader, type ClientKind } from "./protocol";

/** The part of the platform's `fetch` that is used here. */
export type Fetch = (url: string, init: RequestInit) => Promise<Pick<Response, "status" | "text">>;

export type Method = "GET" | "POST" | "PUT" | "PATCH" | "DELETE";

/** `data` is the body's JSON value, its text when it is no JSON, null when it is empty. */
export interface ServiceReply {
  status: number;
  data: unknown;
}

export interface ServiceRequest {
  url: string;
  method: Method;
  client: ClientKind;
  body?: unknown;
  token?: string;
  /** The one that the sent document is based on. */
  baseRev?: number;
  timeoutMs: number;
}

/** One request to the service; null when no reply came. */
export async function exchange(fetch: Fetch, { url, method, client, body, token, baseRev, timeoutMs }: ServiceRequest): Promise<ServiceReply | null> {
  const isWeb = client === "web";
  try {
    const reply = await fetch(url, {
      method,
      headers: {
        Accept: "application/json",
        ...body !== undefined && { "Content-Type": "application/json" },
        ...!isWeb && { [clientHeader]: client },
        ...token && { Authorization: `Bearer ${token}` },
        ...baseRev !== undefined && { [revisionHeader]: String(baseRev) },
      },
      body: body === undefined ? undefined : JSON.stringify(body),
      // On the web a cookie on the page's own origin holds the session.
      credentials: isWeb ? "same-origin" : "omit",
      // Some phones' web views don't have it yet.
      signal: AbortSignal.timeout?.(timeoutMs),
    });
    return { status: reply.status, data: parseReplyBody(await reply.text().catch(() => "")) };
  } catch {
    return null;
  }
}

function parseReplyBody(text: string): unknown {
  if (text === "") return null;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

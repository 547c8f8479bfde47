import { clientHeader, revisionHeader, type ClientKind } from "./protocol";

/** The part of the platform's `fetch` that is used here. */
export type Fetch = (url: string, init: RequestInit) => Promise<Pick<Response, "status" | "headers" | "text">>;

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

/** Years of rides take a while on a slow line: 128 kbit/s. */
const slowestBytesPerMs = 16;

/** One request to the service; null when no reply came, or only a part of it. */
export async function exchange(fetch: Fetch, { url, method, client, body, token, baseRev, timeoutMs }: ServiceRequest): Promise<ServiceReply | null> {
  const isWeb = client === "web";
  const text = body === undefined ? undefined : JSON.stringify(body);
  const startMs = performance.now();
  const patience = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const waitFor = (bytes: number) => {
    clearTimeout(timer);
    timer = setTimeout(() => patience.abort(), startMs + timeoutMs + bytes / slowestBytesPerMs - performance.now());
  };
  const sent = text?.length ?? 0;
  waitFor(sent);
  try {
    const reply = await fetch(url, {
      method,
      headers: {
        Accept: "application/json",
        ...text !== undefined && { "Content-Type": "application/json" },
        ...!isWeb && { [clientHeader]: client },
        ...token && { Authorization: `Bearer ${token}` },
        ...baseRev !== undefined && { [revisionHeader]: String(baseRev) },
      },
      body: text,
      // On the web a cookie on the page's own origin holds the session.
      credentials: isWeb ? "same-origin" : "omit",
      signal: patience.signal,
    });
    waitFor(sent + Number(reply.headers.get("Content-Length")));
    return { status: reply.status, data: parseReplyBody(await reply.text()) };
  } catch {
    return null;
  } finally {
    clearTimeout(timer);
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

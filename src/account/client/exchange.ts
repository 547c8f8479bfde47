import { clientHeader, revisionHeader, type ClientKind } from "./protocol";

/** The part of the platform's `fetch` that is used here. */
export type Fetch = (url: string, init: RequestInit) => Promise<Pick<Response, "status" | "headers" | "body">>;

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
  /** Revision that the sent document is based on. */
  baseRev?: number;
  timeoutMs: number;
}

/** Slowest upload that is waited for: 32 kbit/s, at which years of rides take minutes. */
const slowestBytesPerMs = 4;

/** One request to the service; null when no reply came, or only a part of it. */
export async function exchange(
  fetch: Fetch,
  { url, method, client, body, token, baseRev, timeoutMs }: ServiceRequest,
): Promise<ServiceReply | null> {
  const isWeb = client === "web";
  const text = body === undefined ? undefined : JSON.stringify(body);
  const patience = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const waitFor = (ms: number) => {
    clearTimeout(timer);
    timer = setTimeout(() => patience.abort(), ms);
  };
  waitFor(timeoutMs + (text?.length ?? 0) / slowestBytesPerMs);
  try {
    const reply = await fetch(url, {
      method,
      headers: {
        Accept: "application/json",
        ...(text !== undefined && { "Content-Type": "application/json" }),
        ...(!isWeb && { [clientHeader]: client }),
        ...(token && { Authorization: `Bearer ${token}` }),
        ...(baseRev !== undefined && { [revisionHeader]: String(baseRev) }),
      },
      body: text,
      // On the web a cookie on the page's own origin holds the session.
      credentials: isWeb ? "same-origin" : "omit",
      signal: patience.signal,
    });
    const reader = reply.body?.getReader();
    const decoder = new TextDecoder();
    let received = "";
    while (reader) {
      // The limit begins anew with each part: however long a reply takes, the line isn't dead while more comes.
      waitFor(timeoutMs);
      const { done, value } = await reader.read();
      if (done) break;
      received += decoder.decode(value, { stream: true });
    }
    // Only a success that is labelled as JSON must parse: of a failure, the status says enough.
    const needsJson =
      reply.status < 300 && (reply.headers.get("Content-Type")?.startsWith("application/json") ?? false);
    return { status: reply.status, data: parseReplyBody(received, needsJson) };
  } catch {
    return null;
  } finally {
    clearTimeout(timer);
  }
}

function parseReplyBody(text: string, needsJson: boolean): unknown {
  if (text === "") return null;
  try {
    return JSON.parse(text);
  } catch (fault) {
    // Firefox and Safari take some compressed replies that broke off for whole ones.
    if (needsJson) throw fault;
    return text;
  }
}

import { CapacitorHttp, type HttpOptions } from "@capacitor/core";
import { bytesToBase64 } from "./bytes";
import { parseJson } from "./json";
import { isNative } from "./platform";

export interface HttpRequest {
  url: string;
  method: string;
  headers?: Record<string, string>;
  /** At most one body: any value as JSON, fields, or fields with a file. */
  json?: unknown;
  form?: Record<string, string>;
  multipart?: { fields: Record<string, string>; file: HttpFile };
  /** 15 s unless given. */
  timeoutMs?: number;
}

export interface HttpFile {
  key: string;
  name: string;
  mime: string;
  bytes: Uint8Array<ArrayBuffer>;
}

/** `data` is the reply's JSON value, or its text when it is no JSON. */
export interface HttpReply {
  status: number;
  data: unknown;
}

const defaultTimeoutMs = 15_000;

/** Sends a request and waits for the reply. Rejects only when there is none: no connection, or too late. */
export function httpRequest(request: HttpRequest): Promise<HttpReply> {
  return isNative() ? nativeRequest(request, CapacitorHttp) : webRequest(request);
}

async function webRequest({ url, method, headers, json, form, multipart, timeoutMs }: HttpRequest): Promise<HttpReply> {
  const isJson = json !== undefined;
  const reply = await fetch(url, {
    method,
    // Fields get their type, and a multipart body its boundary, from the browser.
    headers: { Accept: "application/json", ...(isJson && { "Content-Type": "application/json" }), ...headers },
    body: isJson ? JSON.stringify(json) : form ? new URLSearchParams(form) : multipart && formData(multipart),
    signal: AbortSignal.timeout(timeoutMs ?? defaultTimeoutMs),
  });
  const text = await reply.text();
  return { status: reply.status, data: parseJson(text, text) };
}

function formData({ fields, file }: NonNullable<HttpRequest["multipart"]>): FormData {
  const body = new FormData();
  for (const [key, value] of Object.entries(fields)) body.append(key, value);
  body.append(file.key, new Blob([file.bytes], { type: file.mime }), file.name);
  return body;
}

/** Sends the request through the Android app's own HTTP client, which CORS doesn't restrict. */
export async function nativeRequest(
  request: HttpRequest,
  client: Pick<typeof CapacitorHttp, "request">,
): Promise<HttpReply> {
  const { url, method, headers, timeoutMs = defaultTimeoutMs } = request;
  const { type, ...body } = nativeBody(request);
  const reply = await client.request({
    url,
    method,
    headers: { Accept: "application/json", ...(type && { "Content-Type": type }), ...headers },
    ...body,
    connectTimeout: timeoutMs,
    readTimeout: timeoutMs,
    responseType: "json",
  });
  return {
    status: reply.status,
    data: typeof reply.data === "string" ? parseJson(reply.data, reply.data) : reply.data,
  };
}

function nativeBody({
  json,
  form,
  multipart,
}: HttpRequest): Pick<HttpOptions, "data" | "dataType"> & { type?: string } {
  // Turned into text here, because the client would send a plain string without its quotes.
  if (json !== undefined) return { type: "application/json", data: JSON.stringify(json) };
  if (form) return { type: "application/x-www-form-urlencoded", data: form };
  if (!multipart) return {};
  const { key, name, mime, bytes } = multipart.file;
  const fields = Object.entries(multipart.fields).map(([field, value]) => ({ type: "string", key: field, value }));
  const file = { type: "base64File", key, value: bytesToBase64(bytes), fileName: name, contentType: mime };
  return { type: "multipart/form-data", dataType: "formData", data: [...fields, file] };
}

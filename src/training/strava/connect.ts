import { membersOf } from "../../account/client/values";
import { bytesToBase64 } from "../../core/bytes";
import type { StravaConfig } from "./config";
import type { StravaAuthError } from "./records";

/** Link to Strava's page for connecting an account. Only who holds the verifier can fetch the tokens afterwards. */
export interface ConnectLink {
  url: string;
  state: string;
  verifier: string;
}

const patienceMs = 30 * 60_000;
const isKey = (text: unknown): text is string => typeof text === "string" && /^[\w-]{43}$/.test(text);

const base64url = (bytes: Uint8Array): string =>
  bytesToBase64(bytes).replaceAll("+", "-").replaceAll("/", "_").replace(/=+$/, "");

export async function createConnectLink({
  clientId,
  address,
  serviceOrigin,
  platform,
}: StravaConfig): Promise<ConnectLink> {
  const verifier = base64url(crypto.getRandomValues(new Uint8Array(32)));
  const proof = await crypto.subtle.digest("SHA-256", new TextEncoder().encode(verifier));
  const state = `${platform}.${base64url(new Uint8Array(proof))}`;
  const query = new URLSearchParams({
    client_id: clientId,
    redirect_uri: `${serviceOrigin}/strava/callback`,
    response_type: "code",
    approval_prompt: "auto",
    scope: "activity:write",
    state,
  });
  return { url: `${address}/oauth/${platform === "a" ? "mobile/" : ""}authorize?${query}`, state, verifier };
}

export type StravaReturn = { state: string } & ({ key: string } | { error: StravaAuthError });

const knownErrors: readonly StravaAuthError[] = ["denied", "scope", "exchange", "config"];

/** Reads the query with which the service sends the rider back; null for any other text. */
export function parseStravaReturn(text: string): StravaReturn | null {
  const query = new URLSearchParams(text);
  const [state, key, error] = ["state", "key", "error"].map((name) => query.get(name));
  if (query.get("strava") !== "1" || !state || !/^[awd]\.[\w-]{43}$/.test(state)) return null;
  if (error !== null) return { state, error: knownErrors.find((known) => known === error) ?? "exchange" };
  return isKey(key) ? { state, key } : { state, error: "exchange" };
}

/**
 * Returns the verifier that was kept when the rider left for Strava's page; undefined when this return isn't the answer
 * to that, or comes too late.
 */
export function verifierFor(state: string, pending: unknown, nowMs: number): string | undefined {
  const { state: asked, verifier, at } = membersOf(pending);
  const fits =
    asked === state &&
    typeof verifier === "string" &&
    /^[\w-]{43,128}$/.test(verifier) &&
    typeof at === "number" &&
    nowMs - at < patienceMs;
  return fits ? verifier : undefined;
}

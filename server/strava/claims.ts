import { createHash } from "node:crypto";
import { newToken } from "../storage/tokens";
import type { StravaLink } from "./exchange";

const patienceMs = 10 * 60_000;
/** Beyond this the oldest go, so that nobody can fill the memory. */
const mostWaiting = 1000;

interface Waiting {
  link: StravaLink;
  proof: string;
  endsAt: number;
}

/**
 * Tokens on their way to the device that asked for them. A key fetches them once, and only together with the secret
 * behind `proof`.
 */
export function openClaims(steadyNow: () => number) {
  /** Oldest first. */
  const waiting = new Map<string, Waiting>();
  const drop = () => {
    for (const [key, { endsAt }] of waiting) {
      if (endsAt > steadyNow() && waiting.size <= mostWaiting) return;
      waiting.delete(key);
    }
  };
  return {
    /** Returns the key. `proof` is the SHA-256 of the secret, in base64url. */
    keep(link: StravaLink, proof: string): string {
      const key = newToken();
      waiting.set(key, { link, proof, endsAt: steadyNow() + patienceMs });
      drop();
      return key;
    },
    take(key: string, secret: string): StravaLink | undefined {
      drop();
      const found = waiting.get(key);
      if (!found || createHash("sha256").update(secret).digest("base64url") !== found.proof) return undefined;
      waiting.delete(key);
      return found.link;
    },
  };
}

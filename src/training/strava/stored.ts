import { athleteName, isStravaToken, type StravaTokens } from "../../account/client/stravaTokens";
import { isPlainObject, membersOf } from "../../account/client/values";
import { finiteOr } from "../../core/numbers";
import type { StravaAccount, StravaJob, StravaJobs } from "./records";

/** Ids of rides, uploads and activities. */
export const isId = (value: unknown): value is string => typeof value === "string" && /^\d{1,20}$/.test(value);

const states: readonly unknown[] = ["queued", "processing", "done", "error"] satisfies StravaJob["state"][];

/** Reads the stored link; null when it isn't valid. */
export function parseAccount(stored: unknown): StravaAccount | null {
  if (!isPlainObject(stored)) return null;
  return { athlete: athleteName(stored.athlete), auto: stored.auto !== false, expired: stored.expired === true };
}

export function parseJobs(stored: unknown): StravaJobs {
  return new Map(
    Object.entries(membersOf(stored)).flatMap(([id, value]): [string, StravaJob][] => {
      const { state, uploadId, activityId, error, tries, at } = membersOf(value);
      if (!isId(id) || !states.includes(state)) return [];
      return [
        [
          id,
          {
            // Without its number, nobody can ask about an upload. It is sent again, and Strava recognises the ride.
            state: state === "processing" && !isId(uploadId) ? "queued" : (state as StravaJob["state"]),
            ...(isId(uploadId) && { uploadId }),
            ...(isId(activityId) && { activityId }),
            ...(typeof error === "string" && { error: error.slice(0, 200) }),
            tries: Math.max(0, Math.floor(finiteOr(tries, 0))),
            at: finiteOr(at, 0),
          },
        ],
      ];
    }),
  );
}

/** Reads tokens from a reply or from what an older version stored; null when they aren't valid. */
export function parseTokens(accessToken: unknown, refreshToken: unknown, expiresAt: unknown): StravaTokens | null {
  if (
    !isStravaToken(accessToken) ||
    !isStravaToken(refreshToken) ||
    !(Number.isFinite(expiresAt) && Number(expiresAt) > 0)
  )
    return null;
  return { accessToken, refreshToken, expiresAt: Math.floor(Number(expiresAt)) };
}

/** Reads a link as older versions stored it, with the tokens on the device. */
export function parseLegacyStravaLink(
  stored: unknown,
): { tokens: StravaTokens; athlete: string; auto: boolean } | null {
  const { tokens, athlete, auto, expired } = membersOf(stored);
  const { accessToken, refreshToken, expiresAt } = membersOf(tokens);
  const valid = parseTokens(accessToken, refreshToken, expiresAt);
  return valid && expired !== true ? { tokens: valid, athlete: athleteName(athlete), auto: auto !== false } : null;
}

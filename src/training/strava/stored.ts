import { athleteName, isStravaToken, type StravaTokens } from "../../account/client/stravaTokens";
import { isPlainObject, membersOf } from "../../account/client/values";
import { finiteOr } from "../../core/numbers";
import type { StravaAccount, StravaJob, StravaJobs } from "./records";

/** Ids of rides, uploads and activities. */
export const isId = (value: unknown): value is string => typeof value === "string" && /^\d{1,20}$/.test(value);

const states: readonly unknown[] = ["queued", "processing", "done", "error"] satisfies StravaJob["state"][];

/** What can't be read is left out, as everywhere below. */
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
            // Without its number nobody can ask for it; Strava knows the ride when it comes again.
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

/** A reply's or an older version's tokens. */
export function parseTokens(accessToken: unknown, refreshToken: unknown, expiresAt: unknown): StravaTokens | null {
  if (
    !isStravaToken(accessToken) ||
    !isStravaToken(refreshToken) ||
    !(Number.isFinite(expiresAt) && Number(expiresAt) > 0)
  )
    return null;
  return { accessToken, refreshToken, expiresAt: Math.floor(Number(expiresAt)) };
}

/** Older versions kept the tokens on the device. */
export function parseLegacyStravaLink(
  stored: unknown,
): { tokens: StravaTokens; athlete: string; auto: boolean } | null {
  const { tokens, athlete, auto, expired } = membersOf(stored);
  const { accessToken, refreshToken, expiresAt } = membersOf(tokens);
  const valid = parseTokens(accessToken, refreshToken, expiresAt);
  return valid && expired !== true ? { tokens: valid, athlete: athleteName(athlete), auto: auto !== false } : null;
}

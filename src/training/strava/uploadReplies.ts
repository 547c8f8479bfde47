import { membersOf } from "../../account/client/values";
import type { StravaJob } from "./records";
import { isId } from "./stored";

const idOf = (value: unknown): string | undefined => {
  const text = typeof value === "number" ? String(value) : value;
  return isId(text) ? text : undefined;
};

export type UploadStatus = { done: string } | { error: string } | { uploadId: string };

/** What Strava makes of a file; null when the reply says nothing about one. */
export function parseUploadStatus(reply: unknown): UploadStatus | null {
  const { id, id_str: idText, activity_id: activity, error } = membersOf(reply);
  const uploadId = idOf(typeof idText === "string" ? idText : typeof id === "number" ? id : undefined);
  if (!uploadId) return null;
  const activityId = idOf(activity) ?? (typeof error === "string" ? duplicateActivityId(error) : undefined);
  if (activityId) return { done: activityId };
  return typeof error === "string" && error.trim() !== "" ? { error: error.trim().slice(0, 200) } : { uploadId };
}

/**
 * Finds the id of the activity that Strava already has of this ride. The message links to the activity, or names its
 * number, as older messages did.
 */
export function duplicateActivityId(error: string): string | undefined {
  const blame = /duplicate.*/is.exec(error)?.[0] ?? "";
  return (
    /activit(?:y|ies)\/?\D{0,12}?(\d{4,20})/i.exec(blame)?.[1] ?? /duplicate of\D{0,40}?(\d{4,20})/i.exec(blame)?.[1]
  );
}

/** Why Strava didn't take a file, in its own words. */
export function uploadErrorText(status: number, reply: unknown): string {
  const { message, errors } = membersOf(reply);
  const details = Array.isArray(errors)
    ? errors.map((error) => {
        const { resource, field, code } = membersOf(error);
        return [resource, field, code].filter((part) => typeof part === "string" && part !== "").join(" ");
      })
    : [];
  return (
    [message, ...details]
      .filter((part) => typeof part === "string" && part !== "")
      .join(": ")
      .slice(0, 200) || `HTTP ${status}`
  );
}

const mostTries = 6;
const longestReadingMs = 3_600_000;

/**
 * Returns the job after a try that failed for no fault of the ride. While Strava reads a file, `at` stays the time when
 * that began.
 */
export function countTry(job: StravaJob, nowMs: number): StravaJob {
  const tries = job.tries + 1;
  if (tries >= mostTries) return { state: "error", error: "server", tries, at: nowMs };
  return { ...job, tries, at: job.state === "processing" ? job.at : nowMs };
}

export function applyUploadStatus({ state, tries, at }: StravaJob, status: UploadStatus, nowMs: number): StravaJob {
  if ("done" in status) return { state: "done", activityId: status.done, tries, at: nowMs };
  if ("error" in status) return { state: "error", error: status.error, tries, at: nowMs };
  return { state: "processing", uploadId: status.uploadId, tries, at: state === "processing" ? at : nowMs };
}

/**
 * Whether Strava has been reading a file for too long. An activity that was deleted is never reported as ready, and
 * asking on would use up the requests that all riders share.
 */
export const readsTooLong = ({ state, at }: StravaJob, nowMs: number): boolean =>
  state === "processing" && nowMs - at >= longestReadingMs;

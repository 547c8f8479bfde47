import { translate, type TextKey } from "../../i18n/translate";
import type { StravaJob } from "./records";
import { useStrava } from "./useStrava";

const waiting: Look = { text: "Wartet auf Strava", tone: "warn" };
interface Look {
  text: TextKey;
  tone: string;
}
const looks: Readonly<Record<StravaJob["state"], Look>> = {
  queued: waiting,
  processing: waiting,
  done: { text: "Bei Strava", tone: "ok" },
  error: { text: "Strava-Fehler", tone: "bad" },
};

/** Tells in a list whether a ride is at Strava. Renders nothing for a ride that was never to be uploaded. */
export function StravaRideBadge({ rideId }: { rideId: string }) {
  const job = useStrava().jobs.get(rideId);
  if (!job) return null;
  const { text, tone } = looks[job.state];
  return (
    <span className={`pill ${tone}`}>
      <span className="dot" />
      {translate(text)}
    </span>
  );
}

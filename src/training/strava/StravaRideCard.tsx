import { useContext } from "react";
import { translate } from "../../i18n/translate";
import { isLinked, type StravaJob } from "./records";
import { StravaRideBadge } from "./StravaRideBadge";
import { StravaContext, useStrava } from "./useStrava";
import "./strava.css";

/** Card for the page of a stored ride: uploads the ride to Strava, or links to it there. */
export function StravaRideCard({ rideId }: { rideId: string }) {
  const strava = useContext(StravaContext);
  const state = useStrava();
  const job = state.jobs.get(rideId);
  const linked = isLinked(state);
  if (!job && !linked) return null;
  const upload = (label: string) => (
    <button type="button" className="btn" onClick={() => strava.requestUpload(rideId)}>
      {label}
    </button>
  );
  return (
    <section className="card strava" aria-label="Strava">
      <div className="row">
        <h3>Strava</h3>
        {!job && upload(translate("Zu Strava hochladen"))}
        {job?.state === "done" && <StravaRideBadge rideId={rideId} />}
      </div>
      {job?.state === "done" && job.activityId && (
        <a href={strava.activityLink(job.activityId)} target="_blank" rel="noopener noreferrer">
          {translate("Bei Strava ansehen")}
        </a>
      )}
      {job?.state === "error" && (
        <div className="row">
          <FailureText job={job} />
          {linked && upload(translate("Erneut versuchen"))}
        </div>
      )}
      {job?.state === "processing" && <p role="status">{translate("Strava verarbeitet die Fahrt ...")}</p>}
      {job?.state === "queued" && <p role="status">{translate("Wartet auf das Hochladen zu Strava.")}</p>}
    </section>
  );
}

function FailureText({ job: { error } }: { job: StravaJob }) {
  if (error === "server") return <p role="status">{translate("Strava war mehrmals nicht erreichbar.")}</p>;
  return (
    <p role="status">
      {translate("Strava hat die Fahrt abgelehnt.")}
      {error && <small className="strava-why"> ({error})</small>}
    </p>
  );
}

import { useContext, useState } from "react";
import { translate, translateFormat } from "../../i18n/translate";
import { SegmentedControl } from "../../ui/SegmentedControl";
import { pendingJobIds, type StravaAccount, type StravaJobs } from "./records";
import { StravaConnectButton } from "./StravaConnectButton";
import { StravaContext } from "./useStrava";

/** Settings for riders whose account is linked with Strava. */
export function StravaLinkRows({
  account: { athlete, auto, expired },
  jobs,
}: {
  account: StravaAccount;
  jobs: StravaJobs;
}) {
  const strava = useContext(StravaContext);
  const [failed, setFailed] = useState(false);
  const unlink = async () => {
    setFailed(false);
    setFailed(!(await strava.unlink()));
  };
  const waiting = pendingJobIds(jobs).length;
  const label = translate("Automatisch hochladen");
  return (
    <>
      <div className="row">
        <span>{athlete ? translateFormat("Verbunden als {name}", { name: athlete }) : translate("Verbunden")}</span>
        <button type="button" className="btn" onClick={() => void unlink()}>
          {translate("Trennen")}
        </button>
      </div>
      {failed && (
        <p role="alert" className="strava-bad">
          {translate("Trennen geht nur mit Internet. Bitte später noch einmal.")}
        </p>
      )}
      {expired ? (
        <>
          <p>{translate("Verbindung abgelaufen. Bitte neu verbinden.")}</p>
          <StravaConnectButton />
        </>
      ) : (
        <div className="row">
          <span>{label}</span>
          <SegmentedControl
            label={label}
            options={[
              { value: "on", label: translate("An") },
              { value: "off", label: translate("Aus") },
            ]}
            value={auto ? "on" : "off"}
            onChange={(next) => strava.setAutoUpload(next === "on")}
          />
        </div>
      )}
      {waiting > 0 && (
        <p className="note">
          {waiting === 1
            ? translate("Eine Fahrt wartet auf das Hochladen.")
            : translateFormat("{n} Fahrten warten auf das Hochladen.", { n: waiting })}
        </p>
      )}
    </>
  );
}

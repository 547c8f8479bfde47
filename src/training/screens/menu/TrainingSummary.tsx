import { useState } from "react";
import { formatNumber } from "../../../i18n/format";
import { translate, translateFormat } from "../../../i18n/translate";
import { Illustration } from "../../../ui/Illustration";
import { useSettings } from "../../../ui/useSettings";
import { RideDetail } from "../../detail/RideDetail";
import { UnsavedRide } from "../../record/UnsavedRide";
import { useStored } from "../../record/useStored";
import { shortestRideS } from "../../records";
import type { FtpTestResult, TrainingResult } from "../trainingResult";
import { setFtp } from "./OwnValues";

/**
 * Result of a training ride. The button that leads on stands at the top, so that nobody has to pass the whole
 * evaluation first. The picture of a cheering rider is left out when storing the ride has failed, or nobody pedalled in
 * it.
 */
export function TrainingSummary({
  result: { ride, saved, ftp },
  onDone,
}: {
  result: TrainingResult;
  onDone: () => void;
}) {
  const { ftpW } = useSettings();
  const [isStored, onStored] = useStored(saved);
  const isLong = ride !== null && ride.durationS >= shortestRideS;
  const isLost = isLong && isStored === false;
  const isIdle = isLong && ride.distanceM === 0 && ride.avgPowerW === 0;
  const isMinor = isLost || typeof ftp?.ftpW === "number";
  const news = (
    <div className={`card summary-head${ftp || isLost ? " has-more" : ""}`}>
      {!isLost && !isIdle && (
        <Illustration
          name="hinweise/training-fertig"
          alt={translate("Radfahrer jubelt nach dem Training")}
          fit="cover"
          priority
        />
      )}
      <div className="summary-news">
        {ftp && <FtpResult result={ftp} />}
        {(!ftp || !isLong) && <h2>{translate("Fahrt beendet")}</h2>}
        {!isLong && <p>{translate("Kürzer als eine Minute, deshalb nicht gespeichert.")}</p>}
        {isLong && !isLost && <p role="status">{isStored ? translate("Im Verlauf gespeichert.") : "\u00a0"}</p>}
        {isLost && <UnsavedRide ride={ride} onStored={onStored} />}
        <div className="start-row">
          <button type="button" className={`btn${isMinor ? "" : " primary"}`} onClick={onDone}>
            {translate("Fertig")}
          </button>
        </div>
      </div>
    </div>
  );
  return isLong ? <RideDetail ride={ride} ftpW={ftpW} isStored={isStored === true} news={news} /> : news;
}

/** Result of an FTP test. Only here does a test change the FTP, and only when the rider says so. */
function FtpResult({ result: { ftpW, method, avgW, bestMinuteW } }: { result: FtpTestResult }) {
  const current = useSettings().ftpW;
  const [before] = useState(current);
  const [answer, setAnswer] = useState<"taken" | "dropped">();
  const is20Min = method === "20min";
  if (ftpW === null) {
    return (
      <div className="ftp-result">
        <h2>{translate("Ergebnis FTP-Test")}</h2>
        <p>
          {translate(
            is20Min
              ? "Für ein Ergebnis braucht es die vollen 20 Minuten."
              : "Der Test war zu kurz für ein Ergebnis. Fahre mindestens eine Minute.",
          )}
        </p>
      </div>
    );
  }
  return (
    <div className="ftp-result">
      <h2>{translate("Ergebnis FTP-Test")}</h2>
      <p className="ftp-value">
        {formatNumber(ftpW)}
        <small>W</small>
      </p>
      <p>{translateFormat("bisher {w} W", { w: formatNumber(before) })}</p>
      <p className="note">
        {is20Min
          ? translateFormat("95 % deines Mittels über 20 Minuten ({w} W).", { w: avgW ?? 0 })
          : translateFormat("75 % deiner besten Minute ({w} W).", { w: bestMinuteW ?? 0 })}
      </p>
      {answer ? (
        <p role="status">{translate(answer === "taken" ? "Neue FTP gespeichert." : "FTP unverändert.")}</p>
      ) : (
        <div className="actions">
          <button
            type="button"
            className="btn primary"
            onClick={() => {
              setFtp(ftpW);
              setAnswer("taken");
            }}
          >
            {translate("Übernehmen")}
          </button>
          <button type="button" className="btn" onClick={() => setAnswer("dropped")}>
            {translate("Verwerfen")}
          </button>
        </div>
      )}
    </div>
  );
}

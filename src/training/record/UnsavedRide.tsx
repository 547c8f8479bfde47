import { useState } from "react";
import { translate } from "../../i18n/translate";
import { exportFileName } from "../analysis/exportTexts";
import { fitMimeType, writeFitActivity } from "../export/fitActivity";
import { saveOrShareFile } from "../export/handOff";
import { useHandOver } from "../export/useHandOver";
import type { RideRecord } from "../records";
import { saveRide } from "./rideHistory";

interface Props {
  ride: RideRecord;
  /** Called when another try has worked. */
  onStored: () => void;
  /** Stores the ride, and tells whether that worked. Never rejects. */
  save?: (ride: RideRecord) => Promise<boolean>;
}

/** The same function at every render, so that React calls it only once. */
const takeFocus = (button: HTMLButtonElement | null) => button?.focus();

/**
 * Says that a ride could not be stored, and offers another try or a file. It takes the focus, since the next press
 * might otherwise leave the page.
 */
export function UnsavedRide({ ride, onStored, save = saveRide }: Props) {
  const { isBusy, message, setMessage, handOver } = useHandOver();
  const [isTrying, setTrying] = useState(false);
  const retry = async () => {
    if (isTrying) return;
    setTrying(true);
    setMessage(undefined);
    const isStored = await save(ride);
    setTrying(false);
    if (isStored) onStored();
    else setMessage({ text: translate("Das hat nicht geklappt. Bitte noch einmal versuchen."), ok: false });
  };
  const saveFile = () =>
    handOver(async () =>
      saveOrShareFile(
        `${exportFileName(ride.startedAt)}.fit`,
        fitMimeType,
        writeFitActivity(ride, { ftpW: ride.ftpW }),
      ),
    );
  return (
    <div className="banner bad">
      <p role="alert">{translate("Fahrt konnte nicht gespeichert werden.")}</p>
      <div className="actions">
        <button
          ref={takeFocus}
          type="button"
          className="btn primary"
          aria-disabled={isTrying}
          onClick={() => void retry()}
        >
          {translate(isTrying ? "Bitte warten ..." : "Erneut versuchen")}
        </button>
        <button type="button" className="btn" disabled={isBusy} onClick={() => void saveFile()}>
          {translate("Als Datei speichern")}
        </button>
      </div>
      {message && <p role="status">{message.text}</p>}
    </div>
  );
}

import { useState } from "react";
import { translate, type TextKey } from "../../i18n/translate";
import { describeRide, exportFileName, exportTitle } from "../analysis/exportTexts";
import type { RideAnalysis } from "../analysis/rideAnalysis";
import { fitMimeType, writeFitActivity } from "../export/fitActivity";
import { canShareFiles, copyText, saveOrShareFile, stravaUploadPage } from "../export/handOff";
import { tcxMimeType, writeTcx } from "../export/tcx";
import { useHandOver } from "../export/useHandOver";
import type { RideRecord } from "../records";
import { useSharePicture } from "./useSharePicture";
import "./share.css";

interface Props {
  ride: RideRecord;
  analysis: RideAnalysis;
  ftpW: number;
  /** Durations at which the ride beat all others, null until they are known. Both text and picture mention them. */
  newDurations: readonly number[] | null;
}

/** Leads through an upload by hand: the file, Strava's page, then title and text. */
export function ShareCard({ ride, analysis, ftpW, newDurations }: Props) {
  const [title, setTitle] = useState(() => exportTitle(ride));
  const [edited, setEdited] = useState<string>();
  const { isBusy, message, setMessage, handOver } = useHandOver();
  const [canShare] = useState(canShareFiles);
  const picture = useSharePicture(ride, analysis, title, newDurations);
  const description = edited ?? (newDurations ? describeRide(analysis, newDurations) : "");
  const fileName = exportFileName(ride.startedAt);

  const handFit = (mode: "save" | "share") =>
    handOver(async () => saveOrShareFile(`${fileName}.fit`, fitMimeType, writeFitActivity(ride, { ftpW }), mode));
  const handTcx = () =>
    handOver(async () =>
      saveOrShareFile(`${fileName}.tcx`, tcxMimeType, writeTcx(ride, { notes: description || title })),
    );
  const handPicture = () =>
    handOver(async () => (picture ? saveOrShareFile(`${fileName}.png`, "image/png", picture.png) : "unsupported"));
  const copy = async (text: string) => {
    const ok = await copyText(text);
    setMessage({ ok, text: translate(ok ? "Kopiert." : "Kopieren nicht möglich. Bitte Text markieren und kopieren.") });
  };
  const fileButton = (label: TextKey, onClick: () => Promise<void>, className = "btn") => (
    <button type="button" className={className} disabled={isBusy} onClick={() => void onClick()}>
      {translate(label)}
    </button>
  );

  return (
    <section className="card share" aria-labelledby="share-title">
      <h3 id="share-title">{translate("Bei Strava teilen")}</h3>
      <div className="share-steps">
        <ol>
          <li>
            {translate("Fahrt als Datei speichern")}
            <div className="actions">
              {fileButton("Speichern", () => handFit("save"))}
              {canShare && fileButton("Teilen", () => handFit("share"))}
            </div>
          </li>
          <li>
            {translate("Bei Strava auf Hochladen gehen und die Datei wählen")}
            <div className="actions">
              <a className="btn" href={stravaUploadPage} target="_blank" rel="noopener noreferrer">
                {translate("Strava öffnen")}
              </a>
            </div>
          </li>
          <li>{translate("Titel und Text kopieren und dort einfügen")}</li>
        </ol>
        <p className={`share-message ${message?.ok ? "ok" : "warn"}`} role="status">
          {message?.text}
        </p>
        <p className="note">
          {translate(
            "Auf dem Handy klappt das Hochladen am besten im Browser. Sonst die Datei teilen, etwa per Mail, und am Computer hochladen.",
          )}
        </p>
        <div className="field">
          <label htmlFor="share-name">{translate("Titel")}</label>
          <input id="share-name" type="text" value={title} onChange={({ target }) => setTitle(target.value)} />
        </div>
        <div className="field">
          <label htmlFor="share-text">{translate("Beschreibung")}</label>
          <textarea id="share-text" rows={12} value={description} onChange={({ target }) => setEdited(target.value)} />
        </div>
        <div className="actions">
          <button type="button" className="btn" onClick={() => void copy(title)}>
            {translate("Titel kopieren")}
          </button>
          <button type="button" className="btn" onClick={() => void copy(description)}>
            {translate("Text kopieren")}
          </button>
        </div>
        <details>
          <summary>{translate("Weitere Formate")}</summary>
          <p className="note">{translate("Nur nötig, wenn die gespeicherte Datei nicht angenommen wird.")}</p>
          {fileButton("Anderes Format (TCX)", handTcx)}
        </details>
      </div>
      <div className="share-picture">
        {picture ? <img src={picture.url} alt={translate("Vorschau des Bildes")} /> : <div className="no-picture" />}
        <button type="button" className="btn" disabled={isBusy || !picture} onClick={() => void handPicture()}>
          {translate("Bild speichern")}
        </button>
      </div>
    </section>
  );
}

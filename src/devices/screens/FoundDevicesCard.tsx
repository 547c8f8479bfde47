import { translate, type TextKey } from "../../i18n/translate";
import type { DeviceKind, FoundDevice } from "../foundDevices";
import type { Finder } from "./useDeviceFinder";

const kindNames: Readonly<Record<DeviceKind, TextKey>> = { trainer: "Trainer", hr: "Pulsgurt", cadence: "Trittsensor", controller: "Controller" };

/** What a scan has heard; in the Android app only. */
export function FoundDevicesCard({ finder }: { finder: Finder }) {
  const { scanning, found, busy } = finder;
  if (!scanning && found.length === 0) return null;
  return (
    <div className="card">
      <div className="row">
        <h4>{translate("Gefundene Geräte")}</h4>
        {scanning && <button type="button" className="btn ghost" onClick={finder.stop}>{translate("Suche stoppen")}</button>}
      </div>
      {found.map((device) => (
        <button key={device.deviceId} type="button" className="btn found-device" disabled={busy !== null} onClick={() => void finder.connect(device)}>
          <span className="pill">{translate(device.proto === "sensor" ? "Sensor" : kindNames[device.kind])}</span>
          <span className="found-device-name">{nameWithSide(device)}</span>
          <span>{translate(busy === device.deviceId ? "Verbinde ..." : "Verbinden")}</span>
        </button>
      ))}
      {scanning && found.length === 0 && <p className="row-start" role="status"><span className="spinner" />{translate("Suche läuft ...")}</p>}
    </div>
  );
}

function nameWithSide({ name, advert }: FoundDevice): string {
  const side = advert?.side;
  return side === "left" ? `${name} ${translate("links")}` : side === "right" ? `${name} ${translate("rechts")}` : name;
}

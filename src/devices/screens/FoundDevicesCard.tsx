import { useEffect, useRef } from "react";
import { translate, type TextKey } from "../../i18n/translate";
import { prefersReducedMotion } from "../../ui/reducedMotion";
import type { DeviceKind, FoundDevice } from "../foundDevices";
import type { Finder } from "../useDeviceFinder";

const kindNames: Readonly<Record<DeviceKind, TextKey>> = {
  trainer: "Trainer",
  hr: "Pulsgurt",
  cadence: "Trittsensor",
  controller: "Controller",
};

/** Devices that a scan has found. Only the Android app scans. */
export function FoundDevicesCard({ finder }: { finder: Finder }) {
  const { scanning, found, busy } = finder;
  const card = useRef<HTMLDivElement>(null);
  // On a phone, this card lies below the button that was pressed, out of sight.
  useEffect(() => {
    if (scanning) card.current?.scrollIntoView({ behavior: prefersReducedMotion() ? "instant" : "smooth" });
  }, [scanning]);
  if (!scanning && found.length === 0) return null;
  return (
    <div className="card found-devices" ref={card}>
      <div className="row">
        <h4>{translate("Gefundene Geräte")}</h4>
        {scanning && (
          <button type="button" className="btn ghost" onClick={finder.stop}>
            {translate("Suche stoppen")}
          </button>
        )}
      </div>
      {found.map((device) => (
        <button
          key={device.deviceId}
          type="button"
          className="btn found-device"
          disabled={busy !== null}
          onClick={() => void finder.connect(device)}
        >
          <span className="found-device-name">
            <span className="pill">{translate(device.proto === "sensor" ? "Sensor" : kindNames[device.kind])}</span>
            <span>{nameWithSide(device)}</span>
          </span>
          <span>{translate(busy === device.deviceId ? "Verbinde ..." : "Verbinden")}</span>
        </button>
      ))}
      {scanning && found.length === 0 && (
        <p className="row-start" role="status">
          <span className="spinner" />
          {translate("Suche läuft ...")}
        </p>
      )}
    </div>
  );
}

function nameWithSide({ name, advert }: FoundDevice): string {
  const side = advert?.side;
  return side === "left" ? `${name} ${translate("links")}` : side === "right" ? `${name} ${translate("rechts")}` : name;
}

import type { ReactNode } from "react";
import type { DeviceState } from "../../core/records";
import { isNative } from "../../core/platform";
import { translate, type TextKey } from "../../i18n/translate";
import { StatusPill } from "../../ui/StatusPill";
import { bluetoothSupported } from "../bluetooth/bluetooth";
import type { DeviceKind } from "../foundDevices";
import { DeviceIcon } from "./DeviceIcon";
import type { Finder } from "../useDeviceFinder";

interface TileProps {
  kind: DeviceKind;
  title: string;
  state: DeviceState;
  sub: string;
  /** Measured value, formatted for display. */
  value?: string;
  unit?: string;
  hint?: string;
  /** The icon beats like a heart. */
  beats?: boolean;
  /** Buttons for the device. */
  children: ReactNode;
}

export function DeviceTile({ kind, title, state, sub, value, unit, hint, beats, children }: TileProps) {
  return (
    <div className={`card device-tile ${state}${beats ? " beats" : ""}`} role="group" aria-label={title}>
      <DeviceIcon kind={kind} />
      <div className="device-tile-name">
        <h4>{title}</h4>
        <StatusPill state={state} />
      </div>
      {value !== undefined && (
        <p className="device-tile-value">
          <b>{value}</b> {unit}
        </p>
      )}
      <div className="device-tile-more">
        <div className="device-tile-text">
          <p>{sub}</p>
          {hint && <p className="note">{hint}</p>}
        </div>
        {children}
      </div>
    </div>
  );
}

interface ButtonProps {
  finder: Finder;
  kind: DeviceKind;
  label?: TextKey;
  primary?: boolean;
  /** Given while there is a device to remove. */
  onDisconnect?: () => void;
}

export function DeviceTileButton({ finder, kind, label = "Verbinden", primary, onDisconnect }: ButtonProps) {
  if (onDisconnect)
    return (
      <button type="button" className="btn" onClick={onDisconnect}>
        {translate("Trennen")}
      </button>
    );
  const isBusy = finder.picking === kind || finder.busy !== null;
  const canConnect = bluetoothSupported();
  const text: TextKey = isBusy ? "Verbinde ..." : !isNative() ? label : finder.scanning ? "Suche stoppen" : "Suchen";
  return (
    <div className="device-tile-button">
      <button
        type="button"
        className={`btn${primary ? " primary" : ""}`}
        disabled={isBusy || !canConnect}
        onClick={() => void finder.add(kind)}
      >
        {translate(text)}
      </button>
      {!canConnect && <p className="note">{translate("Dieser Browser kann kein Bluetooth")}</p>}
    </div>
  );
}

import { useState } from "react";
import { translate } from "../i18n/translate";
import { bluetoothSupported } from "./bluetooth/bluetooth";
import { deviceMessage } from "./deviceMessages";
import { useDeviceFinder } from "./useDeviceFinder";
import { useSimulator } from "./useSimulator";

/** For somebody who already is in a ride: both ways to pedal after all, without leaving it. */
export function TrainerOffer() {
  const [fault, setFault] = useState("");
  const { add, connect, found, scanning, busy, picking } = useDeviceFinder(setFault);
  const simulator = useSimulator();
  const isBusy = busy !== null || picking !== null;
  const search = () => {
    setFault("");
    void add("trainer");
  };
  // The keys stay with the ride: a click leaves the focus where it was.
  return (
    <div className="actions trainer-offer" onMouseDown={(event) => event.preventDefault()}>
      {found.map(
        (device) =>
          device.kind === "trainer" && (
            <button
              key={device.deviceId}
              type="button"
              className="btn primary"
              disabled={isBusy}
              onClick={() => void connect(device)}
            >
              {device.name}
            </button>
          ),
      )}
      {bluetoothSupported() && (
        <button type="button" className="btn" disabled={isBusy} onClick={search}>
          {translate(isBusy ? "Verbinde ..." : scanning ? "Suche stoppen" : "Trainer verbinden")}
        </button>
      )}
      <button type="button" className="btn" disabled={simulator.state === "connecting"} onClick={simulator.connect}>
        {translate("Ohne Rad testen")}
      </button>
      {fault && <p role="alert">{deviceMessage(fault)}</p>}
    </div>
  );
}

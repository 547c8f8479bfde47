import { useState } from "react";
import { translate } from "../i18n/translate";
import { bluetoothSupported } from "./bluetooth/bluetooth";
import { deviceMessage } from "./deviceMessages";
import { useDeviceFinder } from "./useDeviceFinder";
import { useSimulator } from "./useSimulator";

/** For a rider without a trainer in the middle of a ride: connects one, or the simulator, without leaving the ride. */
export function TrainerOffer() {
  const [fault, setFault] = useState("");
  const { add, connect, found, scanning, busy, picking } = useDeviceFinder(setFault);
  const simulator = useSimulator();
  const isBusy = busy !== null || picking !== null;
  const search = () => {
    setFault("");
    void add("trainer");
  };
  // A click must not take the focus, so that keys keep controlling the ride.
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

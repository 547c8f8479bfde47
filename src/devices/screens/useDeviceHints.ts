import { useEffect, useState, useSyncExternalStore } from "react";
import { deviceLogChanged, deviceLogEntries } from "../../core/deviceLog";
import { isNative } from "../../core/platform";
import { useTrainerHub } from "../../ui/useTrainerHub";
import { deviceHints, type DeviceHint } from "../diagnostics/deviceHints";
import { currentEnvironment } from "../diagnostics/environment";
import { otherTabCount, otherTabsChanged } from "../diagnostics/tabGuard";

const refreshMs = 3000;

/** What keeps the rider's devices from working right now. */
export function useDeviceHints(): DeviceHint[] {
  const { trainer, heartRate, live } = useTrainerHub();
  const otherTabs = useOtherTabCount();
  const btOn = useBluetoothAvailable();
  const now = useClock();
  const trainerSince = useTimeOfState(trainer?.state, now);
  const strapSince = useTimeOfState(heartRate?.state, now);
  return deviceHints({
    env: currentEnvironment(isNative()),
    btOn,
    otherTabs,
    log: deviceLogEntries(),
    now,
    trainer:
      trainer && trainer.kind !== "sim"
        ? { state: trainer.state, connectedMs: now - trainerSince, sampleAgoMs: now - live.lastSampleAt }
        : null,
    heartRate: heartRate && { state: heartRate.state, connectedMs: now - strapSince, bpm: live.heartRateBpm },
  });
}

const listenToTabs = (notify: () => void) => otherTabsChanged.on(notify);

export function useOtherTabCount(): number {
  return useSyncExternalStore(listenToTabs, otherTabCount);
}

/** Returns when the component first saw the present value, on the clock of `now`. */
export function useTimeOfState(value: unknown, now: number): number {
  const [seen, setSeen] = useState({ value, at: now });
  if (seen.value === value) return seen.at;
  setSeen({ value, at: now });
  return now;
}

/** Whether Bluetooth is switched on; null while the platform doesn't say. */
export function useBluetoothAvailable(): boolean | null {
  const [isAvailable, setAvailable] = useState<boolean | null>(null);
  useEffect(() => {
    const radio = isNative() ? undefined : navigator.bluetooth;
    if (!radio?.getAvailability) return undefined;
    let isShown = true;
    const onChange = (event: Event & { value?: unknown }) => {
      if (typeof event.value === "boolean") setAvailable(event.value);
    };
    radio.getAvailability().then(
      (answer) => {
        if (isShown) setAvailable(answer);
      },
      () => {},
    );
    radio.addEventListener("availabilitychanged", onChange);
    return () => {
      isShown = false;
      radio.removeEventListener("availabilitychanged", onChange);
    };
  }, []);
  return isAvailable;
}

/** The wall clock, read anew with every line of the log, and every 3 s: some hints come and go by time alone. */
function useClock(): number {
  const [now, setNow] = useState(() => Date.now());
  useEffect(() => {
    const read = () => setNow(Date.now());
    const timer = setInterval(read, refreshMs);
    const stopLog = deviceLogChanged.on(read);
    return () => {
      clearInterval(timer);
      stopLog();
    };
  }, []);
  return now;
}

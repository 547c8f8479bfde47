import { useEffect, useEffectEvent, useState, useSyncExternalStore } from "react";
import { isNative } from "../core/platform";
import { connectDevice, requestDeviceOfKind, scanDevices } from "./deviceConnector";
import { DeviceFinder, type FinderState } from "./deviceFinder";
import { bluetoothErrorText } from "./deviceMessages";

export type Finder = FinderState & Pick<DeviceFinder, "add" | "connect" | "stop">;

/**
 * Finds and connects devices for a screen; a running scan ends with it. `showError` gets a text for `deviceMessage`.
 */
export function useDeviceFinder(showError: (text: string) => void): Finder {
  const [finder] = useState(
    () =>
      new DeviceFinder({ scanDevices, requestDeviceOfKind, connectDevice }, isNative(), (error) =>
        showError(bluetoothErrorText(error)),
      ),
  );
  const [listen] = useState(() => (notify: () => void) => finder.onChange.on(notify));
  const state = useSyncExternalStore(listen, () => finder.state);
  const stop = useEffectEvent(finder.stop);
  useEffect(() => () => stop(), []);
  const { add, connect } = finder;
  return { ...state, add, connect, stop: finder.stop };
}

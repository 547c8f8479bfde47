import { BleClient, BluetoothLe } from "@capacitor-community/bluetooth-le";
import { isNative } from "../../core/platform";
import type { Central, LastWrite } from "./central";

/**
 * How long a closing tab is held up after each last write, and how often it writes. Chromium loses some of what a tab
 * writes in its last milliseconds, and the radio refuses a write while it is still busy.
 */
const stayMs = 100;
const tries = 2;

/**
 * The browser's side of the Bluetooth package. The package's own object passes this call on as well, but its types
 * leave it out.
 */
interface BrowserHalf {
  getCharacteristic(place: {
    deviceId: string;
    service: string;
    characteristic: string;
  }): Promise<BluetoothRemoteGATTCharacteristic>;
}

async function holdLastWrite(deviceId: string, service: string, characteristic: string): Promise<LastWrite> {
  // The app needs no wait: it writes in one step, and its page is hidden long before it ends.
  if (isNative())
    return (value) => {
      platformCentral.write(deviceId, service, characteristic, value).catch(() => {});
    };
  const held = await (BluetoothLe as unknown as BrowserHalf).getCharacteristic({ deviceId, service, characteristic });
  return (value) => {
    for (let i = 0; i < tries; i++) {
      held.writeValueWithResponse(value).catch(() => {});
      const writtenAt = performance.now();
      while (performance.now() - writtenAt < stayMs);
    }
  };
}

/** The Bluetooth package's client with `holdLastWrite`, which it lacks. */
export const platformCentral: Central = Object.assign(Object.create(BleClient) as typeof BleClient, { holdLastWrite });

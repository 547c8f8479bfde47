import { BleClient, BluetoothLe } from "@capacitor-community/bluetooth-le";
import { isNative } from "../../core/platform";
import type { Central, LastWrite } from "./central";

/** Chromium loses some of what a closing tab writes in its last milliseconds, and a radio refuses what comes while it is still busy. */
const stayMs = 100;
const tries = 2;

/** The half of the package that runs in browsers. Its calls pass through the package's own object, this one without a type. */
interface BrowserHalf {
  getCharacteristic(place: {
    deviceId: string;
    service: string;
    characteristic: string;
  }): Promise<BluetoothRemoteGATTCharacteristic>;
}

async function holdLastWrite(deviceId: string, service: string, characteristic: string): Promise<LastWrite> {
  // The app writes in one step, and its page is hidden long before it ends.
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

/** The platform's Bluetooth, and what its package lacks. */
export const platformCentral: Central = Object.assign(Object.create(BleClient) as typeof BleClient, { holdLastWrite });

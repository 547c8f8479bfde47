import type { BleClientInterface } from "@capacitor-community/bluetooth-le";

/** What the program asks of the platform's Bluetooth. Tests hand in devices of their own. */
export interface Central extends Pick<
  BleClientInterface,
  "initialize" | "requestDevice" | "requestLEScan" | "stopLEScan" | "connect" | "disconnect" | "getServices"
  | "read" | "write" | "writeWithoutResponse" | "startNotifications"
> {
  disableQueue(): void;
}

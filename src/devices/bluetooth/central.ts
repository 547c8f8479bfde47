import type { BleClientInterface } from "@capacitor-community/bluetooth-le";

/** Writes before it returns, and doesn't wait for an answer: nobody will be there to hear it. */
export type LastWrite = (value: DataView<ArrayBuffer>) => void;

/** What the program asks of the platform's Bluetooth. Tests hand in devices of their own. */
export interface Central extends Pick<
  BleClientInterface,
  | "initialize"
  | "requestDevice"
  | "requestLEScan"
  | "stopLEScan"
  | "connect"
  | "disconnect"
  | "getServices"
  | "read"
  | "write"
  | "writeWithoutResponse"
  | "startNotifications"
> {
  disableQueue(): void;
  /** Prepares a write for the moment in which the page goes away. It holds for this connection. */
  holdLastWrite(deviceId: string, service: string, characteristic: string): Promise<LastWrite>;
}

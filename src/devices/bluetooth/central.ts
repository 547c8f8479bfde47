import type { BleClientInterface } from "@capacitor-community/bluetooth-le";

/**
 * Writes a value while the page goes away: before the call returns, and without waiting for an answer, since nobody
 * will be there to hear it.
 */
export type LastWrite = (value: DataView<ArrayBuffer>) => void;

/** The part of the platform's Bluetooth that the program uses. Tests pass a fake one. */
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
  /** Prepares a write for the moment in which the page goes away. It is only good for the present connection. */
  holdLastWrite(deviceId: string, service: string, characteristic: string): Promise<LastWrite>;
}

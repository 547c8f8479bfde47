/**
 * Keeps the sign-in token, encrypted by the operating system. The page of the main window finds it as the global
 * `tarnwellVault`.
 */
export interface DesktopVault {
  load(): Promise<unknown>;
  save(token: string): Promise<unknown>;
  clear(): Promise<unknown>;
}

export interface FoundDevice {
  id: string;
  /** Empty when the device reports none. */
  name: string;
}

/**
 * Connects the window "Gerät wählen", in which riders choose a Bluetooth device, with the main process. Its page finds
 * this as the global `picker`.
 */
export interface DevicePicker {
  /** The handler gets all devices found so far, each time there is something new. */
  onDevices(handler: (devices: readonly FoundDevice[]) => void): void;
  choose(id: string): void;
  cancel(): void;
}

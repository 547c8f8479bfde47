/** The main window's page finds it as `tarnwellVault`: the system encrypts what it stores. */
export interface DesktopVault {
  load(): Promise<unknown>;
  save(token: string): Promise<unknown>;
  clear(): Promise<unknown>;
}

export interface FoundDevice {
  id: string;
  /** Empty when the device doesn't say. */
  name: string;
}

/** The page of the window "Gerät wählen" finds it as `picker`. */
export interface DevicePicker {
  /** Called with all devices found so far, each time there is something new. */
  onDevices(handler: (devices: readonly FoundDevice[]) => void): void;
  choose(id: string): void;
  cancel(): void;
}

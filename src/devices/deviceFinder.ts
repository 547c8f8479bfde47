import { Disposer } from "../core/disposer";
import { Emitter } from "../core/emitter";
import type { DeviceConnector } from "./deviceConnector";
import type { DeviceKind, FoundDevice } from "./foundDevices";

export interface FinderState {
  readonly scanning: boolean;
  /** In the order in which they were heard. */
  readonly found: readonly FoundDevice[];
  /** Id of the device being connected. */
  readonly busy: string | null;
  /** Kind of device that the platform's chooser was opened for. */
  readonly picking: DeviceKind | null;
}

type Connector = Pick<DeviceConnector, "scanDevices" | "requestDeviceOfKind" | "connectDevice">;

const scanMs = 15_000;

/**
 * How the rider adds a device: the Android app lists what it hears, everywhere else the platform's chooser asks for
 * one.
 */
export class DeviceFinder {
  readonly onChange = new Emitter();
  readonly #connector: Connector;
  readonly #isNative: boolean;
  readonly #showError: (error: unknown) => void;
  #state: FinderState = { scanning: false, found: [], busy: null, picking: null };
  #scan: Disposer | undefined;

  constructor(connector: Connector, isInApp: boolean, showError: (error: unknown) => void) {
    this.#connector = connector;
    this.#isNative = isInApp;
    this.#showError = showError;
  }

  /** The present state: a new object after every change, never an edited one. */
  get state(): FinderState {
    return this.#state;
  }

  /** Looks for a device. In the Android app, one scan finds all kinds, and the next call ends it. */
  add = async (kind: DeviceKind): Promise<void> => {
    if (!this.#isNative) await this.#request(kind);
    else if (this.#scan) this.stop();
    else await this.#startScan();
  };

  connect = async (device: FoundDevice): Promise<void> => {
    this.#set({ busy: device.deviceId });
    this.stop();
    await this.#connector.connectDevice(device).catch(this.#showError);
    this.#set({ busy: null });
  };

  /** Also ends a scan that is still starting. */
  stop = (): void => {
    const scan = this.#scan;
    if (!scan) return;
    this.#scan = undefined;
    this.#set({ scanning: false });
    scan.dispose();
  };

  async #startScan(): Promise<void> {
    const scan = (this.#scan = new Disposer());
    this.#set({ scanning: true, found: [] });
    try {
      const end = await this.#connector.scanDevices((device) => {
        if (this.#scan === scan) this.#set({ found: [...this.#state.found, device] });
      });
      scan.defer(() => {
        end().catch(() => {});
      });
      const timer = setTimeout(this.stop, scanMs);
      scan.defer(() => clearTimeout(timer));
    } catch (error) {
      if (this.#scan === scan) this.stop();
      this.#showError(error);
    }
  }

  async #request(kind: DeviceKind): Promise<void> {
    this.#set({ picking: kind });
    const device = await this.#connector.requestDeviceOfKind(kind).catch((error: unknown) => {
      if (!isChooserClosed(error)) this.#showError(error);
    });
    if (device) await this.connect(device);
    // The rider may have gone on to the chooser of another kind.
    if (this.#state.picking === kind) this.#set({ picking: null });
  }

  #set(change: Partial<FinderState>): void {
    this.#state = { ...this.#state, ...change };
    this.onChange.emit();
  }
}

const isChooserClosed = (error: unknown) => /cancel|abgebrochen|NotFoundError/i.test(String(error));

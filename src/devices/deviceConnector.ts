import { logDevice } from "../core/deviceLog";
import { isNative } from "../core/platform";
import type { DeviceDriver } from "../core/records";
import { trainerHub, type TrainerHub } from "../core/trainerHub";
import { bluetooth, bluetoothSupported, type Bluetooth } from "./bluetooth/bluetooth";
import { errorText } from "./bluetooth/timeout";
import { HandlebarController } from "./controllers/handlebarController";
import { KeyboardController } from "./controllers/keyboardController";
import { classifyAdvert, deviceChoices, trainerProtocolOf, type DeviceKind, type FoundDevice } from "./foundDevices";
import { LinkedDriver } from "./linkedDriver";
import {
  loadSavedDevices,
  saveSavedDevices,
  sensorKinds,
  type SavedDevices,
  type SensorKind,
  type TextPlace,
} from "./savedDevices";
import { CadenceSensor } from "./sensors/cadenceSensor";
import { HeartRateStrap } from "./sensors/heartRateStrap";
import { SensorTrainer } from "./sensors/sensorTrainer";
import { SimTrainer } from "./sensors/simTrainer";
import { FtmsTrainer } from "./trainer/ftmsTrainer";

/** Finds devices, connects them to the hub, and remembers those that worked. */
export class DeviceConnector {
  readonly #hub: TrainerHub;
  readonly #bluetooth: Bluetooth;
  readonly #memory: TextPlace | undefined;
  #reconnected: Promise<void> | undefined;

  /** `memory` is the page's own storage unless a test says otherwise. */
  constructor(hub: TrainerHub, through: Bluetooth, memory?: TextPlace) {
    this.#hub = hub;
    this.#bluetooth = through;
    this.#memory = memory;
  }

  /** Scans for devices and reports each one once. Returns the function that ends the scan. */
  scanDevices = (onFound: (found: FoundDevice) => void): Promise<() => Promise<void>> => {
    const known = new Set<string>();
    return this.#bluetooth.startScan({ allowDuplicates: false }, (result) => {
      const found = classifyAdvert(result);
      if (!found || known.has(found.deviceId)) return;
      known.add(found.deviceId);
      onFound(found);
    });
  };

  /** Opens the platform's chooser, which browsers only do after a click or a key. Rejects when the rider closes it. */
  requestDeviceOfKind = async (kind: DeviceKind): Promise<FoundDevice> => {
    const { options, name } = deviceChoices[kind];
    const device = await this.#bluetooth.chooseDevice(options);
    return { deviceId: device.deviceId, name: device.name || name, kind };
  };

  /**
   * Rejects when the device can't be connected. Its driver, if there is one by then, stays in the hub in the state
   * `error`.
   */
  connectDevice = (found: FoundDevice): Promise<void> => {
    const { kind, deviceId: id, name } = found;
    if (kind === "trainer") return this.#connectTrainer(found);
    if (kind === "controller") return this.#connectController(found);
    return this.#connect(this.#sensors[kind](id, name), () => ({ [kind]: { id, name } }));
  };

  /** Creates the driver of a sensor and puts it into the hub. */
  readonly #sensors: Record<SensorKind, (id: string, name: string) => DeviceDriver> = {
    hr: (id, name) => {
      const strap = new HeartRateStrap(id, name, this.#bluetooth);
      this.#hub.setHeartRate(strap);
      return strap;
    },
    cadence: (id, name) => {
      const sensor = new CadenceSensor(id, name, this.#bluetooth);
      this.#hub.setCadenceSensor(sensor);
      return sensor;
    },
  };

  /** Connects everything remembered, all at once. Only the first call does something. */
  reconnectSavedDevices = (): Promise<void> => (this.#reconnected ??= this.#reconnect());

  async #reconnect(): Promise<void> {
    const { trainer, controllers = [], ...sensors } = loadSavedDevices(this.#memory);
    // The trainer comes first. On Android, devices connect one after the other, and it would wait for each controller
    // that is off.
    const devices: FoundDevice[] = trainer
      ? [{ deviceId: trainer.id, name: trainer.name, kind: "trainer", proto: trainer.proto }]
      : [];
    for (const kind of sensorKinds) {
      const sensor = sensors[kind];
      if (sensor) devices.push({ deviceId: sensor.id, name: sensor.name, kind });
    }
    for (const { id, ...saved } of controllers) devices.push({ deviceId: id, kind: "controller", ...saved });
    await Promise.all(
      devices.map((device) =>
        this.connectDevice(device).catch((error: unknown) => {
          logDevice("error", "Start", `${device.name}: ${errorText(error)}`);
        }),
      ),
    );
  }

  connectSimulatedTrainer = async (): Promise<SimTrainer> => {
    const trainer = new SimTrainer();
    this.#hub.setTrainer(trainer);
    await trainer.connect();
    return trainer;
  };

  /** Connects a simulated controller for each hand that has none yet. Returns the new ones. */
  connectSimulatedControllers = async (): Promise<KeyboardController[]> => {
    const missing = (["left", "right"] as const).filter(
      (side) => !this.#hub.controllers.some((one) => one.kind === "sim" && one.side === side),
    );
    const controllers = missing.map((side) => new KeyboardController(side));
    for (const controller of controllers) {
      this.#hub.addController(controller);
      await controller.connect();
    }
    return controllers;
  };

  /** Simulates a trainer and controllers for riders without hardware. Devices that are connected stay. */
  ensureSimulatedDevices = async (): Promise<void> => {
    if (this.#hub.trainer?.state !== "connected") await this.connectSimulatedTrainer();
    if (!this.#hub.controllers.some(({ state }) => state === "connected")) await this.connectSimulatedControllers();
  };

  async #connectTrainer({ deviceId: id, name, proto: known }: FoundDevice): Promise<void> {
    // Kept open until the driver shares the link, so that the trainer needn't connect twice.
    const probe = this.#bluetooth.link(id);
    try {
      const proto = known ?? (await this.#probe(probe));
      const Driver = proto === "sensor" ? SensorTrainer : FtmsTrainer;
      const trainer = new Driver(id, name, this.#bluetooth);
      this.#hub.setTrainer(trainer);
      await this.#connect(trainer, () => ({ trainer: { id, name, proto } }));
    } finally {
      probe.close();
    }
  }

  async #probe(link: ReturnType<Bluetooth["link"]>) {
    try {
      await link.open();
      return trainerProtocolOf([...(await link.services()).keys()]);
    } catch (error) {
      logDevice("error", "Trainer", errorText(error));
      throw error;
    }
  }

  async #connectController({ deviceId: id, name, advert }: FoundDevice): Promise<void> {
    const { controllers } = this.#hub;
    if (controllers.some((one) => one instanceof LinkedDriver && one.deviceId === id)) return;
    for (const controller of controllers.filter((one) => one.kind === "sim"))
      await this.#hub.removeController(controller);
    const controller = new HandlebarController(id, name, advert, this.#bluetooth);
    this.#hub.addController(controller);
    await this.#connect(controller, ({ controllers: saved = [] }) => ({
      controllers: [...saved.filter((one) => one.id !== id), { id, name, advert }].slice(-2),
    }));
  }

  /**
   * Connects a device and remembers it once that has worked. That may be later, when the driver tries again by itself.
   */
  #connect(driver: DeviceDriver, remembered: (saved: SavedDevices) => SavedDevices): Promise<void> {
    const stop = driver.onState.on((state) => {
      if (state !== "connected") return;
      stop();
      const saved = loadSavedDevices(this.#memory);
      saveSavedDevices({ ...saved, ...remembered(saved) }, this.#memory);
    });
    return driver.connect();
  }
}

const connector = new DeviceConnector(trainerHub, bluetooth);

export const {
  scanDevices,
  requestDeviceOfKind,
  connectDevice,
  connectSimulatedTrainer,
  connectSimulatedControllers,
  ensureSimulatedDevices,
} = connector;

/** Connects remembered devices, in the Android app only: a browser wants a click for each. */
export async function reconnectSavedDevices(): Promise<void> {
  if (isNative() && bluetoothSupported()) await connector.reconnectSavedDevices();
}

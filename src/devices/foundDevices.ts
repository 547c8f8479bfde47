import type { RequestBleDeviceOptions, ScanResult } from "@capacitor-community/bluetooth-le";
import type { ControllerAdvert } from "../core/records";
import {
  batteryUuids,
  cscUuids,
  cyclingPowerUuids,
  deviceInfoUuids,
  ftmsUuids,
  heartRateUuids,
} from "./bluetooth/uuids";
import { controllerAdvert } from "./controllers/advert";
import { controllerUuids } from "./controllers/protocol";
import { sensorKinds, type SensorKind, type TrainerProtocol } from "./savedDevices";

export type DeviceKind = "trainer" | "controller" | SensorKind;

/** A device that may be connected. */
export interface FoundDevice {
  deviceId: string;
  name: string;
  kind: DeviceKind;
  /** Signal strength in dBm, known only from a scan. */
  rssi?: number;
  /** Missing until the trainer's services are known. */
  proto?: TrainerProtocol;
  advert?: ControllerAdvert;
}

const trainerServices = [ftmsUuids.service, cyclingPowerUuids.service, cscUuids.service];

/**
 * What the platform's chooser offers for each kind, and what to call a device without a name. Browsers only let a page
 * use services that are listed here.
 */
export const deviceChoices: Readonly<
  Record<DeviceKind, { options: RequestBleDeviceOptions; name: string }> &
    Record<SensorKind, { options: { services: string[] } }>
> = {
  trainer: {
    options: {
      services: trainerServices,
      optionalServices: [deviceInfoUuids.service, batteryUuids.service, ...trainerServices],
    },
    name: "Trainer",
  },
  hr: { options: { services: [heartRateUuids.service] }, name: "Pulsgurt" },
  cadence: {
    options: {
      services: [cscUuids.service, cyclingPowerUuids.service],
      optionalServices: [deviceInfoUuids.service, batteryUuids.service, cscUuids.service, cyclingPowerUuids.service],
    },
    name: "Trittsensor",
  },
  controller: {
    options: {
      namePrefix: "Zwift",
      optionalServices: [controllerUuids.service, controllerUuids.rideService, batteryUuids.service],
    },
    name: "Zwift",
  },
};

/** Tells from an advertisement what kind of device it is. Null if the program has no use for it. */
export function classifyAdvert(result: ScanResult): FoundDevice | null {
  const { device, localName, rssi, uuids = [] } = result;
  const name = localName || device.name || "";
  const services = uuids.map((uuid) => uuid.toLowerCase());
  const advert = controllerAdvert(result);
  const found = (kind: DeviceKind, unnamed = deviceChoices[kind].name) => ({
    deviceId: device.deviceId,
    name: name || unnamed,
    kind,
    rssi,
  });
  if (advert) return { ...found("controller"), advert };
  if (/^zwift (play|ride|click)/i.test(name)) return found("controller");
  if (services.includes(ftmsUuids.service)) return { ...found("trainer"), proto: "ftms" };
  if (services.includes(cyclingPowerUuids.service)) return { ...found("trainer", "Sensor"), proto: "sensor" };
  const sensor = sensorKinds.find((kind) =>
    deviceChoices[kind].options.services.some((service) => services.includes(service)),
  );
  return sensor ? found(sensor) : null;
}

/**
 * Chooses how to talk to a device in the trainer's place. If it shows none of the known services, the standard (FTMS)
 * is the best guess.
 */
export function trainerProtocolOf(services: readonly string[]): TrainerProtocol {
  const measures = services.includes(cyclingPowerUuids.service) || services.includes(cscUuids.service);
  return measures && !services.includes(ftmsUuids.service) ? "sensor" : "ftms";
}

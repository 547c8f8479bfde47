import { parseJson } from "../core/json";
import { controllerModels, type ControllerAdvert } from "../core/records";
import { pageStore } from "../core/storage";

/**
 * How to talk to the device in the trainer's place: as to a smart trainer (FTMS), or to a sensor that only measures.
 */
export type TrainerProtocol = "ftms" | "sensor";

/**
 * Sensors besides the trainer, each for one value. A device that offers the services of both counts as the first kind.
 */
export const sensorKinds = ["cadence", "hr"] as const;
export type SensorKind = (typeof sensorKinds)[number];

interface SavedDevice {
  id: string;
  name: string;
}

/** The devices that connected last. They belong to this machine, whoever is signed in. */
export interface SavedDevices extends Partial<Record<SensorKind, SavedDevice>> {
  trainer?: SavedDevice & { proto: TrainerProtocol };
  /** At most two; the last connected comes last. */
  controllers?: (SavedDevice & { advert?: ControllerAdvert })[];
}

export interface TextPlace {
  get(key: string): string | null;
  set(key: string, text: string): void;
}

const storageKey = "quenmark.devices.v1";

/** Reads the remembered devices. Malformed entries are left out, the others kept. */
export function loadSavedDevices(place: TextPlace = pageStore): SavedDevices {
  const stored = record(parseJson(place.get(storageKey)));
  const saved: SavedDevices = {};
  const trainer = device(stored.trainer);
  const proto = record(stored.trainer).proto;
  if (trainer && (proto === "ftms" || proto === "sensor")) saved.trainer = { ...trainer, proto };
  for (const kind of sensorKinds) saved[kind] = device(stored[kind]);
  if (Array.isArray(stored.controllers)) {
    saved.controllers = stored.controllers
      .flatMap((entry: unknown) => {
        const controller = device(entry);
        const stated = advert(record(entry).advert);
        return controller ? [stated ? { ...controller, advert: stated } : controller] : [];
      })
      .slice(-2);
  }
  return saved;
}

export function saveSavedDevices(devices: SavedDevices, place: TextPlace = pageStore): void {
  place.set(storageKey, JSON.stringify(devices));
}

export function forgetSavedDevices(place: TextPlace = pageStore): void {
  saveSavedDevices({}, place);
}

const record = (value: unknown): Record<string, unknown> =>
  typeof value === "object" && value !== null ? { ...value } : {};

function device(value: unknown): SavedDevice | undefined {
  const { id, name } = record(value);
  return typeof id === "string" && id !== "" && typeof name === "string" ? { id, name } : undefined;
}

const models: readonly unknown[] = controllerModels;
const sides: readonly unknown[] = ["left", "right", "unknown"] satisfies ControllerAdvert["side"][];

function advert(value: unknown): ControllerAdvert | undefined {
  const { model, side } = record(value);
  return models.includes(model) && sides.includes(side) ? ({ model, side } as ControllerAdvert) : undefined;
}

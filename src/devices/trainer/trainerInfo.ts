import type { Bytes } from "../../core/bytes";
import { deviceInfoUuids, ftmsUuids } from "../bluetooth/uuids";
import { FieldReader } from "../fieldReader";

/**
 * What a smart trainer says of itself. Each entry has its German label, where to read it, and how to turn the value
 * into text: null when it is too short.
 */
export const trainerInfo: readonly {
  label: string;
  service: string;
  characteristic: string;
  text: (value: Bytes) => string | null;
}[] = [
  {
    label: "Hersteller",
    service: deviceInfoUuids.service,
    characteristic: deviceInfoUuids.manufacturer,
    text: deviceText,
  },
  { label: "Modell", service: deviceInfoUuids.service, characteristic: deviceInfoUuids.model, text: deviceText },
  { label: "Firmware", service: deviceInfoUuids.service, characteristic: deviceInfoUuids.firmware, text: deviceText },
  {
    label: "Funktionen",
    service: ftmsUuids.service,
    characteristic: ftmsUuids.feature,
    text: (value) => {
      const features = parseFtmsFeatures(value);
      return (
        features &&
        Object.entries(features)
          .filter(([, has]) => has)
          .map(([name]) => name)
          .join(", ")
      );
    },
  },
  {
    label: "Leistungsbereich",
    service: ftmsUuids.service,
    characteristic: ftmsUuids.supportedPowerRange,
    text: (value) => {
      const range = parsePowerRange(value);
      return range && `${range.min} bis ${range.max} W`;
    },
  },
  {
    label: "Widerstandsbereich",
    service: ftmsUuids.service,
    characteristic: ftmsUuids.supportedResistanceRange,
    text: (value) => {
      const range = parseResistanceRange(value);
      return range && `${range.min} bis ${range.max}`;
    },
  },
];

/** Decodes a text. Some devices fill theirs up with zeros. */
export function deviceText(value: Uint8Array): string {
  return new TextDecoder().decode(value).replace(/\0+$/, "");
}

export function parseFtmsFeatures(value: Bytes): Record<string, boolean> | null {
  const fields = new FieldReader(value);
  const machine = fields.uint32();
  if (fields.isCut) return null;
  const targets = fields.uint32();
  return {
    cadence: (machine & 0x2) !== 0,
    power: (machine & 0x4000) !== 0,
    heartRate: (machine & 0x400) !== 0,
    resistanceTarget: (targets & 0x4) !== 0,
    powerTarget: (targets & 0x8) !== 0,
    simulation: (targets & 0x2000) !== 0,
  };
}

export interface TargetRange {
  min: number;
  max: number;
  step: number;
}

/** Reads the range of target watts. */
export function parsePowerRange(value: Bytes): TargetRange | null {
  const fields = new FieldReader(value);
  const range = { min: fields.int16(), max: fields.int16(), step: fields.uint16() };
  return fields.isCut ? null : range;
}

export function parseResistanceRange(value: Bytes): TargetRange | null {
  const range = parsePowerRange(value);
  return range && { min: range.min / 10, max: range.max / 10, step: range.step / 10 };
}

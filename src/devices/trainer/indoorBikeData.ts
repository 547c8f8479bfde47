import { FieldReader } from "../fieldReader";

/** What a smart trainer tells of the ride. A missing field was not in the message. */
export interface IndoorBikeData {
  speedKmh?: number;
  avgSpeedKmh?: number;
  cadenceRpm?: number;
  avgCadenceRpm?: number;
  distanceM?: number;
  resistanceLevel?: number;
  powerW?: number;
  avgPowerW?: number;
  energyKcal?: number;
  heartRateBpm?: number;
  elapsedS?: number;
  remainingS?: number;
}

/** Null when the message ends before the fields that it announces. */
export function parseIndoorBikeData(message: Uint8Array<ArrayBuffer>): IndoorBikeData | null {
  const fields = new FieldReader(message);
  const flags = fields.uint16();
  const has = (bit: number) => (flags & (1 << bit)) !== 0;
  const data: IndoorBikeData = {};
  // The first flag says that more data follows in another message, and the speed comes with the last.
  if (!has(0)) data.speedKmh = fields.uint16() / 100;
  if (has(1)) data.avgSpeedKmh = fields.uint16() / 100;
  if (has(2)) data.cadenceRpm = fields.uint16() / 2;
  if (has(3)) data.avgCadenceRpm = fields.uint16() / 2;
  if (has(4)) data.distanceM = fields.uint24();
  if (has(5)) data.resistanceLevel = fields.int16();
  if (has(6)) data.powerW = fields.int16();
  if (has(7)) data.avgPowerW = fields.int16();
  if (has(8)) {
    data.energyKcal = fields.uint16();
    // Skips the energy per hour and per minute.
    fields.skip(3);
  }
  if (has(9)) data.heartRateBpm = fields.uint8();
  if (has(10)) fields.skip(1);
  if (has(11)) data.elapsedS = fields.uint16();
  if (has(12)) data.remainingS = fields.uint16();
  return fields.isCut ? null : data;
}

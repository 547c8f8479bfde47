import { FieldReader } from "../fieldReader";
import type { RevEvent } from "./revCounter";

/** What the sensor has counted of wheel and crank, as far as it watches them. */
export interface Revolutions {
  wheel?: RevEvent;
  crank?: RevEvent;
}

/**
 * Reads a power meter's message; null when it has no whole power. Wheel times are in 1/2048 s, crank times in 1/1024 s.
 */
export function parseCyclingPower(message: Uint8Array<ArrayBuffer>): (Revolutions & { powerW: number }) | null {
  const fields = new FieldReader(message);
  const flags = fields.uint16();
  const powerW = fields.int16();
  if (fields.isCut) return null;
  if (flags & 1) fields.skip(1);
  if (flags & 4) fields.skip(2);
  return { powerW, ...revolutions(fields, (flags & 0x10) !== 0, (flags & 0x20) !== 0) };
}

/** Reads the message of a speed and cadence sensor. Both times are in 1/1024 s. */
export function parseCsc(message: Uint8Array<ArrayBuffer>): Revolutions {
  const fields = new FieldReader(message);
  const flags = fields.uint8();
  return revolutions(fields, (flags & 1) !== 0, (flags & 2) !== 0);
}

/** Reads a strap's message: beats per minute, null when it is cut. */
export function parseHeartRate(message: Uint8Array<ArrayBuffer>): number | null {
  const fields = new FieldReader(message);
  const bpm = fields.uint8() & 1 ? fields.uint16() : fields.uint8();
  return fields.isCut ? null : bpm;
}

function revolutions(fields: FieldReader, hasWheel: boolean, hasCrank: boolean): Revolutions {
  const found: Revolutions = {};
  if (hasWheel) {
    const wheel = { revs: fields.uint32(), time: fields.uint16() };
    if (!fields.isCut) found.wheel = wheel;
  }
  if (hasCrank) {
    const crank = { revs: fields.uint16(), time: fields.uint16() };
    if (!fields.isCut) found.crank = crank;
  }
  return found;
}

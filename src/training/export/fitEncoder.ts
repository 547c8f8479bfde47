import { clamp, roundTo } from "../../core/numbers";

interface BaseType {
  id: number;
  /** Size in bytes. A text's field may have one of its own. */
  size: number;
  invalid: number;
  min: number;
  max: number;
}

/** The protocol's types of values. Each has one value that says "not known". */
export const fitBaseTypes = {
  enum: { id: 0x00, size: 1, invalid: 0xff, min: 0, max: 0xfe },
  uint8: { id: 0x02, size: 1, invalid: 0xff, min: 0, max: 0xfe },
  uint16: { id: 0x84, size: 2, invalid: 0xffff, min: 0, max: 0xfffe },
  uint32: { id: 0x86, size: 4, invalid: 0xffff_ffff, min: 0, max: 0xffff_fffe },
  uint32z: { id: 0x8c, size: 4, invalid: 0, min: 1, max: 0xffff_ffff },
  sint32: { id: 0x85, size: 4, invalid: 0x7fff_ffff, min: -0x7fff_ffff, max: 0x7fff_fffe },
  string: { id: 0x07, size: 16, invalid: 0, min: 0, max: 0 },
} satisfies Record<string, BaseType>;

export interface FitField {
  number: number;
  type: keyof typeof fitBaseTypes;
  size?: number;
}
export interface FitMessageDef {
  /** Number of the message within this file, 0 to 15. */
  local: number;
  /** Number of the message in the protocol, the same in every file. */
  global: number;
  fields: readonly FitField[];
}
/** Anything but a finite number or a text is written as "not known". */
export type FitValue = number | string | null | undefined;

const headerSize = 14;
const sizeOf = ({ type, size }: FitField) => size ?? fitBaseTypes[type].size;

/**
 * Writes definitions and messages, little-endian, into a file of the Flexible and Interoperable Data Transfer protocol.
 */
export class FitEncoder {
  #bytes = new Uint8Array(4096);
  #length = 0;

  /** Writes the definition of a message. It has to come before the first message of its kind. */
  define({ local, global, fields }: FitMessageDef): void {
    this.#add([0x40 | (local & 15), 0, 0, global & 255, global >> 8, fields.length]);
    for (const field of fields) this.#add([field.number, sizeOf(field), fitBaseTypes[field.type].id]);
  }

  write({ local, global, fields }: FitMessageDef, values: readonly FitValue[]): void {
    if (values.length !== fields.length) throw new Error(`FIT: ${global} erwartet ${fields.length} Werte`);
    this.#add([local & 15]);
    fields.forEach((field, i) => {
      if (field.type === "string") this.#text(values[i], sizeOf(field));
      else this.#number(values[i], fitBaseTypes[field.type]);
    });
  }

  finish(): Uint8Array<ArrayBuffer> {
    const file = new Uint8Array(headerSize + this.#length + 2);
    const view = new DataView(file.buffer);
    file.set([headerSize, 0x20]);
    view.setUint16(2, 2132, true);
    view.setUint32(4, this.#length, true);
    file.set(new TextEncoder().encode(".FIT"), 8);
    view.setUint16(12, fitCrc(file, 0, 12), true);
    file.set(this.#bytes.subarray(0, this.#length), headerSize);
    view.setUint16(file.length - 2, fitCrc(file, 0, file.length - 2), true);
    return file;
  }

  #text(value: FitValue, size: number): void {
    const field = new Uint8Array(size);
    field.set(new TextEncoder().encode(typeof value === "string" ? value : "").subarray(0, size - 1));
    this.#add(field);
  }

  #number(value: FitValue, { size, invalid, min, max }: BaseType): void {
    const whole = typeof value === "number" && Number.isFinite(value) ? roundTo(value) : invalid;
    const written = whole === invalid ? invalid : clamp(whole, min, max);
    this.#makeRoom(size);
    for (let bits = 0; bits < size * 8; bits += 8) this.#bytes[this.#length++] = written >> bits;
  }

  #add(bytes: ArrayLike<number>): void {
    this.#makeRoom(bytes.length);
    this.#bytes.set(bytes, this.#length);
    this.#length += bytes.length;
  }

  #makeRoom(size: number): void {
    if (this.#length + size <= this.#bytes.length) return;
    const larger = new Uint8Array(this.#bytes.length * 2);
    larger.set(this.#bytes);
    this.#bytes = larger;
  }
}

/** CRC-16 of four bits, reflected, with the polynomial 0xA001. */
const crcOfNibble = Uint16Array.from({ length: 16 }, (_, nibble) => {
  let crc = nibble;
  for (let bit = 0; bit < 4; bit++) crc = crc & 1 ? (crc >> 1) ^ 0xa001 : crc >> 1;
  return crc;
});

/** Returns the protocol's checksum. It is 0 over data that ends in its own checksum. */
export function fitCrc(bytes: Uint8Array, from: number, to: number, start = 0): number {
  let crc = start;
  for (let i = from; i < to; i++) {
    crc = (crc >> 4) ^ crcOfNibble[(crc ^ bytes[i]) & 15];
    crc = (crc >> 4) ^ crcOfNibble[(crc ^ (bytes[i] >> 4)) & 15];
  }
  return crc;
}

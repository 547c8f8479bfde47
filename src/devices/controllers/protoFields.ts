/** A number, or the raw bytes of a text, a nested message or a fixed-size value. */
export type ProtoValue = number | Uint8Array;
/** Field number → its values, in the order met. */
export type ProtoFields = ReadonlyMap<number, readonly ProtoValue[]>;

const longestVarint = 10;
const wireTypes = { varint: 0, fixed64: 1, lengthDelimited: 2, fixed32: 5 };

/** Reads the protocol-buffer wire format. Throws where a message is cut or malformed. */
export class ProtoReader {
  readonly #data: Uint8Array;
  #at = 0;

  constructor(data: Uint8Array) {
    this.#data = data;
  }

  get done(): boolean {
    return this.#at >= this.#data.length;
  }

  varint(): number {
    let value = 0;
    for (let i = 0; i < longestVarint; i++) {
      const byte = this.#data[this.#at++];
      if (byte === undefined) throw new Error("Protobuf: Varint abgeschnitten");
      // Shifting would cut the number to 32 bits.
      value += (byte & 0x7f) * 2 ** (7 * i);
      if (byte < 0x80) return value;
    }
    throw new Error("Protobuf: Varint zu lang");
  }

  bytes(length: number): Uint8Array {
    const end = this.#at + length;
    if (end > this.#data.length) throw new Error("Protobuf: Feld abgeschnitten");
    const bytes = this.#data.subarray(this.#at, end);
    this.#at = end;
    return bytes;
  }
}

export function readProtoFields(data: Uint8Array): ProtoFields {
  const reader = new ProtoReader(data);
  const fields = new Map<number, ProtoValue[]>();
  while (!reader.done) {
    const key = reader.varint();
    const value = readValue(reader, key % 8);
    const field = Math.floor(key / 8);
    const values = fields.get(field);
    if (values) values.push(value);
    else fields.set(field, [value]);
  }
  return fields;
}

function readValue(reader: ProtoReader, wireType: number): ProtoValue {
  switch (wireType) {
    case wireTypes.varint:
      return reader.varint();
    case wireTypes.fixed64:
      return reader.bytes(8);
    case wireTypes.lengthDelimited:
      return reader.bytes(reader.varint());
    case wireTypes.fixed32:
      return reader.bytes(4);
    default:
      throw new Error(`Protobuf: Drahttyp ${wireType} nicht unterstützt`);
  }
}

export function firstVarint(fields: ProtoFields, field: number): number | undefined {
  const value = fields.get(field)?.[0];
  return typeof value === "number" ? value : undefined;
}

/** Decodes a signed number: 0, −1, 1, −2 … travel as 0, 1, 2, 3 … */
export function zigzagDecode(value: number): number {
  return value % 2 === 0 ? value / 2 : -(value + 1) / 2;
}

import { asDataView } from "../core/bytes";

/** Reads little-endian numbers one after the other, as Bluetooth devices pack them. */
export class FieldReader {
  /** Whether the message ended before a field that was asked for. Such fields read 0. */
  isCut = false;
  readonly #view: DataView;
  #at = 0;

  constructor(message: Uint8Array<ArrayBuffer>) {
    this.#view = asDataView(message);
  }

  skip(bytes: number): void {
    this.#take(bytes);
  }

  uint8(): number {
    const at = this.#take(1);
    return at < 0 ? 0 : this.#view.getUint8(at);
  }

  uint16(): number {
    const at = this.#take(2);
    return at < 0 ? 0 : this.#view.getUint16(at, true);
  }

  int16(): number {
    const at = this.#take(2);
    return at < 0 ? 0 : this.#view.getInt16(at, true);
  }

  uint24(): number {
    return this.uint16() + 0x10000 * this.uint8();
  }

  uint32(): number {
    const at = this.#take(4);
    return at < 0 ? 0 : this.#view.getUint32(at, true);
  }

  #take(bytes: number): number {
    const at = this.#at;
    this.#at += bytes;
    if (this.#at <= this.#view.byteLength) return at;
    this.isCut = true;
    return -1;
  }
}

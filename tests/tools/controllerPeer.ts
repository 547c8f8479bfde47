import { createCipheriv, createDecipheriv, createECDH, hkdfSync } from "node:crypto";

/** The controller's end of an encrypted connection, made with another implementation than the program's. */
export class ControllerPeer {
  /** X and Y, 64 bytes. */
  readonly publicKey: Uint8Array<ArrayBuffer>;
  readonly #key: Uint8Array;
  readonly #noncePrefix: Uint8Array;

  constructor(theirKey: Uint8Array) {
    const curve = createECDH("prime256v1");
    this.publicKey = new Uint8Array(curve.generateKeys().subarray(1));
    const shared = curve.computeSecret(Uint8Array.of(4, ...theirKey));
    const derived = new Uint8Array(hkdfSync("sha256", shared, Uint8Array.of(...this.publicKey, ...theirKey), "", 36));
    this.#key = derived.subarray(0, 32);
    this.#noncePrefix = derived.subarray(32);
  }

  seal(counter: number, message: Uint8Array): Uint8Array<ArrayBuffer> {
    const head = new Uint8Array(Uint32Array.of(counter).buffer);
    const cipher = createCipheriv("aes-256-ccm", this.#key, this.#nonce(head), { authTagLength: 4 });
    const sealed = Buffer.concat([cipher.update(message), cipher.final()]);
    return Uint8Array.of(...head, ...sealed, ...cipher.getAuthTag());
  }

  /** Throws when the packet is damaged. */
  open(packet: Uint8Array): number[] {
    const decipher = createDecipheriv("aes-256-ccm", this.#key, this.#nonce(packet.subarray(0, 4)), {
      authTagLength: 4,
    });
    decipher.setAuthTag(packet.subarray(-4));
    return [...decipher.update(packet.subarray(4, -4)), ...decipher.final()];
  }

  #nonce(counter: Uint8Array): Uint8Array {
    return Uint8Array.of(...this.#noncePrefix, ...counter);
  }
}

import { asDataView, type Bytes } from "../../core/bytes";
import { ccmDecrypt, ccmEncrypt, importCcmKey, webCrypto, type CcmKey } from "./ccm";

const curve = { name: "ECDH", namedCurve: "P-256" };
const publicKeyLength = 64;
const tagLength = 4;
const counterLength = 4;
const nothing = new Uint8Array(0);

/** Our half of one key exchange. `publicKey` is X and Y of the curve's point, 64 bytes. */
export interface LocalKeys {
  privateKey: CryptoKey;
  publicKey: Bytes;
}

export async function createLocalKeys(): Promise<LocalKeys> {
  const { privateKey, publicKey } = await webCrypto().generateKey(curve, false, ["deriveBits"]);
  const point = new Uint8Array(await webCrypto().exportKey("raw", publicKey));
  return { privateKey, publicKey: point.slice(1) };
}

/** Encrypts and decrypts the messages of one connection, with what both sides know after the key exchange. */
export class ControllerSession {
  readonly #key: CcmKey;
  readonly #noncePrefix: Bytes;
  #sendCounter = 0;

  private constructor(key: CcmKey, noncePrefix: Bytes) {
    this.#key = key;
    this.#noncePrefix = noncePrefix;
  }

  static async create(local: LocalKeys, controllerKey: Bytes): Promise<ControllerSession> {
    if (controllerKey.length !== publicKeyLength)
      throw new Error(`Öffentlicher Schlüssel muss ${publicKeyLength} Byte lang sein`);
    const point = await webCrypto().importKey("raw", Uint8Array.of(4, ...controllerKey), curve, false, []);
    const shared = await webCrypto().deriveBits({ name: "ECDH", public: point }, local.privateKey, 256);
    const source = await webCrypto().importKey("raw", shared, "HKDF", false, ["deriveBits"]);
    const salt = Uint8Array.of(...controllerKey, ...local.publicKey);
    const derived = new Uint8Array(
      await webCrypto().deriveBits({ name: "HKDF", hash: "SHA-256", salt, info: nothing }, source, 36 * 8),
    );
    return new ControllerSession(await importCcmKey(derived.slice(0, 32)), derived.slice(32));
  }

  /** Throws when the packet was damaged or is meant for another session. */
  async decrypt(packet: Bytes): Promise<Bytes> {
    if (packet.length < counterLength + tagLength) throw new Error("Paket zu kurz");
    const nonce = this.#nonce(packet.subarray(0, counterLength));
    return ccmDecrypt(this.#key, nonce, packet.subarray(counterLength), nothing, tagLength);
  }

  async encrypt(payload: Bytes): Promise<Bytes> {
    const counter = new Uint8Array(counterLength);
    // Counted before the first wait: two packets at once must never share a nonce.
    asDataView(counter).setUint32(0, this.#sendCounter++, true);
    const sealed = await ccmEncrypt(this.#key, this.#nonce(counter), payload, nothing, tagLength);
    return Uint8Array.of(...counter, ...sealed);
  }

  #nonce(counter: Bytes): Bytes {
    return Uint8Array.of(...this.#noncePrefix, ...counter);
  }
}

import type { Bytes } from "../../core/bytes";

/** One AES key in the two forms that CCM is built from: the platform has no CCM of its own. */
export interface CcmKey {
  counter: CryptoKey;
  chaining: CryptoKey;
}

const blockSize = 16;

/** Throws where browsers offer no WebCrypto: on pages that came over plain HTTP, except from this machine. */
export function webCrypto(): SubtleCrypto {
  const subtle = globalThis.crypto?.subtle as SubtleCrypto | undefined;
  if (!subtle) throw new Error("WebCrypto nicht verfügbar");
  return subtle;
}

export async function importCcmKey(raw: Bytes): Promise<CcmKey> {
  const [counter, chaining] = await Promise.all(
    ["AES-CTR", "AES-CBC"].map((mode) => webCrypto().importKey("raw", raw, mode, false, ["encrypt"])),
  );
  return { counter: counter!, chaining: chaining! };
}

/** Encrypts a payload with AES-CCM (NIST SP 800-38C). Returns the ciphertext, followed by its tag. */
export async function ccmEncrypt(
  key: CcmKey,
  nonce: Bytes,
  payload: Bytes,
  associated: Bytes,
  tagLength: number,
): Promise<Bytes> {
  checkLengths(nonce, tagLength);
  const [mac, { pad, data }] = await Promise.all([
    macOf(key, nonce, payload, associated, tagLength),
    keystream(key, nonce, payload),
  ]);
  return joined(
    data,
    mac.map((byte, i) => byte ^ pad[i]!),
  );
}

/** Decrypts what `ccmEncrypt` returns. Throws when packet, nonce or associated data were changed on the way. */
export async function ccmDecrypt(
  key: CcmKey,
  nonce: Bytes,
  packet: Bytes,
  associated: Bytes,
  tagLength: number,
): Promise<Bytes> {
  checkLengths(nonce, tagLength);
  if (packet.length < tagLength) throw new Error("CCM: zu kurz");
  const tag = packet.subarray(packet.length - tagLength);
  const { pad, data } = await keystream(key, nonce, packet.subarray(0, packet.length - tagLength));
  const mac = await macOf(key, nonce, data, associated, tagLength);
  let difference = 0;
  // No early exit: the time must not tell how much of a forged tag was right.
  for (let i = 0; i < tagLength; i++) difference |= tag[i]! ^ pad[i]! ^ mac[i]!;
  if (difference !== 0) throw new Error("CCM: Tag ungültig");
  return data;
}

function checkLengths(nonce: Bytes, tagLength: number): void {
  if (nonce.length < 7 || nonce.length > 13) throw new Error("CCM: Nonce muss 7 bis 13 Byte lang sein");
  if (tagLength < 4 || tagLength > 16 || tagLength % 2 !== 0) throw new Error("CCM: ungültige Tag-Länge");
}

/**
 * Returns the first block of the key stream, which masks the tag (`pad`), and the input XORed with the rest (`data`).
 */
async function keystream({ counter }: CcmKey, nonce: Bytes, input: Bytes): Promise<{ pad: Bytes; data: Bytes }> {
  const counterSize = blockSize - 1 - nonce.length;
  const start = new Uint8Array(blockSize);
  start[0] = counterSize - 1;
  start.set(nonce, 1);
  const stream = new Uint8Array(
    await webCrypto().encrypt(
      { name: "AES-CTR", counter: start, length: counterSize * 8 },
      counter,
      joined(new Uint8Array(blockSize), input),
    ),
  );
  return { pad: stream.subarray(0, blockSize), data: stream.subarray(blockSize) };
}

async function macOf(
  { chaining }: CcmKey,
  nonce: Bytes,
  payload: Bytes,
  associated: Bytes,
  tagLength: number,
): Promise<Bytes> {
  const input = macInput(nonce, payload, associated, tagLength);
  const chained = await webCrypto().encrypt({ name: "AES-CBC", iv: new Uint8Array(blockSize) }, chaining, input);
  // The platform adds a padding block after the input.
  return new Uint8Array(chained, input.length - blockSize, tagLength);
}

function macInput(nonce: Bytes, payload: Bytes, associated: Bytes, tagLength: number): Bytes {
  if (associated.length >= 0xff00) throw new Error("CCM: AAD zu lang");
  const first = new Uint8Array(blockSize);
  first[0] = (associated.length > 0 ? 64 : 0) + 8 * ((tagLength - 2) / 2) + (blockSize - 2 - nonce.length);
  // The payload's length stands at the end of the block, big-endian. A long nonce then covers its upper bytes.
  new DataView(first.buffer).setUint32(blockSize - 4, payload.length);
  first.set(nonce, 1);
  const head =
    associated.length > 0
      ? padded(joined(Uint8Array.of(associated.length >> 8, associated.length & 0xff), associated))
      : associated;
  return joined(first, head, padded(payload));
}

function padded(data: Bytes): Bytes {
  return joined(data, new Uint8Array((blockSize - (data.length % blockSize)) % blockSize));
}

function joined(...parts: Bytes[]): Bytes {
  const all = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let at = 0;
  for (const part of parts) {
    all.set(part, at);
    at += part.length;
  }
  return all;
}

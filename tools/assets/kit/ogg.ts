import { createOggEncoder } from "wasm-media-encoders";

export const sampleRate = 44_100;

const crcTable = Uint32Array.from({ length: 256 }, (_, byte) => {
  let crc = byte << 24;
  for (let bit = 0; bit < 8; bit++) crc = crc & 0x80000000 ? (crc << 1) ^ 0x04c11db7 : crc << 1;
  return crc;
});

/** Encodes one or two channels, −1 to 1, as Ogg Vorbis. `quality` is −1 to 10. */
export async function ogg(channels: readonly Float32Array[], quality = 3): Promise<Uint8Array> {
  const encoder = await createOggEncoder();
  encoder.configure({ channels: channels.length as 1 | 2, sampleRate, vbrQuality: quality });
  const parts: Buffer[] = [];
  for (let at = 0; at < channels[0].length; at += 65_536) {
    // The encoder's answer is only good until the next call.
    parts.push(Buffer.from(encoder.encode(channels.map((channel) => channel.subarray(at, at + 65_536)))));
  }
  parts.push(Buffer.from(encoder.finalize()));
  return withFixedSerial(Buffer.concat(parts));
}

/**
 * Gives each page the stream number 1, and a checksum that fits. The encoder draws a random number, but equal sound
 * shall give equal bytes.
 */
function withFixedSerial(file: Buffer): Buffer {
  for (let page = 0; page < file.length;) {
    const segments = file[page + 26];
    const end =
      page + 27 + segments + file.subarray(page + 27, page + 27 + segments).reduce((sum, length) => sum + length, 0);
    file.writeUInt32LE(1, page + 14);
    file.writeUInt32LE(0, page + 22);
    let crc = 0;
    for (let i = page; i < end; i++) crc = ((crc << 8) ^ crcTable[(crc >>> 24) ^ file[i]]) >>> 0;
    file.writeUInt32LE(crc, page + 22);
    page = end;
  }
  return file;
}

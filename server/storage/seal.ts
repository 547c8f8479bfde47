import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import { readFileSync, statSync, unlinkSync, writeFileSync } from "node:fs";

const keyBytes = 32;
const nonceBytes = 12;
const tagBytes = 16;

export interface Seal {
  /** Readable again only with the same key, and for the same owner. */
  close(text: string, owner: string): Buffer;
  /** Undefined when the key has changed or the bytes belong to somebody else. */
  open(sealed: Uint8Array, owner: string): string | undefined;
}

/**
 * Encrypts what the database alone must not give away. The key stands in a file of its own, which the first start
 * makes: only one process at a time may call this.
 */
export function openSeal(file: string): Seal {
  const key = readKey(file);
  return {
    close(text, owner) {
      const nonce = randomBytes(nonceBytes);
      const cipher = createCipheriv("aes-256-gcm", key, nonce).setAAD(Buffer.from(owner));
      const body = Buffer.concat([cipher.update(text, "utf8"), cipher.final()]);
      return Buffer.concat([nonce, cipher.getAuthTag(), body]);
    },
    open(sealed, owner) {
      const bytes = Buffer.from(sealed);
      const [nonce, tag, body] = [
        bytes.subarray(0, nonceBytes),
        bytes.subarray(nonceBytes, nonceBytes + tagBytes),
        bytes.subarray(nonceBytes + tagBytes),
      ];
      try {
        const decipher = createDecipheriv("aes-256-gcm", key, nonce, { authTagLength: tagBytes })
          .setAAD(Buffer.from(owner))
          .setAuthTag(tag);
        return Buffer.concat([decipher.update(body), decipher.final()]).toString("utf8");
      } catch {
        return undefined;
      }
    },
  };
}

function readKey(file: string): Buffer {
  const bytes = statSync(file, { throwIfNoEntry: false })?.size;
  // A power cut can leave the file without its bytes. Nothing was sealed with those.
  if (bytes === 0) unlinkSync(file);
  // Waits until the key is on the disk: what it seals would be lost without it.
  if (!bytes) writeFileSync(file, randomBytes(keyBytes), { flag: "wx", mode: 0o600, flush: true });
  const key = readFileSync(file);
  if (key.length !== keyBytes)
    throw new Error(
      `${file} has to hold a key of ${keyBytes} bytes. Without it, riders link Strava anew: delete it to get another one.`,
    );
  return key;
}

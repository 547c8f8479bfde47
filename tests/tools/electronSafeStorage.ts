import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";

const cipher = "aes-256-gcm";

/** The system's encryption, with a key for as long as the tests run. */
class SafeStorage {
  /** For tests: a system without a key store. */
  isAvailable = true;
  /** For tests: another user of the system, who can't read what was encrypted before. */
  userKey = randomBytes(32);
  /** For tests: the system has a newer key. */
  shouldReEncrypt = false;

  async isAsyncEncryptionAvailable(): Promise<boolean> {
    return this.isAvailable;
  }

  async encryptStringAsync(text: string): Promise<Buffer> {
    if (!this.isAvailable) throw new Error("Encryption is not available.");
    const start = randomBytes(12);
    const sealing = createCipheriv(cipher, this.userKey, start);
    const sealed = Buffer.concat([sealing.update(text, "utf8"), sealing.final()]);
    return Buffer.concat([start, sealing.getAuthTag(), sealed]);
  }

  async decryptStringAsync(encrypted: Buffer): Promise<{ result: string; shouldReEncrypt: boolean }> {
    if (!this.isAvailable) throw new Error("Encryption is not available.");
    const opening = createDecipheriv(cipher, this.userKey, encrypted.subarray(0, 12)).setAuthTag(
      encrypted.subarray(12, 28),
    );
    return {
      result: opening.update(encrypted.subarray(28), undefined, "utf8") + opening.final("utf8"),
      shouldReEncrypt: this.shouldReEncrypt,
    };
  }
}

export const safeStorage = new SafeStorage();

import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import { describe, expect, it } from "vitest";
import { ccmDecrypt, ccmEncrypt, importCcmKey } from "./ccm";

const hex = (text: string) => new Uint8Array(Buffer.from(text.replaceAll(" ", ""), "hex"));
const nothing = new Uint8Array(0);

describe("AES-CCM", () => {
  it.each([
    {
      example: 1,
      nonce: "10111213141516",
      associated: "0001020304050607",
      payload: "20212223",
      sealed: "7162015b 4dac255d",
      tagLength: 4,
    },
    {
      example: 2,
      nonce: "1011121314151617",
      associated: "000102030405060708090a0b0c0d0e0f",
      payload: "202122232425262728292a2b2c2d2e2f",
      sealed: "d2a1f0e0 51ea5f62 081a7792 073d593d 1fc64fbf accd",
      tagLength: 6,
    },
  ])("agrees with example $example of NIST SP 800-38C", async ({ nonce, associated, payload, sealed, tagLength }) => {
    const key = await importCcmKey(hex("404142434445464748494a4b4c4d4e4f"));
    expect(await ccmEncrypt(key, hex(nonce), hex(payload), hex(associated), tagLength)).toEqual(hex(sealed));
    expect(await ccmDecrypt(key, hex(nonce), hex(sealed), hex(associated), tagLength)).toEqual(hex(payload));
  });

  it.each([0, 1, 15, 16, 17, 300])("opens and seals %i bytes like another implementation", async (length) => {
    const [raw, nonce, payload] = [randomBytes(32), randomBytes(8), randomBytes(length)].map(
      (bytes) => new Uint8Array(bytes),
    );
    const key = await importCcmKey(raw!);
    const cipher = createCipheriv("aes-256-ccm", raw!, nonce!, { authTagLength: 4 });
    const sealed = new Uint8Array(Buffer.concat([cipher.update(payload!), cipher.final(), cipher.getAuthTag()]));
    expect(await ccmEncrypt(key, nonce!, payload!, nothing, 4)).toEqual(sealed);
    expect(await ccmDecrypt(key, nonce!, sealed, nothing, 4)).toEqual(payload);
    const decipher = createDecipheriv("aes-256-ccm", raw!, nonce!, { authTagLength: 4 });
    decipher.setAuthTag(sealed.subarray(length));
    expect(new Uint8Array(decipher.update(sealed.subarray(0, length)))).toEqual(payload);
  });

  it.each([
    { changed: "one bit of the tag", at: -1, error: "CCM: Tag ungültig" },
    { changed: "one bit of the data", at: 0, error: "CCM: Tag ungültig" },
  ])("refuses a packet with $changed flipped", async ({ at, error }) => {
    const key = await importCcmKey(new Uint8Array(32));
    const nonce = new Uint8Array(8);
    const sealed = await ccmEncrypt(key, nonce, hex("07 08 01"), nothing, 4);
    sealed[(at + sealed.length) % sealed.length]! ^= 1;
    await expect(ccmDecrypt(key, nonce, sealed, nothing, 4)).rejects.toThrow(error);
  });

  it.each([
    { nonceLength: 6, tagLength: 4, associatedLength: 0, error: "CCM: Nonce muss 7 bis 13 Byte lang sein" },
    { nonceLength: 8, tagLength: 5, associatedLength: 0, error: "CCM: ungültige Tag-Länge" },
    { nonceLength: 8, tagLength: 4, associatedLength: 65_280, error: "CCM: AAD zu lang" },
  ])("says $error", async ({ nonceLength, tagLength, associatedLength, error }) => {
    const key = await importCcmKey(new Uint8Array(32));
    await expect(
      ccmEncrypt(key, new Uint8Array(nonceLength), nothing, new Uint8Array(associatedLength), tagLength),
    ).rejects.toThrow(error);
  });
});

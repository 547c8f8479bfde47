import { expect, it } from "vitest";
import { asBytes, asDataView, bytesToBase64 } from "./bytes";

it("shows exactly the part of a larger buffer that a view covers, without copying", () => {
  const message = new DataView(Uint8Array.of(9, 9, 0x2c, 0x01, 9).buffer, 2, 2);
  expect([...asBytes(message)]).toEqual([0x2c, 0x01]);
  asBytes(message)[0] = 0x2d;
  expect(asDataView(asBytes(message)).getUint16(0, true)).toBe(301);
});

it.each([0, 1, 2, 3, 32_768, 100_000])("writes %d bytes as base64", (length) => {
  const bytes = Uint8Array.from({ length }, (_, i) => i * 7);
  expect(bytesToBase64(bytes)).toBe(Buffer.from(bytes).toString("base64"));
});

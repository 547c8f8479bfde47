import { numberToUUID } from "@capacitor-community/bluetooth-le";
import { expect, it } from "vitest";
import { bleUuid } from "./bleUuid";

it.each([0x1826, 0x2a37, 0xf])("writes %d as the Bluetooth layer does", (number) => {
  expect(bleUuid(number)).toBe(numberToUUID(number));
});

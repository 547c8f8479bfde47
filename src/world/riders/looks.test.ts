import { expect, it } from "vitest";
import { kitLook } from "./kitColors";
import { botLooks, defaultLook, lookKey, lookWithPattern, oncomingLooks, ownPattern } from "./looks";
import { nameHash, pickFigure, pickHairColor, pickPattern, pickSize } from "./namePicks";

it("knows the rider's own look from a copy of it", () => {
  const own = lookWithPattern({ helmet: 0x123456 }, "sash");
  expect([own.helmet, own.jersey, ownPattern(own), ownPattern({ ...own }), ownPattern(defaultLook)]).toEqual([
    0x123456,
    defaultLook.jersey,
    "sash",
    undefined,
    "plain",
  ]);
  expect(lookKey(defaultLook)).toBe("1d2733-ff5a2e-d9a582");
});

it("keeps helmet, stripe and glasses apart", () => {
  expect(kitLook(defaultLook)).toMatchObject({ helmetAccent: 0xf2f2f2, frame: 0xf2f2f2, second: 0x151d27 });
  expect(kitLook(botLooks[0])).toMatchObject({ helmetAccent: 0x24272c, frame: 0x1d2024 });
  expect(kitLook(oncomingLooks[5], { hair: 1 })).toMatchObject({ helmetAccent: 0x2dd4bf, hair: 1 });
});

it.each([
  ["abc", 0x321309c2, "m", 0.95, 0x17130f, "blocks"],
  ["Lena", 0xc0fc78c4, "w", 0.95, 0x17130f, "sash"],
  ["Felix", 0x7e865311, "m", 1, 0x8c6a3f, "stripes"],
])("gives %s the same body and clothes everywhere", (name, hash, figure, size, hair, pattern) => {
  expect([nameHash(name), pickFigure(name), pickSize(name), pickHairColor(name), pickPattern(name)]).toEqual([
    hash,
    figure,
    size,
    hair,
    pattern,
  ]);
});

it("reads names as people write them", () => {
  expect(pickFigure("  LENA ")).toBe("w");
});

import { afterEach, describe, expect, it } from "vitest";
import { setPlayField6IsShift } from "../../core/playField";
import type { ControllerAdvert, ControllerButton, ControllerSide } from "../../core/records";
import { controllerAdvert } from "./advert";
import { decodeControllerMessage } from "./controllerMessage";
import { ProtoReader } from "./protoFields";

/** A reading of a paddle or another axis, as the two-handed controller packs it. */
const reading = (location: number, zigzag: number) => [
  0x1a,
  4 + (zigzag > 127 ? 1 : 0),
  8,
  location,
  0x10,
  ...(zigzag > 127 ? [(zigzag & 127) | 128, zigzag >> 7] : [zigzag]),
];
const allReleased = [8, 0xff, 0xff, 0xff, 0xff, 0x0f];

function keysOf(message: number[], advertised: ControllerSide = "unknown") {
  const decoded = decodeControllerMessage(Uint8Array.from(message), advertised);
  if (decoded.kind !== "keys") throw new Error(`No keys: ${decoded.kind}`);
  const { pressed, ...rest } = decoded.snapshot;
  return { pressed: [...pressed], ...rest };
}

afterEach(() => setPlayField6IsShift(true));

describe("key messages", () => {
  it.each<{
    what: string;
    message: number[];
    advertised?: ControllerSide;
    pressed: ControllerButton[];
    side: ControllerSide;
    lr?: number;
    ud?: number;
  }>([
    { what: "one hand, nothing in it", message: [7], pressed: [], side: "right" },
    {
      what: "one hand, 0 is pressed and 1 is not",
      message: [7, 8, 1, 0x10, 0, 0x18, 1],
      pressed: ["up"],
      side: "left",
    },
    { what: "a paddle just short of a press", message: [7, 8, 1, 0x40, 47], pressed: [], side: "left", lr: -0.24 },
    {
      what: "a paddle just far enough",
      message: [7, 0x40, 50, 0x48, 20],
      pressed: ["paddleR"],
      side: "right",
      lr: 0.25,
      ud: 0.1,
    },
    {
      what: "two hands, all bits but one set",
      message: [35, 8, 0xff, 0xfd, 0xff, 0xff, 0x0f],
      pressed: ["shiftUpL"],
      side: "left",
    },
    { what: "two hands, all bits set", message: [35, ...allReleased], pressed: [], side: "unknown" },
    {
      what: "two hands without a bitmap, both paddles",
      message: [35, ...reading(0, 159), ...reading(1, 60)],
      pressed: ["paddleL", "paddleR"],
      side: "right",
      lr: -0.8,
    },
    {
      what: "two hands, another axis",
      message: [35, ...reading(2, 100), ...reading(3, 20)],
      pressed: [],
      side: "unknown",
      ud: 0.5,
    },
    {
      what: "left and shift of an unknown side",
      message: [35, 8, 0xfe, 0xfd, 3],
      pressed: ["left", "shiftUpL"],
      side: "left",
    },
    { what: "buttons of both hands", message: [35, 8, 0xed, 0xff, 3], pressed: ["up", "a"], side: "right" },
    {
      what: "a side that the advertisement knows",
      message: [35, 8, 0xef, 0xff, 3],
      advertised: "left",
      pressed: ["a"],
      side: "left",
    },
    { what: "the small one's plus", message: [55, 8, 0, 0x10, 1], pressed: ["shiftUpR"], side: "unknown" },
  ])("$what", ({ message, advertised, pressed, side, lr = 0, ud = 0 }) => {
    expect(keysOf(message, advertised)).toEqual({ pressed, side, analogLR: lr, analogUD: ud });
  });

  it("fields 6 and 7 change places with the setting", () => {
    const message = [7, 8, 1, 0x30, 0, 0x38, 1];
    expect(keysOf(message).pressed).toEqual(["shiftUpL"]);
    setPlayField6IsShift(false);
    expect(keysOf(message).pressed).toEqual(["onL"]);
  });
});

describe("other messages", () => {
  it.each([
    { message: [25, 8, 100], expected: { kind: "battery", percent: 100 } },
    { message: [25, 8, 101], expected: { kind: "other", id: 25 } },
    { message: [26, 8, 10, 0x10, 80], expected: { kind: "battery", percent: 80 } },
    { message: [21], expected: { kind: "idle" } },
    { message: [], expected: { kind: "other", id: -1 } },
  ])("$message is $expected", ({ message, expected }) => {
    expect(decodeControllerMessage(Uint8Array.from(message), "unknown")).toEqual(expected);
  });

  it.each([
    { what: "a cut number", message: [7, 8, 0x80], error: "Protobuf: Varint abgeschnitten" },
    { what: "an endless number", message: [7, 8, ...Array<number>(11).fill(0x80)], error: "Protobuf: Varint zu lang" },
    { what: "a cut field", message: [35, 0x1a, 9, 1], error: "Protobuf: Feld abgeschnitten" },
    { what: "an unknown wire type", message: [7, 0x0b], error: "Protobuf: Drahttyp 3 nicht unterstützt" },
  ])("$what has its own error", ({ message, error }) => {
    expect(() => decodeControllerMessage(Uint8Array.from(message), "unknown")).toThrow(error);
  });

  it("a message cut anywhere gives fewer fields or one of these errors", () => {
    for (const message of [
      [7, 8, 1, 0x10, 0, 0x40, 0x9f, 1],
      [35, ...allReleased, ...reading(0, 159), ...reading(1, 60)],
      [55, 8, 0, 0x10, 1],
      [26, 8, 10, 0x10, 80],
    ]) {
      for (let length = 0; length < message.length; length++) {
        try {
          decodeControllerMessage(Uint8Array.from(message.slice(0, length)), "unknown");
        } catch (error) {
          expect(String(error)).toMatch(/^Error: Protobuf: /);
        }
      }
    }
  });

  it("numbers beyond 32 bits stay whole", () => {
    expect(new ProtoReader(Uint8Array.of(0xff, 0xff, 0xff, 0xff, 0xff, 1)).varint()).toBe(2 ** 36 - 1);
  });
});

describe("advertisements", () => {
  const data = (...bytes: number[]) => new DataView(Uint8Array.from(bytes).buffer);

  it.each<{ manufacturerData?: Record<string, DataView>; expected: ControllerAdvert | null }>([
    { manufacturerData: { "2378": data(3) }, expected: { model: "play", side: "left" } },
    { manufacturerData: { "76": data(1), "0x094a": data(10, 5) }, expected: { model: "click2", side: "right" } },
    { manufacturerData: { "0x094A": data(99) }, expected: { model: "unknown", side: "unknown" } },
    { manufacturerData: { "2378": data() }, expected: null },
    { expected: null },
  ])("$manufacturerData: $expected", ({ manufacturerData, expected }) => {
    expect(controllerAdvert({ manufacturerData })).toEqual(expected);
  });
});

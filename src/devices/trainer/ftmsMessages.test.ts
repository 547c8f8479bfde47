import { expect, it } from "vitest";
import { hexText } from "../../core/deviceLog";
import type { TrainerCommand } from "../../core/records";
import { parseCsc, parseCyclingPower, parseHeartRate } from "../sensors/measurements";
import { encodeCommand, parseControlPointResponse } from "./ftmsMessages";
import { parseIndoorBikeData } from "./indoorBikeData";
import { parseFtmsFeatures, parsePowerRange, parseResistanceRange } from "./trainerInfo";

it.each<{ command: TrainerCommand; bytes: string; label: string }>([
  {
    command: { kind: "sim", gradePct: -3.25, cwKgM: 0, crr: 0.004 },
    bytes: "11 00 00 bb fe 28 00",
    label: "Steigung -3.25 %",
  },
  {
    command: { kind: "sim", gradePct: 12, cwKgM: 0.51, crr: 0.004 },
    bytes: "11 00 00 b0 04 28 33",
    label: "Steigung 12.00 %",
  },
  {
    command: { kind: "sim", gradePct: 0, cwKgM: 0, crr: 0.004, windMs: -2 },
    bytes: "11 30 f8 00 00 28 00",
    label: "Steigung 0.00 %",
  },
  { command: { kind: "erg", watts: 300 }, bytes: "05 2c 01", label: "ERG 300 W" },
  { command: { kind: "resistance", level: 4.2 }, bytes: "04 2a", label: "Stufe 4.2" },
  { command: { kind: "resistance", level: 30 }, bytes: "04 ff", label: "Stufe 30" },
])("$label travels as $bytes", ({ command, bytes, label }) => {
  const encoded = encodeCommand(command);
  expect([hexText(encoded.bytes), encoded.label]).toEqual([bytes, label]);
});

/** Every field, each with a value of its own. */
const fullRide = Uint8Array.of(
  0xfe,
  0x1f,
  0xc4,
  0x09,
  0x60,
  0x09,
  0xab,
  0,
  0xa0,
  0,
  0x10,
  0x27,
  1,
  0xfb,
  0xff,
  0xfa,
  0,
  0xf0,
  0,
  0x37,
  0,
  0x58,
  2,
  10,
  141,
  80,
  0x3c,
  0,
  0x78,
  0,
);

it("keeps the fields of a ride apart, also behind those it skips", () => {
  expect(parseIndoorBikeData(fullRide)).toEqual({
    speedKmh: 25,
    avgSpeedKmh: 24,
    cadenceRpm: 85.5,
    avgCadenceRpm: 80,
    distanceM: 75_536,
    resistanceLevel: -5,
    powerW: 250,
    avgPowerW: 240,
    energyKcal: 55,
    heartRateBpm: 141,
    elapsedS: 60,
    remainingS: 120,
  });
  expect(parseIndoorBikeData(Uint8Array.of(1, 0))).toEqual({});
});

it.each<{
  name: string;
  parse: (message: Uint8Array<ArrayBuffer>) => object | number | null;
  message: Uint8Array<ArrayBuffer>;
  shortest: number;
}>([
  { name: "a ride", parse: parseIndoorBikeData, message: fullRide, shortest: fullRide.length },
  { name: "an answer", parse: parseControlPointResponse, message: Uint8Array.of(0x80, 5, 1), shortest: 3 },
  {
    name: "the functions",
    parse: parseFtmsFeatures,
    message: Uint8Array.of(2, 0x40, 0, 0, 12, 0x20, 0, 0),
    shortest: 4,
  },
  { name: "the power range", parse: parsePowerRange, message: Uint8Array.of(0, 0, 0xd0, 7, 1, 0), shortest: 6 },
  {
    name: "the resistance range",
    parse: parseResistanceRange,
    message: Uint8Array.of(0, 0, 0xe8, 3, 1, 0),
    shortest: 6,
  },
  {
    name: "a power meter's message",
    parse: parseCyclingPower,
    message: Uint8Array.of(0x35, 0, 100, 0, 50, 1, 1, 1, 0, 0, 0, 2, 0, 3, 0, 4, 0),
    shortest: 4,
  },
  {
    name: "a speed sensor's message",
    parse: parseCsc,
    message: Uint8Array.of(3, 1, 0, 0, 0, 2, 0, 3, 0, 4, 0),
    shortest: 0,
  },
  { name: "a pulse of 8 bits", parse: parseHeartRate, message: Uint8Array.of(0, 72), shortest: 2 },
  { name: "a pulse of 16 bits", parse: parseHeartRate, message: Uint8Array.of(1, 0x2c, 1), shortest: 3 },
])("$name may end anywhere: fewer fields or nothing, never wrong ones", ({ parse, message, shortest }) => {
  const whole = parse(message);
  for (let length = 0; length < message.length; length++) {
    const cut = parse(message.slice(0, length));
    if (length < shortest) expect(cut, `${length} bytes`).toBeNull();
    else expect(whole, `${length} bytes`).toMatchObject(withoutGuesses(cut));
  }
});

/** Leaves out what is false: functions beyond the end of a cut list count as missing. */
const withoutGuesses = (cut: object | number | null) =>
  Object.fromEntries(Object.entries(cut ?? {}).filter(([, value]) => value !== false));

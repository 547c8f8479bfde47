import { expect, it, test } from "vitest";
import { whiteNoise } from "../../src/audio/synth/noise";
import { audibility } from "./audibility";
import { loudness } from "../../tests/tools/loudness";
import { spectrogram } from "./spectrum";
import { wav } from "./wav";

const rate = 48_000;
const sine = (hz: number, seconds: number, gain = 1) =>
  Float32Array.from({ length: rate * seconds }, (_, i) => gain * Math.sin((2 * Math.PI * hz * i) / rate));

test.each([
  ["a full sine on one channel", [sine(997, 3)], -3.01],
  ["the same on both", [sine(997, 3), sine(997, 3)], 0],
  ["silence before it doesn't count", [sine(997, 6, 0.1).fill(0, 0, rate * 3)], -23],
])("%s is as loud as the standard says", (_, channels, expected) => {
  expect(loudness(channels, rate).lufs).toBeCloseTo(expected, 0);
});

it("counts clipped samples and finds the loudest moment", () => {
  const data = sine(997, 2, 0.1);
  data.set(sine(997, 1, 1.2), rate / 2);
  const { clipped, peakDb, loudestLufs } = loudness([data], rate);
  expect(clipped).toBeGreaterThan(1000);
  expect(peakDb).toBeCloseTo(1.58, 1);
  expect(loudestLufs).toBeCloseTo(-1.4, 0);
});

it("draws a tone as a line at its height", () => {
  const picture = spectrogram(sine(895, 1, 0.5), rate, 4, 90);
  const column = Array.from({ length: 90 }, (_, y) => picture[y * 4 + 2]);
  expect(Math.abs(column.indexOf(Math.max(...column)) - 45)).toBeLessThanOrEqual(1);
  expect(column[10]).toBeLessThan(60);
});

it("hears what stands out in one band, and not what drowns", () => {
  const noise = whiteNoise(rate, 2).map((x) => x * 0.1);
  const heard = audibility(
    new Map([
      ["wind", noise],
      ["bird", sine(3000, 2, 0.05)],
      ["mouse", sine(3000, 2, 0.0005)],
    ]),
    rate,
  );
  expect(heard.get("bird")!.share).toBeGreaterThan(0.9);
  expect(heard.get("mouse")!.share).toBe(0);
  expect(heard.get("mouse")!.marginDb).toBeLessThan(-20);
});

it("writes a file that players open", () => {
  const file = wav([Float32Array.of(0, 1, -2), Float32Array.of(0.5, 0, 0)], rate);
  expect(file.subarray(0, 4).toString()).toBe("RIFF");
  expect(file.length).toBe(44 + 12);
  expect([file.readInt16LE(44), file.readInt16LE(46), file.readInt16LE(48), file.readInt16LE(52)]).toEqual([
    0, 16384, 32767, -32767,
  ]);
});

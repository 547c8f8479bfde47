import { expect, it } from "vitest";
import { sampleRate } from "../kit/ogg";
import { finished, heardLoudness, samplesOf } from "./finished";

const sine = (seconds: number, gain: number) =>
  Float32Array.from({ length: samplesOf(seconds) }, (_, i) => gain * Math.sin((2 * Math.PI * 997 * i) / sampleRate));

it("makes every sound as long and as loud as its kind, and lets calls end in silence", () => {
  const [call] = finished("so_dog_01", [sine(3, 0.01)]);
  expect(call).toHaveLength(samplesOf(1.97));
  expect(heardLoudness([call], true)).toBeCloseTo(-16, 0);
  expect(call.subarray(-200).every((x) => x === 0)).toBe(true);
  const bed = finished("so_amb_pub", [sine(18, 0.9), sine(18, 0.9)]);
  expect(heardLoudness(bed, false)).toBeCloseTo(-20, 0);
  expect(() => finished("so_amb_pub", [sine(17, 0.9)])).toThrow("stumble");
  const jingle = finished("so_jingle_up_01", [sine(1, 0.1).map((x, i) => (i % 9000 === 0 ? 3 : x))]);
  expect(Math.max(...jingle[0])).toBeLessThan(0.9);
});

import { FloatType } from "three";
import { HDRLoader } from "three/addons/loaders/HDRLoader.js";
import { expect, it } from "vitest";
import { drawn, jpg, png, webp } from "./images";
import { hdr } from "./hdr";
import { ogg, sampleRate } from "./ogg";

it("writes light far beyond white, in long runs and in single pixels", () => {
  const light = (x: number, y: number) => (x < 20 ? 500 : (x % 7) + y / 8 + 0.01);
  const file = hdr(64, 4, (x, y) => [light(x, y), light(x, y) / 2, 0]);
  const { data, width, height } = new HDRLoader().setDataType(FloatType).parse(Uint8Array.from(file).buffer) as {
    data: Float32Array;
    width: number;
    height: number;
  };
  expect([width, height]).toEqual([64, 4]);
  for (let i = 0; i < 256; i++) {
    const expected = light(i % 64, Math.floor(i / 64));
    expect(Math.abs(data[4 * i] / expected - 1)).toBeLessThan(0.01);
    expect(data[4 * i + 2]).toBeLessThan(0.001 * expected);
  }
});

it("writes equal bytes for equal sound, though the encoder numbers its streams by chance", async () => {
  const tone = Float32Array.from({ length: sampleRate / 2 }, (_, i) => 0.5 * Math.sin(i / 16));
  const [first, second] = [await ogg([tone, tone]), await ogg([tone, tone])];
  expect(Buffer.from(first.subarray(0, 4)).toString()).toBe("OggS");
  expect(Buffer.compare(first, second)).toBe(0);
});

it("draws an SVG into each kind of picture", async () => {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><rect width="20" height="20" fill="#f80"/></svg>`;
  const { width, height, data } = await drawn(svg);
  expect([width, height, ...data.subarray(0, 4), data[4 * 30 + 3]]).toEqual([40, 20, 255, 136, 0, 255, 0]);
  const [asJpg, asPng, asWebp] = (await Promise.all([jpg(svg), png(svg), webp(svg)])).map((file) =>
    Buffer.from(file).toString("latin1"),
  );
  expect([asJpg.slice(0, 2), asPng.slice(1, 4), asWebp.slice(8, 12)]).toEqual(["\xff\xd8", "PNG", "WEBP"]);
});

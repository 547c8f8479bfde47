import { expect, it } from "vitest";
import { type ColourGoals, judgeColours } from "./pictureColours";

type Rgb = readonly [number, number, number];

/** A road with meadows on both sides, half of them in shade, below a sky that is brighter at its very top. */
function landscape({
  meadow = [120, 140, 75],
  shade = [20, 60, 10],
  road = [80, 80, 76],
  sky = [150, 180, 210],
}: Partial<Record<"meadow" | "shade" | "road" | "sky", Rgb>>) {
  const [width, height] = [100, 50];
  const data = Uint8Array.from({ length: 3 * width * height }, (_, i) => {
    const [x, y] = [Math.floor(i / 3) % width, Math.floor(i / 3 / width)];
    const colour =
      y === 0 ? [242, 242, 242] : y < height / 2 ? sky : x < 30 || x >= 70 ? (y % 2 === 0 ? meadow : shade) : road;
    return colour[i % 3];
  });
  return { width, height, data };
}

const goals: ColourGoals = { meadow: [0.4, 0.55], asphalt: [0, 0.2], white: [240, 245], wetRoad: [0.25, 0.5] };

it.each([
  { what: "natural", colours: {}, says: "meadow 0.46, asphalt 0.05, white 242, wetRoad 0.44" },
  {
    what: "neon",
    colours: { meadow: [60, 190, 10] },
    says: "meadow 0.95 (!, 0.4 to 0.55), asphalt 0.05, white 242, wetRoad 0.44",
  },
  {
    what: "brown and black",
    colours: { road: [40, 30, 20] },
    says: "meadow 0.46, asphalt 0.50 (!, 0 to 0.2), white 242, wetRoad 0.17 (!, 0.25 to 0.5)",
  },
  {
    what: "free of green",
    colours: { meadow: [230, 230, 235], shade: [110, 110, 120] },
    says: "asphalt 0.05, white 242, wetRoad 0.44",
  },
] as const)("tells when a picture is $what", ({ colours, says }) => {
  expect(judgeColours(landscape(colours), goals)).toBe(says);
});

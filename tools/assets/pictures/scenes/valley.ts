import { smoothStep } from "../../../../src/core/easing";
import { light, type Light } from "../draw/light";
import { clouds } from "../things/clouds";
import { hills, peaks } from "../things/relief";
import { mountains, patches } from "../things/soil";
import type { Outdoors } from "./outdoors";
import { farTrees, firs, grass, trees, wood } from "./woods";

const greens = {
  day: [0x5da777, 0x70b37b, 0x52a079],
  evening: [0x5fa47c, 0x72ad7b, 0x529c7b],
  night: [0x2f7f80, 0x3b8f8a, 0x256f76],
};

/** Level meadows around the viewer, woods and high mountains beyond: where most pictures take place. */
export function valley(
  hour: keyof typeof greens,
  azimuth: number,
  elevation: number,
  changes: Partial<Light> = {},
): Outdoors {
  const meadow = greens[hour];
  const isDark = hour === "night";
  const rock = isDark
    ? [0x5c97a4, 0x6ba3ad, 0x4d8796]
    : hour === "evening"
      ? [0x7396ae, 0x86a5b8, 0x64899f]
      : [0x5f8f9b, 0x7da7ab, 0x5d8b97];
  return {
    light: light(hour, azimuth, elevation, changes),
    wild: (x, z) =>
      14 * hills(x, z, 190, 71) * smoothStep(20, 200, Math.hypot(x, z)) +
      smoothStep(700, 3600, z) * 760 * peaks(x, z, 1300, 72),
    soil: mountains({ low: patches(meadow), rock, snowM: 300 }),
    road: {
      passes: [
        [0, -40],
        [0, 0],
        [2, 40],
        [16, 90],
        [10, 150],
        [-30, 220],
        [-20, 320],
        [30, 430],
      ],
    },
    look: { at: [2, -8], eyeM: 2.6, pitch: 2 },
    things: (place) => [
      ...(isDark
        ? []
        : clouds(
            "valley",
            [
              [-20, 15, 12],
              [24, 12, 11],
              [2, 20, 9],
            ],
            hour === "evening" ? 0xffdfc4 : 0xf3f5ee,
          )),
      ...wood(place, {
        seed: "near trees",
        plants: trees(meadow[2], 0x3f9070, 0x57a577),
        count: 70,
        heightM: [8, 13],
        from: 70,
        to: 300,
        share: 0.4,
      }),
      ...wood(place, {
        seed: "far trees",
        plants: farTrees(0x3f9070, 0x4f9c74),
        count: 500,
        heightM: [8, 13],
        from: 300,
        to: 900,
        groveM: 120,
        share: 0.35,
      }),
      ...wood(place, {
        seed: "far firs",
        plants: firs(0x2d7a6b, 0x3a8a74),
        count: 1800,
        heightM: [12, 21],
        from: 420,
        to: 2000,
        groveM: 160,
        share: 0.5,
        isAllowed: (_, __, height) => height < 260,
      }),
      ...grass(place, meadow[0], isDark ? [0x4fa39c, 0x3b8f8a] : [0x9fd08a, 0x7dbb80, 0xc4dc94]),
    ],
  };
}

import { smoothStep } from "../../../../src/core/easing";
import { clamp } from "../../../../src/core/numbers";
import { placed } from "../../kit/mesh";
import { direction, light } from "../draw/light";
import { archBridge, box, castle, cathedral, church, flat, house, lighthouse, pillar, placedAll } from "../things/buildings";
import { clouds } from "../things/clouds";
import { bush, planted } from "../things/plants";
import { benches, hills, peaks } from "../things/relief";
import { fields, mountains, patches } from "../things/soil";
import { cyclist, onRoad } from "./cyclists";
import type { Outdoors, Place } from "./outdoors";
import { cypresses, farTrees, firs, grass, trees, wood } from "./woods";

const near = (along: number, beside = 1.4) => ({ road }: Place) => ({ at: road.at(along, beside).at, radiusM: 4 });

/** A village on the shore, mountains in the water. */
const shoreX = (z: number) => 1 + 0.1 * z + 8 * Math.sin(z / 42);
const spiegelsee: Outdoors = {
  light: light("day", 62, 32),
  wild: (x, z) => {
    const inland = Math.max(x - shoreX(z) - 60 * smoothStep(260, 800, z), (z - 1100 - 0.4 * x) * 0.6, -x - 420 + 40 * Math.sin(z / 90));
    return clamp(inland * 0.3, -4, 1.5) + Math.max(0, inland - 40) * 0.3 * hills(x, z, 260, 4) + smoothStep(1200, 4200, z) * 620 * peaks(x, z, 1500, 12);
  },
  soil: mountains({ low: patches([0x5da777, 0x74b67d, 0x4c9a78]), rock: [0x5f8f9b, 0x7da7ab, 0x5d8b97], snowM: 330 }),
  road: { passes: [-40, -10, 20, 50, 85, 120, 170, 240].map((z) => [shoreX(z) + 9, z]) },
  look: { at: [3.5, -9], eyeM: 2.8, heading: 3, pitch: 1, fovDegrees: 30 },
  waterM: 0,
  farM: 7000,
  things: (place) => [
    ...clouds("a", [[-14, 13, 14], [-30, 9, 10], [16, 15, 12], [4, 8, 7]]),
    ...[[32, 118, 0.5], [24, 134, 1.8], [36, 150, 0.2], [22, 158, 0.9], [44, 132, 1.4], [40, 174, 0.3], [27, 180, 0.1], [18, 176, 1.2]].flatMap(([x, z, turn], i) =>
      placedAll(house({ roof: [0xc4623f, 0xb5563a, 0x3a7f88][i % 3], wall: [0xf6efe0, 0xf3dcc0, 0xdcece6][i % 3] }), placed({ at: [x, Math.max(1, place.land(x, z)), z], turned: [0, turn, 0], scaled: 0.85 }))),
    ...placedAll(church(), placed({ at: [33, place.land(33, 200), 200], turned: [0, 0.4, 0] })),
    { mesh: box([-1, 0.5, 96], [16, 0.22, 2]), paint: flat(0xa98a6d) },
    ...[-8, -4, 0, 4].map((x) => ({ mesh: pillar([x, -1, 97], 0.14, 2.2), paint: flat(0x7e6553) })),
    ...wood(place, { seed: "shore", plants: trees(0x3f9070, 0x57a577, 0x2f806c), count: 260, heightM: [7, 12], from: 50, to: 520, isAllowed: (_, __, height) => height > 1.2 }),
    ...wood(place, { seed: "far firs", plants: firs(0x2d7a6b, 0x3a8a74), count: 2600, heightM: [12, 22], from: 500, to: 2400, groveM: 150, isAllowed: (_, __, height) => height > 2 && height < 230 }),
    ...grass(place, 0x5da777, [0x9fd08a, 0x7dbb80, 0xc4dc94], { isAllowed: (_, __, height) => height > 0.3 }),
    ...onRoad(place.road, 56, 1.4, cyclist("orange")),
  ],
  focus: near(56),
};

/** Snow on the firs, a hut with lights on, ice on the lake. */
const raureif: Outdoors = {
  light: light("winter", 66, 16, { hazeM: 1500 }),
  wild: (x, z) => 3 + 10 * hills(x, z, 120, 3) * smoothStep(0, 90, Math.abs(x) + z * 0.2) + smoothStep(250, 2600, z) * 700 * peaks(x, z, 1100, 21) + Math.max(0, z - 160) * 0.06,
  soil: mountains({ low: patches([0xe9f2f2, 0xdcebee, 0xf5f8f4]), rock: [0x6d93a4, 0x7fa3b1, 0x5d8496], steep: 0.62, snowM: 200 }),
  road: { passes: [[6, -30], [1, 0], [-6, 40], [-22, 80], [-20, 130], [14, 180], [30, 230], [0, 290]], colour: 0x9fbcc8, isMarked: false },
  look: { at: [3, -8], eyeM: 2.6, heading: 0, pitch: 2.5, fovDegrees: 30 },
  things: (place) => [
    ...placedAll(house({ width: 9, depth: 10, height: 4, roof: 0xf4f8f6, wall: 0x86604c, lit: 0xffc36b }), placed({ at: [-36, place.land(-36, 84), 84], turned: [0, 0.5, 0] })),
    ...wood(place, { seed: "snowy", plants: firs(0x3b7f86, 0xb9d6da, 0x5c9aa0, 0xd8e8e8), count: 900, heightM: [8, 17], from: 24, to: 420, groveM: 60, share: 0.62, roomM: 7, isAllowed: (x, z) => Math.hypot(x + 36, z - 84) > 15 }),
    ...wood(place, { seed: "more snowy firs", plants: firs(0x5c9aa0, 0xa9cbd1, 0x6ea6ad), count: 2600, heightM: [11, 20], from: 350, to: 1700, groveM: 160, share: 0.55 }),
    ...onRoad(place.road, 46, 1.3, cyclist("orange")),
  ],
  focus: near(46, 1.3),
};

/** Vines in rows up to the castle. */
const rebenhang: Outdoors = {
  light: light("evening", 58, 22),
  wild: (x, z) => {
    const hill = 62 * Math.exp(-(((x + 62) / 95) ** 2) - ((z - 300) / 110) ** 2);
    return 12 * hills(x, z, 200, 7) + hill + Math.max(0, z - 60) * 0.05 + smoothStep(500, 3000, z) * 300 * hills(x, z, 900, 8);
  },
  soil: { colour: patches([0xb9b36a, 0xa3ad68, 0x86a66c]) },
  road: { passes: [[-4, -30], [0, 0], [4, 40], [26, 90], [10, 140], [-50, 170], [-20, 215], [10, 250], [-40, 262]] },
  look: { at: [2, -8], eyeM: 3.2, heading: -2, pitch: 3.6, fovDegrees: 28 },
  things: (place) => [
    ...clouds("r", [[26, 15, 14], [-28, 18, 12]], 0xffe0c4),
    ...placedAll(castle(), placed({ at: [-62, place.land(-62, 300) - 1, 300], turned: [0, 0.3 + Math.PI, 0], scaled: 1.05 })),
    ...vines(place),
    ...wood(place, { seed: "cypresses", plants: cypresses(0x2b6d60, 0x35796a), count: 90, heightM: [8, 15], from: 60, to: 420, groveM: 30, share: 0.4 }),
    ...wood(place, { seed: "behind", plants: farTrees(0x4b9070, 0x77a36c), count: 900, heightM: [8, 14], from: 420, to: 1500, groveM: 130 }),
    ...onRoad(place.road, 46, 1.4, cyclist("ice")),
  ],
  focus: near(46),
};

function vines({ road, land }: Place) {
  const vine = bush("vine", [0x4f9560, 0x6fa85c, 0x8fb45a], { widths: [1, 0.36, 0.5] });
  let i = 0;
  const rows = 74;
  return planted({
    seed: "vines", plants: [vine], count: rows * 150, heightM: [1.45, 1.75], land, isTurned: false,
    where: () => {
      const [x, z] = [(i % rows - rows / 2) * 3.1, 6 + Math.floor(i / rows) * 1.75];
      i++;
      return road.nearest(x, z).distance > 5 && Math.hypot(x + 62, z - 300) > 34 ? [x, z] : undefined;
    },
  });
}

/** Old beeches, heather and a river. */
const buchenhoehen: Outdoors = {
  light: light("day", 48, 26, { hazeM: 1500 }),
  wild: (x, z) => {
    const river = Math.exp(-(((z - 150 - 0.25 * x + 12 * Math.sin(x / 40)) / 13) ** 2));
    return 4 + 16 * hills(x, z, 150, 31) * smoothStep(0, 120, Math.abs(z - 140)) - 7 * river + smoothStep(260, 2600, z) * 190 * hills(x, z, 700, 32);
  },
  soil: { colour: patches([0x6aae74, 0x83bb78, 0x5ba078], 34) },
  road: { passes: [[4, -30], [0, 0], [-8, 50], [-20, 100], [-16, 150], [10, 200], [14, 260], [-30, 340]], slopeM: 9 },
  look: { at: [2.5, -8], eyeM: 2.6, heading: 0, pitch: 1, fovDegrees: 31 },
  waterM: 1,
  things: (place) => [
    ...clouds("b", [[-22, 14, 13], [22, 12, 12], [2, 9, 8]]),
    ...wood(place, { seed: "beeches", plants: trees(0x3f9070, 0x66ab6c, 0x8fbe6a, 0xd9974f), count: 420, heightM: [10, 15], from: 66, to: 380, groveM: 50, share: 0.5, roomM: 9, isAllowed: (_, __, height) => height > 2.4 }),
    ...wood(place, { seed: "beeches beyond", plants: farTrees(0x4f9c74, 0x7bb272), count: 1100, heightM: [11, 17], from: 380, to: 1700, groveM: 160, share: 0.5 }),
    ...wood(place, { seed: "heather", plants: [bush("heather", [0xb68fc0, 0xc9a0c4, 0x9a7fae])], count: 2400, heightM: [0.35, 0.7], from: 9, to: 120, groveM: 16, share: 0.4, roomM: 4.5, isAllowed: (_, __, height) => height > 2 }),
    ...grass(place, 0x6aae74, [0xa5d08a, 0x84c07c]),
    ...onRoad(place.road, 46, 1.4, cyclist("petrol")),
  ],
  focus: near(46),
};

/** Over there, bend above bend, the road climbs to the pass. */
const bends = Array.from({ length: 11 }, (_, i): [number, number][] => {
  const side = i % 2 ? 1 : -1;
  const [middle, half, z] = [-14 - i * 2, 78 - i * 4.6, 300 + i * 27];
  return [[middle - side * (half - 22), z - 4], [middle + side * (half - 20), z + 3], [middle + side * half, z + 13], [middle + side * (half - 20), z + 22]];
}).flat();
const falkenjoch: Outdoors = {
  light: light("evening", 140, 33, { hazeM: 4800 }),
  wild: (x, z) => {
    const near = 104 * smoothStep(190, 14, z);
    const face = 0.42 * clamp(z - 286, 0, 330) - 14 * smoothStep(100, 240, z) * smoothStep(330, 280, z);
    const walls = smoothStep(95, 420, Math.abs(x + 30)) * 170 * smoothStep(180, 500, z) + smoothStep(700, 2300, z) * 430;
    return near + face + walls * (0.3 + peaks(x, z, 620, 44)) + 7 * hills(x, z, 50, 45) * smoothStep(100, 200, Math.abs(x + 30));
  },
  soil: mountains({ low: patches([0x6aa878, 0x86b57a, 0x579a7c], 40), rock: [0x7d9aa2, 0x94a9aa, 0x6c8c98], steep: 0.7, snowM: 290 }),
  road: { passes: [[12, -30], [6, 0], [0, 30], [20, 70], [50, 130], [70, 210], [40, 270], ...bends], slopeM: 9, halfWidthM: 3.4, wallM: 3.4 },
  look: { at: [6, -9], eyeM: 5, heading: -4, pitch: -1, fovDegrees: 36 },
  things: (place) => [
    ...clouds("f", [[16, 21, 10], [-26, 19, 11]], 0xffe2c8),
    ...wood(place, { seed: "high firs", plants: firs(0x2d7a6b, 0x3a8a74, 0x246a62), count: 2200, heightM: [9, 17], from: 90, to: 900, groveM: 70, share: 0.5, isAllowed: (x, z, height) => height < 150 && (Math.abs(x + 30) > 90 || z < 290) }),
    ...grass(place, 0x6aa878, [0xa5c98a, 0x84b87c]),
    ...onRoad(place.road, 46, 1.4, cyclist("orange")),
  ],
  focus: near(46),
};

/** The road high above the sea. */
const edgeX = (z: number) => -6 + 0.1 * z + 16 * Math.sin(z / 62 + 0.6) - 8 * Math.sin(z / 23);
const klippenkueste: Outdoors = {
  light: light("day", -62, 28),
  wild: (x, z) => {
    const inland = x - edgeX(z);
    const top = 24 + 14 * hills(x, z, 190, 51) + Math.max(0, inland - 40) * 0.12;
    return -8 + (top + 8) * smoothStep(-9, 1.5, inland + 4 * hills(x, z, 14, 52, 2)) * smoothStep(1700, 1200, z);
  },
  soil: mountains({ low: patches([0x74b17c, 0x93c283, 0x62a37c]), rock: [0xd9c3a0, 0xc7ad8b, 0xe6d5b6], steep: 0.72 }),
  road: { passes: [-40, -10, 20, 55, 90, 130, 180, 240, 320, 420].map((z) => [edgeX(z) + 15 + 4 * Math.sin(z / 50), z]), slopeM: 10 },
  look: { at: [10, -14], eyeM: 6, heading: -10, pitch: -3, fovDegrees: 34 },
  waterM: 0,
  water: 0x1f8f9c,
  things: (place) => [
    ...clouds("k", [[-26, 13, 15], [-4, 9, 10], [-40, 8, 8], [14, 14, 10]]),
    ...placedAll(lighthouse(), placed({ at: [edgeX(255) + 7, place.land(edgeX(255) + 7, 255), 255], scaled: 1.1 })),
    ...wood(place, { seed: "scrub", plants: [bush("scrub", [0x4d967a, 0x6cab78])], count: 700, heightM: [0.8, 2], from: 20, to: 260, groveM: 20, isAllowed: (_, __, height) => height > 22 }),
    ...grass(place, 0x74b17c, [0xb4d890, 0x93c583, 0xe4dc9c], { isAllowed: (_, __, height) => height > 20 }),
    ...onRoad(place.road, 56, 1.4, cyclist("orange")),
  ],
  focus: near(56),
};

/** Red walls on both sides of the road. */
const rotfels: Outdoors = {
  light: light("evening", 72, 36, { haze: [0.62, 0.42, 0.34], hazeM: 3600, disc: direction(-8, 7) }),
  wild: (x, z) => {
    const side = Math.abs(x - 12 * Math.sin(z / 70)) - 28 - 20 * hills(x, z, 90, 61, 2);
    const far = smoothStep(500, 900, z) * 130 * smoothStep(0.46, 0.6, hills(x, z, 420, 63, 3));
    const wall = clamp(side * 1.15, 0, 74 + 60 * hills(x, z, 150, 62)) * smoothStep(14, 90, z) * smoothStep(620, 380, z);
    return benches(wall + far + 3 * hills(x, z, 30, 64), 21, 0.35) + 2 * hills(x, z, 40, 65);
  },
  // One wall in the light, one in the shade, and sun on the road between them.
  soil: { ...mountains({ low: patches([0xd98d5c, 0xe3a06c, 0xcb7d52]), rock: [0xb9573a, 0xcf6c45, 0xa64a36, 0xdb8354], steep: 0.8 }), isShadowless: true },
  road: { passes: [[4, -30], [0, 0], [-6, 40], [-14, 90], [6, 150], [14, 220], [-8, 300], [-20, 400], [10, 520]], colour: 0x8a7f86 },
  look: { at: [3, -8], eyeM: 2.8, heading: 0, pitch: 5, fovDegrees: 36 },
  fineness: 800,
  things: (place) => [
    ...clouds("c", [[4, 16, 12]], 0xffe0c4),
    ...wood(place, { seed: "sage", plants: [bush("sage", [0x7fa07c, 0x93ad84, 0x5f8f78])], count: 900, heightM: [0.5, 1.3], from: 9, to: 200, groveM: 14, share: 0.5, roomM: 4.5, isAllowed: (_, __, height) => height < 14 }),
    ...onRoad(place.road, 44, 1.4, cyclist("ice")),
  ],
  focus: near(44),
};

/** Fields and woods as far as one sees. */
const weitblick: Outdoors = {
  light: light("evening", 42, 17),
  wild: (x, z) => 46 * hills(x, z, 380, 5, 3) * smoothStep(-50, 300, z) + smoothStep(1200, 5000, z) * 300 * hills(x, z, 1400, 6, 4),
  soil: { colour: fields([0xe0b866, 0x6fae7a, 0xc9c172, 0x4d9a7c, 0xe8cf8a, 0x86ba7c], 46) },
  road: { passes: [[-4, -30], [0, 0], [6, 50], [30, 120], [34, 200], [-10, 300], [-16, 420], [50, 560]] },
  look: { at: [-2, -8], eyeM: 5, heading: -7, pitch: -1, fovDegrees: 31 },
  things: (place) => [
    ...clouds("w", [[-24, 12, 16], [24, 17, 12], [-6, 7, 9]], 0xffe3c8),
    ...wood(place, { seed: "wide", plants: trees(0x2f8070, 0x479a76, 0x66ab76), count: 60, heightM: [8, 14], from: 60, to: 300, groveM: 60, share: 0.4, isAllowed: (x, z) => x > 4 || x < -0.3 * z - 12 }),
    ...wood(place, { seed: "wider", plants: farTrees(0x2f8070, 0x479a76, 0x66ab76), count: 1500, heightM: [8, 14], from: 300, to: 2200, groveM: 90, share: 0.4 }),
    ...placedAll(church(), placed({ at: [-52, place.land(-52, 330), 330], turned: [0, 0.8, 0] })),
    ...[[-40, 318], [-64, 312], [-30, 340], [-74, 336], [-58, 300], [-84, 318], [-44, 296]].flatMap(([x, z], i) => placedAll(house({ roof: [0xc4623f, 0xb5563a][i % 2] }), placed({ at: [x, place.land(x, z), z], turned: [0, i * 1.3, 0] }))),
    ...onRoad(place.road, 44, 1.4, cyclist("orange")),
  ],
  focus: near(44),
};

/** Cathedral and bridge over the evening river. */
const domrunde: Outdoors = {
  light: light("evening", -40, 9, { hazeM: 3400 }),
  wild: (x, z) => -6 + 10 * smoothStep(26, 17, z) + 11 * smoothStep(330, 338, z),
  soil: { colour: patches([0x6f9c93, 0x7aa59a]) },
  road: { passes: [[120, 6], [60, 7], [20, 8], [-20, 8], [-60, 7], [-120, 6]], colour: 0x8fa9a8, slopeM: 5 },
  look: { at: [0, -7.5], eyeM: 2.7, heading: 0, pitch: 6.4, fovDegrees: 34 },
  waterM: 0,
  water: 0x2b7f8a,
  things: (place) => [
    ...clouds("d", [[-30, 16, 14], [28, 20, 12], [-8, 24, 10]], 0xffdcbc),
    ...placedAll(cathedral(), placed({ at: [62, 5, 430], turned: [0, -0.55, 0] })),
    ...placedAll(archBridge(), placed({ at: [-190, 0, 345], turned: [0, 0.5, 0] })),
    ...town(),
    ...wood(place, { seed: "quay", plants: trees(0x2f8070, 0x479a76), count: 400, heightM: [9, 13], from: 340, to: 372, groveM: 12, share: 0.6, isAllowed: (_, __, height) => height > 3 }),
    ...onRoad(place.road, 123.4, 0.6, cyclist("orange", { crank: 1.9 })),
    ...onRoad(place.road, 120.6, -0.7, cyclist("ice", { crank: 0.4 })),
  ],
  focus: near(122, 0),
};

function town() {
  return Array.from({ length: 46 }, (_, i) => {
    const colour = [0xf0d9ba, 0xe2b48c, 0xcfdcd4, 0xd98f68, 0xf4e6cc][i * 7 % 5];
    return placedAll(
      house({ width: 11, depth: 13, height: 11 + i * 5 % 8, roof: [0x4b7f88, 0xa9583f, 0x3a6a75][i % 3], wall: colour, lit: 0xffcf8a }),
      placed({ at: [290 - i * 12.4, 5, 362 + i % 3 * 9], turned: [0, 0, 0] }));
  }).flat();
}

export const routes: Readonly<Record<string, Outdoors>> = {
  spiegelsee, raureif, rebenhang, buchenhoehen, "falkenjoch-runde": falkenjoch, klippenkueste, rotfels, weitblick, domrunde,
};

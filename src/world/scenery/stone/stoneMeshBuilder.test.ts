import { type BufferGeometry, Vector3 } from "three";
import { expect, it } from "vitest";
import { linearColour } from "../../../core/colour";
import type { Point } from "../../mesh/polygons";
import { stoneCellSpec } from "./stoneCells";
import { StoneMeshBuilder } from "./stoneMeshBuilder";

const rough = stoneCellSpec("STONE", 2);
const grey = 0xa39a8b;
const square: readonly Point[] = [
  [0, 0, 0],
  [6, 0, 0],
  [6, 10, 0],
  [0, 10, 0],
];

function build(steps: (b: StoneMeshBuilder) => void, seed = 1): BufferGeometry {
  const b = new StoneMeshBuilder(seed);
  steps(b);
  return b.toGeometry().toNonIndexed();
}

function rows(made: BufferGeometry, name: string, size = made.attributes[name].itemSize): number[][] {
  const { count } = made.attributes[name];
  return Array.from({ length: count }, (_, i) =>
    Array.from({ length: size }, (_, k) => Math.round(1e4 * made.attributes[name].getComponent(i, k)) / 1e4 + 0),
  );
}

/** Above 0 when all faces look outwards, and the solid's volume when it is closed. */
function volume(made: BufferGeometry): number {
  const places = rows(made, "position").map((place) => new Vector3(...place));
  let sum = 0;
  for (let i = 0; i < places.length; i += 3)
    sum += places[i].dot(new Vector3().crossVectors(places[i + 1], places[i + 2])) / 6;
  return sum;
}

it.each<{ solid: string; steps: (b: StoneMeshBuilder) => void; triangles: number; volumeM3: number }>([
  { solid: "box", steps: (b) => b.box(1, 1, 1, 3, 4, 5, grey, rough, { skip: [] }), triangles: 12, volumeM3: 24 },
  {
    solid: "beam with ends",
    steps: (b) => b.beam([0, 0, 0], [2, 3, 6], 0.5, 2, grey, rough, true),
    triangles: 12,
    volumeM3: 7,
  },
  {
    solid: "square column",
    steps: (b) => b.prism(5, 5, 0, 3, Math.SQRT2, Math.SQRT2, 4, grey, rough, { base: true }),
    triangles: 12,
    volumeM3: 12,
  },
  {
    solid: "pointed roof",
    steps: (b) => b.prism(5, 5, 2, 5, Math.SQRT2, 0, 4, grey, rough),
    triangles: 6,
    volumeM3: 4,
  },
  {
    solid: "round roof",
    steps: (b) =>
      b.cone(
        [
          [0, 0],
          [2, 0],
          [2, 2],
          [0, 2],
          [0, 0],
        ],
        2,
        [1, 5, 1],
        grey,
        rough,
      ),
    triangles: 6,
    volumeM3: 4,
  },
  {
    solid: "pitched roof with ends",
    steps: (b) => b.gable(0, 4, 0, 6, 3, 2, false, grey, rough, { color: grey, tile: rough }),
    triangles: 8,
    volumeM3: 24,
  },
  {
    solid: "pitched roof over eaves",
    steps: (b) => b.gable(0, 6, 0, 4, 3, 2, true, grey, rough),
    triangles: 20,
    volumeM3: 24 * 0.14,
  },
])("a $solid is closed, also where its frame is turned", ({ steps, triangles, volumeM3 }) => {
  for (const yaw of [0, 2]) {
    const made = build((b) => steps(b.frame(30, -5, 12, yaw)));
    expect(made.attributes.position.count / 3).toBe(triangles);
    expect(volume(made)).toBeCloseTo(volumeM3, 1);
  }
});

it("turns a frame as a compass does, and back", () => {
  const b = new StoneMeshBuilder(1).frame(10, 1, 20, Math.PI / 2);
  expect(b.world([3, 2, 0]).map(Math.round)).toEqual([10, 3, 23]);
  expect(b.frame().world([3, 2, 0]).map(Math.round)).toEqual([3, 2, 0]);
});

it("leaves out what has no area", () => {
  const b = new StoneMeshBuilder(1);
  b.poly(
    [
      [0, 0, 0],
      [1, 0, 0],
    ],
    grey,
    rough,
  );
  b.poly(
    [
      [0, 0, 0],
      [1, 1, 1],
      [3, 3, 3],
    ],
    grey,
    rough,
  );
  expect(b.triangles).toBe(0);
});

it("lays stones by the metre, also on slopes, and on the side that looks outwards", () => {
  const made = build((b) => {
    b.poly(square, grey, rough, { inside: [3, 5, -1] });
    b.poly(
      [
        [0, 0, 0],
        [6, 0, 0],
        [6, 3, -4],
        [0, 3, -4],
      ],
      grey,
      rough,
    );
    b.poly(
      [
        [0, 0, 0],
        [6, 0, 0],
        [6, 0, -4],
        [0, 0, -4],
      ],
      grey,
      rough,
    );
  });
  const uvs = rows(made, "uv");
  expect(uvs.slice(0, 3)).toEqual([
    [0, 0],
    [3, 0],
    [3, 5],
  ]);
  expect(uvs.slice(6, 9)).toEqual([
    [0, 0],
    [3, 0],
    [3, 2.5],
  ]);
  expect(uvs.slice(12, 15)).toEqual([
    [0, 0],
    [3, 0],
    [3, 2],
  ]);
});

it("runs courses on around a tower", () => {
  const made = build((b) => b.prism(50, 30, 0, 4, 3, 3, 8, grey, rough, { top: null }));
  const [places, uvs] = [rows(made, "position"), rows(made, "uv")];
  const across = new Map<string, Set<number>>();
  places.forEach((place, i) => {
    const corner = place.map((at) => at.toFixed(2)).join();
    across.set(corner, (across.get(corner) ?? new Set()).add(Math.round(100 * uvs[i][0])));
    expect(uvs[i][1]).toBeCloseTo(place[1] / 2);
  });
  // Two corners have two texture coordinates each: those at the foot and at the top where the ring closes.
  expect([...across.values()].filter(({ size }) => size > 1)).toHaveLength(2);
});

it("shades a round tower without facets", () => {
  const made = build((b) => b.frame(5, 0, 5, 1).prism(0, 0, 0, 4, 3, 2, 8, grey, rough, { top: null, round: true }));
  const [places, normals] = [rows(made, "position"), rows(made, "normal", 3)];
  places.forEach(([x, , z], i) => {
    const outward = new Vector3(x - 5, 0, z - 5).normalize().multiplyScalar(4).setY(1);
    expect(outward.angleTo(new Vector3(...normals[i]))).toBeLessThan(0.02);
  });
});

it("says where the cell begins", () => {
  const made = build((b) =>
    b.walls(
      [
        [0, 0],
        [6, 0],
      ],
      0,
      8,
      grey,
      stoneCellSpec("PORTAL", 6),
      [3, -1],
      true,
    ),
  );
  expect(rows(made, "aTile")[0]).toEqual([0.5, 0.25]);
  expect(rows(made, "uv")[2]).toEqual([0.998, 0.998]);
});

it.each([
  { sootH: 10, y: 0, share: 0.8 },
  { sootH: 10, y: 5, share: 0.9 },
  { sootH: 10, y: 10, share: 1 },
  { sootH: 0, y: -0.1, share: 0.8 },
  { sootH: 0, y: 0, share: 1 },
])("with soot up to $sootH m, a wall has $share of its colour at $y m", ({ sootH, y, share }) => {
  const made = build((b) => {
    b.sootH = sootH;
    b.poly(
      [
        [0, y, 0],
        [1, y, 0],
        [1, y, 1],
      ],
      grey,
      rough,
      { vary: 0 },
    );
  });
  expect(made.attributes.color.getX(0)).toBeCloseTo(share * linearColour(grey)[0], 5);
});

it("gives each seed its own colours, always the same", () => {
  const colours = (seed: number) =>
    rows(
      build((b) => b.box(0, 0, 0, 1, 1, 1, grey, rough), seed),
      "color",
    );
  expect(colours(5)).toEqual(colours(5));
  expect(colours(5)).not.toEqual(colours(6));
});

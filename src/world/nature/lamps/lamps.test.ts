import { BoxGeometry, BufferGeometry, Group, InstancedMesh, Matrix4, type Mesh, Scene, Vector3, Vector4 } from "three";
import { expect, it } from "vitest";
import { StepRunner } from "../../../core/steps";
import type { HeightAt } from "../../landscape/buildSite";
import type { WorldLayout } from "../../records";
import { findLamps } from "../weather/nearLamps";
import { createLamps } from "./createLamps";
import { LampLights } from "./lampLights";
import { lampSpots } from "./lampSpots";
import { pavedGround } from "./pavedGround";

/** Two instances of a model, the second 10 m along x and turned around, in a group that stands 100 m high. */
function pair(name: string, geometry: BufferGeometry, userData = {}): Group {
  const mesh = Object.assign(new InstancedMesh(geometry, undefined, 2), { name, userData });
  mesh.setMatrixAt(0, new Matrix4());
  mesh.setMatrixAt(1, new Matrix4().makeRotationY(Math.PI).setPosition(10, 0, 0));
  const group = new Group().add(mesh);
  group.position.y = 100;
  return group;
}

function single(name: string, y: number): InstancedMesh {
  const mesh = Object.assign(new InstancedMesh(post(), undefined, 1), { name });
  mesh.setMatrixAt(0, new Matrix4().setPosition(0, y, 0));
  return mesh;
}

const post = () => new BoxGeometry(0.4, 4, 0.8).translate(0, 2, 0);
const withArm = () => new BoxGeometry(0.4, 8, 2).translate(0, 4, 1);

it.each([
  { what: "a post: in its middle, just below the top", lamps: pair("lantern_post", post()), first: [0, 103.68, 0] },
  {
    what: "a lamp with an arm: inside the arm's end",
    lamps: pair("street_light", withArm()),
    first: [0, 107.65, 1.75],
  },
  { what: "a lamp of the catalog", lamps: pair("pr_lamp_classic", post()), first: [0, 103.68, 0] },
  { what: "a lamp of the city", lamps: pair("city-laternen", post()), first: [0, 105.68, -1.4] },
  {
    what: "a head of its own, before that of the table",
    lamps: pair("city-laternen", post(), { lampHead: [0, 4.65, 0.5] }),
    first: [0, 104.65, 0.5],
  },
  {
    what: "any mesh with a head of its own",
    lamps: pair("ufer-laternen", post(), { lampHead: [0, 4.65, 0] }),
    first: [0, 104.65, 0],
  },
  { what: "no bench", lamps: pair("bench", post()), first: null },
  { what: "no name that every object knows", lamps: pair("constructor", post()), first: null },
  { what: "no lamp without a shape", lamps: pair("street_light", new BufferGeometry()), first: null },
])("finds the bulbs of $what", ({ lamps, first }) => {
  const spots = lampSpots(lamps).map(({ head }) => head.toArray().map((value) => Number(value.toFixed(4)) + 0));
  expect(spots).toEqual(first ? [first, [10 - first[0], first[1], 0 - first[2]]] : []);
});

it("shines by its glow, and at the edge of the picture as if it were off", () => {
  const lights = new LampLights();
  const {
    bulbMat: { color },
    edgeBase,
    glow,
    poolMat,
    haloMat,
  } = lights;
  lights.setGlow(1);
  expect([...color.toArray(), edgeBase.value]).toEqual(
    [8.1, 8.1 * 0.78, 8.1 * 0.5, 0.6 / 8.1].map((value) => expect.closeTo(value)),
  );
  expect([poolMat, haloMat].map(({ uniforms }) => uniforms.uGlow)).toEqual([glow, glow]);
  lights.setGlow(0.3);
  expect(
    [color.r, ...[haloMat, poolMat].map(({ uniforms }) => uniforms.uGlow.value)],
    "faint lamps of an evening shine, and leave the ground as it is",
  ).toEqual([expect.closeTo(2.85), 0.3, 0]);
  lights.setGlow(0);
  expect([color.r, edgeBase.value, glow.value]).toEqual([expect.closeTo(0.6), 1, 0]);
  lights.dispose();
});

it("lays a pool on the ground below each lamp, and none where no lamps are", () => {
  const groundAt = (x: number, z: number) => 100 + 0.1 * x + 0.02 * z * z;
  const kit = createLamps({ groundAt });
  const lit = (decor: Group) => {
    const run = new StepRunner(kit.ofGroup(decor));
    run.runUntil(Infinity);
    return run.result;
  };
  expect(lit(new Group())).toBeNull();

  const { group, dispose } = lit(pair("lantern_post", post()))!;
  const [bulbs, halos, pools] = group.children as [InstancedMesh, InstancedMesh, Mesh];
  const place = new Matrix4();
  expect(group.name).toBe("lamps");
  for (const [mesh, belowM] of [
    [bulbs, 0.12],
    [halos, 0.15],
  ] as const) {
    mesh.getMatrixAt(1, place);
    expect(new Vector3().setFromMatrixPosition(place).toArray()).toEqual([
      10,
      expect.closeTo(103.68 - belowM, 4),
      expect.closeTo(0),
    ]);
  }
  const { position, aPool } = pools.geometry.attributes;
  expect([position.count, pools.geometry.index!.count]).toEqual([2 * 81, 2 * 64 * 6]);
  const aboveM = Array.from(
    { length: position.count },
    (_, i) => position.getY(i) - groundAt(position.getX(i), position.getZ(i)),
  );
  expect([Math.min(...aboveM), Math.max(...aboveM)]).toEqual([expect.closeTo(0.05, 4), expect.closeTo(0.05, 4)]);
  expect([position.getX(81), position.getZ(81), aPool.getX(81), aPool.getY(81)]).toEqual([3.5, -6.5, -1, -1]);
  // The pool's triangles are seen from above.
  const [a, b, c] = [0, 1, 2].map((i) => new Vector3().fromBufferAttribute(position, pools.geometry.index!.getX(i)));
  expect(b.sub(a).cross(c.sub(a)).y).toBeGreaterThan(0);
  dispose();
  kit.dispose();
});

it.each([
  { what: "on the pavement that lies above the ground", groundY: 99.8, slope: 0.02, lowest: 99.92, highest: 100.18 },
  { what: "level on a bridge", groundY: 90, slope: 0.5, lowest: 100.05, highest: 100.05 },
])("lays a lamp's pool $what", ({ groundY, slope, lowest, highest }) => {
  const kit = createLamps({ groundAt: (x) => groundY + slope * x });
  const run = new StepRunner(kit.ofGroup(new Group().add(single("lantern_post", 100))));
  run.runUntil(Infinity);
  const { position } = (run.result!.group.children[2] as Mesh).geometry.attributes;
  const heights = Array.from({ length: position.count }, (_, i) => position.getY(i));
  expect([Math.min(...heights), Math.max(...heights)]).toEqual([expect.closeTo(lowest, 3), expect.closeTo(highest, 3)]);
  run.result!.dispose();
  kit.dispose();
});

it("fills the glass of a lamp that tells of one, and puts the halo around its middle", () => {
  const kit = createLamps({ groundAt: () => 100 });
  const run = new StepRunner(
    kit.ofGroup(
      pair("city-laternen", post(), {
        lampHead: [0, 5.68, -1.4],
        lampGlass: { at: [0, 5.7, -1.5], halfM: [0.2, 0.03, 0.3] },
      }),
    ),
  );
  run.runUntil(Infinity);
  const [bulbs, halos] = run.result!.group.children as [InstancedMesh, InstancedMesh];
  const place = new Matrix4();
  bulbs.getMatrixAt(1, place);
  bulbs.geometry.computeBoundingBox();
  const { min, max } = bulbs.geometry.boundingBox!.clone().applyMatrix4(place);
  expect([min.y, max.y, max.x - min.x, (min.z + max.z) / 2]).toEqual(
    [105.67, 105.73, 0.4, 1.5].map((value) => expect.closeTo(value, 2)),
  );
  halos.getMatrixAt(1, place);
  expect(new Vector3().setFromMatrixPosition(place).toArray()).toEqual(
    [10, 105.7, 1.5].map((value) => expect.closeTo(value, 4)),
  );
  run.result!.dispose();
  kit.dispose();
});

it("lights a wider circle below the high lamps of a bridge, which follows the road and ends behind them", () => {
  const field = { near: (x: number) => ({ d: 0, footAlt: 100 + 0.04 * x }) };
  const kit = createLamps({ groundAt: () => 80, layout: { def: {}, field } as unknown as WorldLayout });
  const lamp = Object.assign(single("sev-laternen", 100.1), { userData: { lampHead: [0, 11.4, -1.6] } });
  const run = new StepRunner(kit.ofGroup(new Group().add(lamp)));
  run.runUntil(Infinity);
  const [bulbs, , pools] = run.result!.group.children as [InstancedMesh, InstancedMesh, Mesh];
  pools.geometry.computeBoundingBox();
  const { min, max } = pools.geometry.boundingBox!;
  expect([min, max].map((end) => end.toArray())).toEqual(
    [
      [-18.38, 99.41, -19.98],
      [18.38, 100.89, 0.4],
    ].map((end) => end.map((value) => expect.closeTo(value, 2))),
  );

  const slot = new Vector4();
  findLamps(
    new Scene().add(Object.assign(new Group().add(bulbs), { name: "lamps" })) as Scene,
    new Vector3(),
    [slot],
    0.5,
  );
  expect(slot.w).toBeCloseTo(1);
  run.result!.dispose();
  kit.dispose();
});

it("finds a city's pavements above the ground beside its roads, higher before houses, but neither on the road nor above a bank; where roads join, the higher one", () => {
  const groundAt = (x: number) => (Math.abs(x) > 12 ? 96 : Math.abs(x) > 5 ? 99.7 : x < -1 ? 99.9 : 100);
  const route = {
    ds: 1,
    length: 100,
    wrap: (d: number) => d,
    pointAt: (_d: number, out: object) => Object.assign(out, { x: 0, z: 0, dirX: 0, dirZ: -1 }),
  };
  // Another road joins on the left, a little lower.
  const roads = [0, -3].map((middle) => ({
    route: { ds: 1, altAt: () => 100 + 0.04 * middle },
    index: {
      nearest: (x: number) => (Math.abs(x - middle) < 4.6 ? { d: Math.abs(x - middle), i: 0, t: 0 } : undefined),
    },
  }));
  const field = { near: (x: number) => ({ d: Math.abs(x), footAlt: 100 }), nearestIdx: () => 5, roads };
  const layout = {
    def: { city: { rows: [{ side: 1, from: 0, to: 1 }] } },
    sections: [{ i: 0, a: 0, b: 100 }],
    route,
    field,
  } as unknown as WorldLayout;
  const heights = (ground: HeightAt) => [-8, -2.3, 0, 8, 13].map((x) => ground(x, 0));
  expect(heights(pavedGround({ groundAt, layout }))).toEqual([
    100.1,
    expect.closeTo(100.02),
    expect.closeTo(100.04),
    expect.closeTo(100.12),
    96,
  ]);
  expect(heights(pavedGround({ groundAt, layout: { ...layout, def: { ...layout.def, city: undefined } } }))).toEqual([
    99.7, 99.9, 100, 99.7, 96,
  ]);
});

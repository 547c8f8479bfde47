import { BoxGeometry } from "three";
import { expect, it } from "vitest";
import { glb, glbFiles } from "./glb";
import { emptyMesh, joined, meshOf, placed, pointOf, tube } from "./mesh";
import { polygonised } from "./polygonised";
import { ball, blended, mirrored } from "./shapes";
import { type Bone, turnBy, weightsByDistance } from "./skeleton";
import { cross, dot } from "./vectors";

const bones: Bone[] = [
  { name: "root", at: [0, 0, 0] },
  { name: "arm_l", parent: "root", at: [0, 1, 0], turned: turnBy(0, 0, Math.PI / 2) },
  { name: "hand_l", parent: "arm_l", at: [0.5, 1, 0] },
];

it("keeps names, bones, shapes to blend to and plain positions of a figure", async () => {
  const mesh = tube(
    [
      [0, 0, 0],
      [0, 1, 0],
      [0, 2, 0],
    ],
    [0.1, 0.1, 0.1],
  );
  const skin = weightsByDistance(mesh.positions, bones, [
    { bone: "root", to: [0, 1, 0] },
    { bone: "arm_l", to: [0, 2, 0] },
  ]);
  const part = { mesh, skin, attributes: { _TPOSE: mesh.positions }, morphs: { rund: mesh.normals } };
  const file = await glb({
    skeleton: bones,
    clips: [{ name: "Wave", timesS: [0, 1], bones: { arm_l: { rotation: [0, 0, 0, 1, 0, 0, 1, 0] } } }],
    extras: { atlas: 1 },
    meshes: [
      { name: "near", parts: [{ material: "skin", paint: { ramp: [0x804020, 0xffc0a0] }, ...part }] },
      { name: "far", below: "far_low", parts: [{ material: "shirt", paint: { ramp: [0x804020, 0xffc0a0] }, ...part }] },
    ],
  });
  const root = (await glbFiles.readBinary(file)).getRoot();
  expect(root.listMaterials().map((material) => material.getName())).toEqual(["skin", "shirt"]);
  expect(root.listScenes()[0].getExtras()).toEqual({ atlas: 1 });
  expect(
    root
      .listNodes()
      .find((node) => node.getName() === "far")!
      .getParentNode()!
      .getName(),
  ).toBe("far_low");
  const [near] = root.listMeshes();
  expect(near.getExtras()).toEqual({ targetNames: ["rund"] });
  const [primitive] = near.listPrimitives();
  for (const name of ["POSITION", "_TPOSE"])
    expect(primitive.getAttribute(name)!.getArray()).toBeInstanceOf(Float32Array);
  expect(primitive.listTargets()).toHaveLength(1);
  const hand = root.listNodes().find((node) => node.getName() === "hand_l")!;
  // The arm's own X points up, so its hand, which lies to the left, is down its Y.
  expect(hand.getTranslation().map((value) => Number(value.toFixed(3)) + 0)).toEqual([0, -0.5, 0]);
  hand.getWorldTranslation().forEach((value, axis) => expect(value).toBeCloseTo(bones[2].at[axis]));
  expect(root.listAnimations().map((clip) => clip.getName())).toEqual(["Wave"]);
});

it("keeps colours, places and extras of parts that hang on each other", async () => {
  const file = await glb({
    plainPositions: true,
    nodes: [
      { name: "bike", extras: { pedalX: 0.1 } },
      { name: "crank", below: "bike", at: [0, 0.3, 0] },
      { name: "pedal", below: "crank", at: [0.1, 0.2, 0] },
    ],
    meshes: [
      {
        name: "plate",
        below: "pedal",
        parts: [
          {
            material: "metal",
            mesh: meshOf(new BoxGeometry(1, 1, 1)),
            paint: { colours: Array<number[]>(24).fill([0.02, 0.5, 1]).flat() },
          },
        ],
      },
    ],
  });
  const root = (await glbFiles.readBinary(file)).getRoot();
  const node = (name: string) => root.listNodes().find((one) => one.getName() === name)!;
  expect(
    node("plate")
      .getWorldTranslation()
      .map((value) => Number(value.toFixed(6))),
  ).toEqual([0.1, 0.5, 0]);
  expect([node("plate").getScale(), node("bike").getExtras()]).toEqual([[1, 1, 1], { pedalX: 0.1 }]);
  const [primitive] = root.listMeshes()[0].listPrimitives();
  // Dark paints differ by less than a 255th of full light.
  expect(primitive.getAttribute("COLOR_0")!.getElement(0, [])).toEqual(
    [0.02, 0.5, 1].map((value) => expect.closeTo(value, 3)),
  );
  expect(Math.max(...primitive.getAttribute("POSITION")!.getArray()!)).toBe(0.5);
});

it("makes closed surfaces of shapes, with no vertex on their plane of symmetry", () => {
  const two = polygonised(
    mirrored(blended(0.05, ball([0.1, 0, 0], 0.12), ball([0.1, 0.2, 0], 0.08))),
    { min: [-0.3, -0.2, -0.2], max: [0.3, 0.4, 0.2] },
    { cell: 0.02 },
  );
  const edges = new Map<string, number>();
  for (let i = 0; i < two.indices.length; i++) {
    const [from, to] = [two.indices[i], two.indices[i % 3 === 2 ? i - 2 : i + 1]];
    edges.set(`${from}-${to}`, (edges.get(`${from}-${to}`) ?? 0) + 1);
  }
  for (const [edge, count] of edges) expect([count, edges.get(edge.split("-").reverse().join("-"))]).toEqual([1, 1]);
  let sixVolumes = 0;
  for (let i = 0; i < two.indices.length; i += 3) {
    const [a, b, c] = two.indices.slice(i, i + 3).map((vertex) => pointOf(two.positions, vertex));
    sixVolumes += dot(a, cross(b, c));
  }
  // Positive when all triangles face outwards. Two balls with a radius of 12 cm hold 14 litres and two of 8 cm hold 4,
  // less what they share.
  expect(sixVolumes / 6).toBeGreaterThan(0.012);
  expect(two.positions.filter((value, i) => i % 3 === 0 && Math.abs(value) < 1e-5)).toEqual([]);
});

it("joins meshes without mixing their triangles", () => {
  const box = meshOf(new BoxGeometry(1, 1, 1), placed({ at: [0, 2, 0] }));
  const both = joined(box, emptyMesh(), box);
  expect(Math.max(...both.indices)).toBe(both.shades.length - 1);
  expect(both.indices.slice(36)).toEqual(box.indices.map((index) => index + 24));
});

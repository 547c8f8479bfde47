import { BufferAttribute, type BufferGeometry, Vector3 } from "three";
import { mergeGeometries } from "three/addons/utils/BufferGeometryUtils.js";
import { expect, it } from "vitest";
import { surfaceKinds } from "../../../files/models/surfaceKinds";
import { farTreeGeometry } from "./farTree";
import { firstLightSprayMark } from "./sprays";
import { broadleafGeometry, pineGeometry, poplarGeometry } from "./trees";

/** Gives a tree the surfaces that loaded models have, with bark on what isn't a leaf. */
function model(tree: BufferGeometry, { isBare = false } = {}): BufferGeometry {
  const { aLeaf } = tree.attributes;
  if (isBare) (aLeaf.array as Float32Array).fill(0);
  return tree.setAttribute(
    "aSurf",
    new BufferAttribute(
      Uint8Array.from(aLeaf.array, (leaf) => (leaf ? surfaceKinds.none : surfaceKinds.rinde)),
      1,
    ),
  );
}

/** All its leaves at the top of a tall trunk. */
function palm(): BufferGeometry {
  const tree = broadleafGeometry(true, 11);
  const { position, aLeaf } = tree.attributes;
  const { y: topM } = sizeOf(tree);
  for (let i = 0; i < position.count; i++) if (aLeaf.getX(i)) position.setY(i, topM + 0.4 * position.getY(i));
  return tree;
}

function sizeOf(g: BufferGeometry): Vector3 {
  g.computeBoundingBox();
  return g.boundingBox!.getSize(new Vector3());
}

it.each([
  { name: "a broad tree", tree: () => model(broadleafGeometry(true, 11)) },
  { name: "a cone", tree: () => model(pineGeometry(true, 21)) },
  {
    name: "a group of trees",
    tree: () =>
      model(mergeGeometries([pineGeometry(true, 21), pineGeometry(true, 23).scale(0.8, 0.8, 0.8).translate(4, 0, 1)])),
  },
  { name: "a column", tree: () => model(poplarGeometry(true, 31)) },
  { name: "a palm", tree: () => model(palm()) },
  { name: "a bare tree", tree: () => model(broadleafGeometry(true, 11), { isBare: true }) },
])("$name keeps its outline in 40 triangles", ({ tree }) => {
  const like = tree();
  const far = farTreeGeometry(like);
  expect(far.attributes.position.count / 3).toBeLessThanOrEqual(40);
  const [size, wanted] = [sizeOf(far), sizeOf(like)];
  expect(Math.abs(size.y / wanted.y - 1)).toBeLessThan(0.12);
  for (const axis of ["x", "z"] as const) expect(Math.abs(size[axis] / wanted[axis] - 1)).toBeLessThan(0.3);
  for (const { array } of Object.values(far.attributes)) expect(array.every(Number.isFinite)).toBe(true);
});

it.each([
  { name: "a bare tree", isBare: true },
  { name: "a rimed one", isBare: false },
])("$name lets the sky through in winter, within 40 triangles", ({ isBare }) => {
  const { position, aLeaf } = farTreeGeometry(model(broadleafGeometry(true, 11), { isBare }), true, true).attributes;
  expect(position.count / 3).toBeLessThanOrEqual(40);
  // Marks of twigs lie between those of wood and of leaves.
  const haze = Array.from(aLeaf.array).filter((leaf) => leaf > 0.5 && leaf < 0.8);
  expect(haze.length).toBeGreaterThan(position.count / 3);
});

it("gives fronds to palms, but not to a pine whose limbs carry an umbrella as high", () => {
  const palmTree = model(palm());
  const pine = palmTree.clone();
  const { position, aLeaf } = pine.attributes;
  const { y: topM } = sizeOf(pine);
  // Each piece of bark that reaches the crown stands out to another side.
  for (let i = 0; i < position.count; i++)
    if (!aLeaf.getX(i) && position.getY(i) > 0.3 * topM)
      position.setXYZ(i, 0.3 * topM * (i % 2 ? 1 : -1), 0.9 * topM, 0);
  const hasFronds = (tree: BufferGeometry) =>
    farTreeGeometry(tree).attributes.aLeaf.array.some((leaf) => leaf >= firstLightSprayMark);
  expect([palmTree, pine].map(hasFronds)).toEqual([true, false]);
});

it("lights the top of a column as its leaves are, which look up there", () => {
  const like = model(poplarGeometry(true, 31));
  const { y: heightM } = sizeOf(like);
  const { position, normal } = like.attributes;
  const ball = new Vector3();
  for (let i = 0; i < position.count; i++)
    normal.setXYZ(
      i,
      ...ball
        .set(position.getX(i), 4 * (position.getY(i) / heightM - 0.5), position.getZ(i))
        .normalize()
        .toArray(),
    );
  const { normal: far, position: at } = farTreeGeometry(like).attributes;
  const top = Array.from({ length: at.count }, (_, i) => i).filter((i) => at.getY(i) > 0.75 * heightM);
  expect(top.length).toBeGreaterThan(0);
  for (const i of top) expect(far.getY(i)).toBeGreaterThan(0.6);
});

it("turns every triangle of a crown outwards, or one could look into it", () => {
  const { position, normal, aLeaf } = farTreeGeometry(model(broadleafGeometry(true, 11))).attributes;
  const at = (i: number) => new Vector3().fromBufferAttribute(position, i);
  for (let i = 0; i < position.count; i += 3) {
    if (!aLeaf.getX(i)) continue;
    const face = at(i + 1)
      .sub(at(i))
      .cross(at(i + 2).sub(at(i)));
    expect(face.dot(new Vector3().fromBufferAttribute(normal, i + 1))).toBeGreaterThan(0);
  }
});

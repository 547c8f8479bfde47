import { Group, Matrix4, Object3D, Vector3 } from "three";
import { expect, it } from "vitest";
import { whole } from "../../core/steps";
import { attributeOf, emptyList, fanIndex, normalBytes, pushPoints, repeat } from "./floatLists";
import { planarTiles } from "./planarTiles";
import { emptyFace, middleOf, placePoints, type Point, takeFace, type Triple, turnOutward } from "./polygons";
import { beamCorners, boxCorners, boxFaces, capFace, ringCorners, ringFaces } from "./solids";
import { standStill } from "./standStill";

/** A list with a first block so small that no solid fits into it. */
const list = () => emptyList(16);

/** What every builder does with a solid. */
function build(points: readonly Point[], faces: readonly (readonly number[])[], frame = new Matrix4()) {
  const [positions, normals, face] = [list(), list(), emptyFace()];
  const polygons: number[] = [];
  const places: number[] = [];
  const inside: Triple = [0, 0, 0];
  placePoints(places, points, frame);
  middleOf(inside, places);
  for (const order of faces) {
    if (!takeFace(face, places, order)) continue;
    turnOutward(face, places, inside);
    pushPoints(positions, 3, places, face.order);
    repeat(normals, 3, face.normal, face.order.length);
    polygons.push(face.order.length);
  }
  const [position, normal] = [whole(attributeOf(positions, 3)), whole(normalBytes(normals))];
  const triangles = polygons.reduce((sum, corners) => sum + corners - 2, 0);
  const { array: index } = whole(fanIndex(polygons, position.count, triangles));
  return Array.from({ length: triangles }, (_, i) => ({
    corners: [0, 1, 2].map((k) => new Vector3().fromBufferAttribute(position, index[3 * i + k])),
    normal: new Vector3().fromBufferAttribute(normal, index[3 * i]),
  }));
}

const tower = (sides: number, topM: number) => {
  const hasTip = topM === 0;
  return build(
    [...ringCorners(0, 0, 0, 2, sides), ...(hasTip ? [[0, 3, 0] as const] : ringCorners(0, 0, 3, topM, sides))],
    [...ringFaces(sides, hasTip), ...(hasTip ? [] : [capFace(sides, sides)]), capFace(0, sides)],
  );
};
const hexagonM2 = 6 * Math.sqrt(3);

it.each([
  { solid: "box", built: build(boxCorners(1, 2, 3, 3, 5, 7), boxFaces), triangles: 12, volumeM3: 24 },
  {
    solid: "box that is turned and far from the origin",
    built: build(boxCorners(-1, 0, -2, 1, 3, 2), boxFaces, new Matrix4().makeRotationY(1).setPosition(900, 50, -700)),
    triangles: 12,
    volumeM3: 24,
  },
  {
    solid: "slanting beam",
    built: build(beamCorners([0, 0, 0], [2, 3, 6], 0.5, 2), boxFaces),
    triangles: 12,
    volumeM3: 7,
  },
  {
    solid: "upright beam",
    built: build(beamCorners([1, 4, 1], [1, 0, 1], 0.5, 2), boxFaces),
    triangles: 12,
    volumeM3: 4,
  },
  {
    solid: "beam without length",
    built: build(beamCorners([1, 4, 1], [1, 4, 1], 0.5, 2), boxFaces),
    triangles: 0,
    volumeM3: 0,
  },
  { solid: "column", built: tower(6, 2), triangles: 20, volumeM3: 3 * hexagonM2 },
  { solid: "cone", built: tower(6, 0), triangles: 10, volumeM3: hexagonM2 },
])("a $solid is closed and looks outward", ({ built, triangles, volumeM3 }) => {
  expect(built).toHaveLength(triangles);
  const edges = new Map<string, number>();
  let volume = 0;
  for (const { corners, normal } of built) {
    const [a, b, c] = corners;
    volume += a.dot(new Vector3().crossVectors(b, c)) / 6;
    const winding = new Vector3().subVectors(b, a).cross(new Vector3().subVectors(c, a));
    expect(normal.angleTo(winding)).toBeLessThan(0.01);
    for (const [from, to] of [
      [a, b],
      [b, c],
      [c, a],
    ]) {
      const [there, back] = [
        [from, to],
        [to, from],
      ].map((ends) => ends.map((end) => end.toArray().map((at) => at.toFixed(2))).join());
      edges.set(there, (edges.get(there) ?? 0) + 1);
      edges.set(back, (edges.get(back) ?? 0) - 1);
    }
  }
  expect([...edges.values()].filter((left) => left !== 0)).toEqual([]);
  expect(volume).toBeCloseTo(volumeM3, 1);
});

it("puts the corners of boxes, beams and rings where builders count on them", () => {
  expect(boxCorners(0, 0, 0, 1, 1, 1)[6]).toEqual([0, 1, 1]);
  expect(beamCorners([0, 0, 0], [4, 0, 0], 2, 1)[3]).toEqual([4, 0.5, 1]);
  const [corner] = ringCorners(5, 5, 0, Math.SQRT2, 4);
  expect(corner.map((at) => Math.round(at * 1e6) / 1e6)).toEqual([6, 0, 6]);
});

it("leaves out a face whose corners lie on a line", () => {
  expect(takeFace(emptyFace(), [0, 0, 0, 1, 1, 1, 3, 3, 3], [0, 1, 2])).toBe(false);
});

it.each([
  { face: "wall of 6 m to the south", normal: [0, 0, 1], places: [2, 1, 5, 8, 4, 5], tiles: [0, 0, 3, 1] },
  { face: "wall of 6 m to the east", normal: [1, 0, 0], places: [2, 1, 5, 2, 4, -1], tiles: [0, 0, 3, 1] },
  { face: "level ground", normal: [0, 1, 0], places: [2, 1, 5, 8, 1, 2], tiles: [0, 0, 3, 1] },
])("lays tiles by the metre on a $face", ({ normal, places, tiles }) => {
  const out: number[] = [];
  planarTiles(out, places, normal as Triple, [2, 1, 5], 2, 3);
  expect(out.map((at) => at + 0)).toEqual(tiles);
});

it("leaves what stands still where it is, however it came there, and on what carries it", () => {
  const placed = new Object3D();
  placed.position.x = 1;
  const byMatrix = Object.assign(new Object3D(), { matrixAutoUpdate: false });
  byMatrix.matrix.makeTranslation(2, 0, 0);
  const quay = new Group().add(placed, byMatrix);
  standStill(quay);
  const land = new Group().add(quay);
  land.position.x = 10;
  land.updateMatrixWorld();
  expect([placed, byMatrix].map(({ matrixWorld: { elements } }) => elements[12])).toEqual([11, 12]);
});

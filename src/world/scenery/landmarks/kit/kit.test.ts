import { type BufferGeometry, type Mesh, type MeshBasicMaterial, Vector3 } from "three";
import { describe, expect, it } from "vitest";
import { whole } from "../../../../core/steps";
import { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { assembleLandmark, landmarkBuilders } from "./assembleLandmark";
import { landmarkFlag, lantern, rockLump } from "./details";
import { floodlight, groundRows, lightGround, litGround } from "./floodlights";
import { disposeLandmarkMaterials, landmarkMaterials, setLandmarkNight } from "./landmarkMaterials";
import { landmarkPalette, landmarkTiles } from "./landmarkPalette";
import { gableRoof, roundTower } from "./towers";
import { crenellations, ellipticArchOpening, roundArchOpening, wallWithOpenings } from "./walls";

const { stone, slate } = landmarkPalette;
const { rough } = landmarkTiles;

interface Face {
  area: number;
  normal: Vector3;
  middle: Vector3;
}

function facesOf(build: (b: StoneMeshBuilder) => void): { faces: Face[]; geometry: BufferGeometry } {
  const builder = new StoneMeshBuilder(1);
  build(builder);
  const geometry = builder.toGeometry();
  const { position } = geometry.toNonIndexed().attributes;
  const faces = Array.from({ length: position.count / 3 }, (_, i): Face => {
    const [a, b, c] = [0, 1, 2].map((k) => new Vector3().fromBufferAttribute(position, 3 * i + k));
    const cross = b.clone().sub(a).cross(c.clone().sub(a));
    return { area: cross.length() / 2, normal: cross.normalize(), middle: a.add(b).add(c).divideScalar(3) };
  });
  return { faces, geometry };
}
const areaTowards = (faces: readonly Face[], x: number, y: number, z: number) =>
  faces.reduce((sum, { area, normal }) => sum + (normal.dot(new Vector3(x, y, z)) > 0.999 ? area : 0), 0);
/** How much more faces look to one side than to the other: 0 if they enclose a body. */
const imbalance = (faces: readonly Face[]) =>
  faces.reduce((sum, { area, normal }) => sum.addScaledVector(normal, area), new Vector3()).length();

describe("a wall", () => {
  it("has a front, a back and sides in its openings", () => {
    const door = roundArchOpening(0, 1, 0, 2, 32);
    const window = { x0: 3, x1: 4, sill: 2, top: () => 3, segs: 1 };
    const { faces } = facesOf((b) =>
      wallWithOpenings(b, -5, 5, 0, 6, 0, 1, [door, window], stone, rough, { caps: true }),
    );
    const left = 60 - (4 + Math.PI / 2) - 1;
    expect(areaTowards(faces, 0, 0, 1)).toBeCloseTo(left, 1);
    expect(areaTowards(faces, 0, 0, -1)).toBeCloseTo(left, 1);
    // A jamb of the door, one of the window, and an end.
    expect(areaTowards(faces, 1, 0, 0)).toBeCloseTo(2 + 1 + 6, 6);
    expect(areaTowards(faces, -1, 0, 0)).toBeCloseTo(2 + 1 + 6, 6);
    // The window's sill, and the top.
    expect(areaTowards(faces, 0, 1, 0)).toBeCloseTo(1 + 10, 6);
  });

  it("is cut off where an arch is higher", () => {
    const { geometry } = facesOf((b) =>
      wallWithOpenings(b, -5, 5, 0, 3, 0, 1, [ellipticArchOpening(0, 2, 0, 1, 9)], stone, rough),
    );
    expect(geometry.boundingBox!.max.y).toBeCloseTo(3, 6);
  });

  it.each([
    { lengthM: 10, merlons: 5 },
    { lengthM: 1, merlons: 1 },
  ])("of $lengthM m wears $merlons merlons", ({ lengthM, merlons }) => {
    const { faces } = facesOf((b) => crenellations(b, 0, lengthM, 5, 0, 1, stone, rough));
    expect(faces.filter(({ normal, middle }) => normal.y > 0.999 && middle.y > 6.5)).toHaveLength(2 * merlons);
  });
});

it("closes towers and roofs below", () => {
  const roof = { h: 6, color: slate, tile: rough };
  const tower = facesOf((b) => roundTower(b, 0, 0, 0, 10, 3, 12, stone, roof, false));
  expect(tower.geometry.boundingBox!.max.y).toBeCloseTo(16.5, 5);
  expect(tower.faces.some(({ normal, middle }) => normal.y < -0.999 && Math.abs(middle.y - 10.5) < 1e-3)).toBe(true);
  const { geometry } = facesOf((b) => gableRoof(b, -4, 4, -6, 6, 5, 4, false, slate, rough, null, 1));
  // Outside the walls, the roof is as steep: 1 m further out it is 1 m lower.
  expect(geometry.boundingBox!.max.y).toBeCloseTo(9, 5);
  expect(geometry.boundingBox!.min.y).toBeCloseTo(4 - 0.14, 5);
});

it("forms boulders without holes, the same for the same seed", () => {
  const lump = (seed: number) => facesOf((b) => rockLump(b, 1, 2, 3, 2, 1, 2, stone, rough, seed));
  expect(imbalance(lump(5).faces)).toBeLessThan(0.05);
  expect(lump(5).geometry.attributes.position.array).toEqual(lump(5).geometry.attributes.position.array);
  expect(lump(5).geometry.attributes.position.array).not.toEqual(lump(6).geometry.attributes.position.array);
});

it("lets a lantern shine on the wall beside it, however large its faces are", () => {
  const set = landmarkBuilders(7);
  set.stone.box(-10, -10, -1, 10, 10, 0, stone, rough);
  lantern(set.glow, set.stone, 3, 2, 0.4);
  const { geometry } = whole(assembleLandmark("burg", set, "high")).getObjectByName(
    "burg-lampenschein",
  ) as Mesh<BufferGeometry>;
  const { position, color } = geometry.attributes;
  const brightest = (fromM: number, toM: number) =>
    Math.max(
      0,
      ...Array.from({ length: position.count }, (_, i) => {
        const awayM = Math.hypot(position.getX(i) - 3, position.getY(i) - 2.2);
        return Math.abs(position.getZ(i) - 0.02) < 1e-3 && awayM >= fromM && awayM < toM ? color.getX(i) : 0;
      }),
    );
  const [below, beside, further] = [brightest(0, 0.6), brightest(1, 2), brightest(4, 20)];
  expect(below).toBeGreaterThan(3 * beside);
  expect(beside).toBeGreaterThan(3 * further);
  expect(Array.from({ length: position.count }, (_, i) => position.getZ(i)).some((z) => z < -0.5)).toBe(false);
  disposeLandmarkMaterials();
});

it("lays a pool of light on the ground before a floodlit wall, and none in the air beside a cliff", () => {
  const set = landmarkBuilders(7);
  set.stone.box(-2, 0, -2, 2, 5, 2, stone, rough);
  const cliffX = 6;
  const groundAt = (x: number) => (x < cliffX ? 0 : -30);
  floodlight(set, groundAt, 4, 0, Math.PI / 2, 3, true);
  lightGround(set.glow, groundAt, groundRows(-16, -16, 16, 16, 2), litGround.snow);
  const {
    geometry: {
      attributes: { position, color },
    },
  } = whole(assembleLandmark("burg", set, "high")).getObjectByName("burg-lampenschein") as Mesh<BufferGeometry>;
  const points = Array.from({ length: position.count }, (_, i) => ({
    x: position.getX(i),
    y: position.getY(i),
    light: color.getX(i),
  }));
  const brightest = (fromX: number, toX: number) =>
    Math.max(0, ...points.map(({ x, light }) => (x >= fromX && x <= toX ? light : 0)));
  expect(brightest(3, 5)).toBeGreaterThan(4 * brightest(-6, -3));
  expect(points.some(({ x, y }) => x > cliffX + 0.1 && y > -29.5)).toBe(false);
  disposeLandmarkMaterials();
});

it("joins what was built into one mesh for each material, and lights it at night", () => {
  const set = landmarkBuilders(7);
  landmarkFlag(set.cloth, set.stone, 0, 0, 0, 3, 2, [stone, slate], 0);
  lantern(set.glow, set.stone, 0, 0, 0);
  const parts = (level: "low" | "high") =>
    whole(assembleLandmark("burg", set, level)).children.map(
      ({ name, castShadow }) => `${name}${castShadow ? ", in shadow" : ""}`,
    );
  expect(parts("high")).toEqual(["burg-stein, in shadow", "burg-licht", "burg-tuch, in shadow", "burg-lampenschein"]);
  expect(parts("low")).toEqual(["burg-stein", "burg-licht", "burg-tuch", "burg-lampenschein"]);

  const { glow, beam } = landmarkMaterials();
  const lit = [0, 0.5, 1].map((night) => {
    setLandmarkNight(night);
    return [glow.color.r, beam.opacity, beam.visible];
  });
  expect(lit).toEqual([
    [0.45, 0, false],
    [1.75, 0.175, true],
    [expect.closeTo(3.05, 6), 0.35, true],
  ]);
  const [, mesh] = whole(assembleLandmark("burg", set, "low")).children as Mesh<BufferGeometry, MeshBasicMaterial>[];
  expect(mesh.material).toBe(glow);
  disposeLandmarkMaterials();
  expect(landmarkMaterials().glow).not.toBe(glow);
  disposeLandmarkMaterials();
  setLandmarkNight(0);
});

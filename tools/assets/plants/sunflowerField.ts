import { type Chance, chance } from "../kit/chance";
import { addVertex, boxOf, emptyMesh, fitted, type Mesh, triangleCount } from "../kit/mesh";
import type { Part } from "../kit/model";
import { cross, plus, type Point, times, unit } from "../kit/vectors";

const [sizeM, heightM] = [16, 2.16];
const half = sizeM / 2;
const rows = 20;
/** Height of the dark mass behind the leaves, and its distance from the tile's edges. */
const [bodyM, insetM] = [1.25, 0.55];

/**
 * A tile of a field of sunflowers, whose heads look to +X, with leaves from the ground up to just below the heads. One
 * triangle stands for one head or three leaves, in the simple form for three heads: the program draws them inside of
 * it.
 */
export function sunflowerField(name: string, isLow: boolean): Part[] {
  const draw = chance(name);
  const [body, leaves, heads] = [massOf(isLow ? 1 : 5), emptyMesh(), emptyMesh()];
  const left = (isLow ? 245 : 2460) - triangleCount(body);
  const larger = isLow ? 1.5 : 1;
  // From afar, three heads are one triangle.
  const headM = 0.155 * (isLow ? 2.1 : 1);
  const count = Math.floor(left * (isLow ? 0.55 : 0.36));
  for (let i = 0; i < count; i++) {
    // Evenly spread, so that neither gaps nor clumps are seen.
    const row = i % rows;
    const place = (Math.floor(i / rows) + draw()) / Math.ceil(count / rows);
    const topM = heightM * (0.76 + 0.24 * draw() ** 0.7);
    const radiusM = headM * draw.between(0.8, 1.15);
    const [turn, nod] = [draw.between(-0.45, 0.45), draw.between(-0.35, 0.3)];
    const facing: Point = [Math.cos(turn) * Math.cos(nod), Math.sin(nod), Math.sin(turn) * Math.cos(nod)];
    const at: Point = [
      ((row + 0.5 + draw.between(-0.25, 0.25)) / rows - 0.5) * (sizeM + 0.2),
      topM - (isLow ? 1.3 : 2) * radiusM,
      (place - 0.5) * (sizeM + 0.2),
    ];
    addDisc(heads, at, facing, radiusM, unit([0.62, 0.75, 0.2 * turn]), draw.between(0.2, 1));
  }
  const around = Math.floor((left - count) * (isLow ? 0.75 : 0.6));
  for (let i = 0; i < left - count; i++) addLeaf(leaves, draw, i < around ? i % 4 : undefined, larger);
  const parts: Part[] = [
    { material: "grass", mesh: body, paint: { ramp: [0x2c4818, 0x456a26] } },
    { material: "leaves_blatt", mesh: leaves, paint: { ramp: [0x34581f, 0x527a2b, 0x7a9c3e] } },
    { material: isLow ? "leaves_koerbe" : "leaves_korb", mesh: heads, paint: { ramp: [0xd8900e, 0xf2ae14, 0xffc822] } },
  ];
  const box = boxOf(parts.map(({ mesh }) => mesh));
  return parts.map((part) => ({
    ...part,
    mesh: fitted(
      part.mesh,
      { min: [box.min[0], 0, box.min[2]], max: box.max },
      { min: [-half, 0, -half], max: [half, heightM, half] },
    ),
  }));
}

/** Adds a leaf on one of the tile's four sides, or anywhere on top if `side` is undefined. */
function addLeaf(mesh: Mesh, draw: Chance, side: number | undefined, larger: number): void {
  const radiusM = 0.17 * draw.between(0.8, 1.25) * larger;
  const [along, out] = [draw.between(-1, 1) * (half - 0.2), half - insetM + draw.between(-0.05, 0.45)];
  const heading = side === undefined ? draw() * 2 * Math.PI : (side * Math.PI) / 2 + draw.between(-0.7, 0.7);
  // Leaves hang: their faces are seen from beside the field as well as from above.
  const rise = side === undefined ? draw.between(0.5, 1.2) : draw.between(0.1, 0.8);
  const y = side === undefined ? bodyM + draw.between(-0.05, 0.35) : 0.15 + (bodyM + 0.2) * draw() ** 0.8;
  const sides: readonly Point[] = [
    [out, y, along],
    [along, y, out],
    [-out, y, along],
    [along, y, -out],
  ];
  const at: Point = side === undefined ? [along, y, draw.between(-1, 1) * (half - 0.2)] : sides[side];
  const facing: Point = [Math.cos(heading) * Math.cos(rise), Math.sin(rise), Math.sin(heading) * Math.cos(rise)];
  addDisc(
    mesh,
    at,
    facing,
    radiusM,
    unit([facing[0], 0.7, facing[2]]),
    draw.between(0.15, 1) * Math.min(1, 0.5 + 0.4 * y),
  );
}

/** Adds a triangle that just encloses a circle of this radius. */
function addDisc(mesh: Mesh, at: Point, facing: Point, radiusM: number, normal: Point, shade: number): void {
  const right = unit(cross([0, 1, 0], facing));
  const up = cross(facing, right);
  mesh.indices.push(
    ...[0, 1, 2].map((corner) => {
      const turn = Math.PI / 2 + (corner * 2 * Math.PI) / 3;
      return addVertex(
        mesh,
        plus(at, plus(times(right, 2 * radiusM * Math.cos(turn)), times(up, 2 * radiusM * Math.sin(turn)))),
        normal,
        shade,
      );
    }),
  );
}

/** A low box, open below. */
function massOf(steps: number): Mesh {
  const mesh = emptyMesh();
  const end = half - insetM;
  const face = (corners: readonly Point[]) => {
    for (const i of [0, 1, 2, 0, 2, 3])
      mesh.indices.push(addVertex(mesh, corners[i], [0, 1, 0], corners[i][1] > 0 ? 0.8 : 0.1));
  };
  for (let i = 0; i < steps; i++) {
    const [from, to] = [i, i + 1].map((step) => ((2 * step) / steps - 1) * end);
    face([
      [from, bodyM, -end],
      [from, bodyM, end],
      [to, bodyM, end],
      [to, bodyM, -end],
    ]);
    face([
      [from, 0, end],
      [to, 0, end],
      [to, bodyM, end],
      [from, bodyM, end],
    ]);
    face([
      [to, 0, -end],
      [from, 0, -end],
      [from, bodyM, -end],
      [to, bodyM, -end],
    ]);
    face([
      [end, 0, to],
      [end, 0, from],
      [end, bodyM, from],
      [end, bodyM, to],
    ]);
    face([
      [-end, 0, from],
      [-end, 0, to],
      [-end, bodyM, to],
      [-end, bodyM, from],
    ]);
  }
  return mesh;
}

import { lerp } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { type Chance, chance } from "../kit/chance";
import { addVertex, boxOf, emptyMesh, fitted, type Mesh } from "../kit/mesh";
import type { Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import type { Ramp } from "../kit/ramp";
import { cross, minus, type Point, unit } from "../kit/vectors";

interface Field {
  /** Length of the square's sides, and height of the plants. */
  sizeM: number;
  heightM: number;
  /** Number of rows, which run along Z. With 1, plants stand anywhere. */
  rows: number;
  leaves: Ramp;
  /**
   * Ears or blossoms on top: half their width, their length, and their share of the loose triangles. The others are
   * leaves or stalks.
   */
  tops: { colours: Ramp; halfM: number; lengthM: number; share: number };
}

/** Low bushes with bare ground between their rows. */
interface Bushes extends Field {
  /** Width of a row, as a share of the distance from row to row. */
  dense: number;
  soil: Ramp;
}

/** Tall stalks that stand closely. */
interface Stalks extends Field {
  /** Height of the closed body below ears and leaves, as a share of the plants' height. */
  bodyShare: number;
  /** Width of the lane for the tractor in the middle. */
  laneM?: number;
}

export type FieldForm = Bushes | Stalks;

/**
 * Builds one tile of a field. Crops that stand closely are a closed body with a ragged edge of stalks, low bushes are
 * separate rows. Ears, leaves or blossoms stand on top.
 */
export function field(name: string, form: FieldForm, isLow: boolean): Part[] {
  const { sizeM, heightM, leaves, tops } = form;
  const { green, colour } = "soil" in form ? rowsOf(name, form, isLow) : standing(name, form, isLow);
  const parts: Part[] = [
    { material: "grass", mesh: green, paint: { ramp: leaves } },
    { material: "leaves_bluete", mesh: colour, paint: { ramp: tops.colours } },
  ];
  const box = boxOf([green, colour]);
  const to = { min: [-sizeM / 2, 0, -sizeM / 2], max: [sizeM / 2, heightM, sizeM / 2] } as const;
  const grown = parts.map((part) => ({
    ...part,
    mesh: fitted(part.mesh, { min: [box.min[0], 0, box.min[2]], max: box.max }, to),
  }));
  return "soil" in form ? [...grown, { material: "erde", mesh: ground(sizeM), paint: { ramp: form.soil } }] : grown;
}

interface Crop {
  green: Mesh;
  colour: Mesh;
}

const trianglesOf = (isLow: boolean) => (isLow ? 245 : 2460);

/** A field of bushes in rows: ridges with jagged tops in place of single plants. */
function rowsOf(name: string, { sizeM, heightM, rows, dense, tops }: Bushes, isLow: boolean): Crop {
  const draw = chance(name);
  const bodyM = heightM - tops.lengthM * 0.75;
  const [green, colour] = [emptyMesh(), emptyMesh()];
  const pitchM = sizeM / rows;
  const count = isLow ? Math.min(rows, 10) : rows;
  const strips = Array.from({ length: count }, (_, i) => {
    const middle = ((i + 0.5) / count - 0.5) * sizeM;
    const half = ((sizeM / count) * dense) / 2;
    return [middle - half, middle + half];
  });
  const steps = isLow
    ? Math.max(1, Math.floor(90 / strips.length / 4))
    : Math.max(3, Math.floor(1000 / strips.length / 6));
  for (const [from, to] of strips)
    addRidge(green, { from, to, lengthM: sizeM, heightM: bodyM, steps, across: 2, isRound: true });
  // The ground takes two triangles.
  const left = trianglesOf(isLow) - green.indices.length / 3 - 2;
  const ears = Math.floor(left * tops.share);
  const larger = isLow ? 2.4 : 1;
  for (let i = 0; i < ears; i++) {
    const [from, to] = strips[i % strips.length];
    const z = ((Math.floor(i / strips.length) + draw()) / Math.ceil(ears / strips.length) - 0.5) * sizeM * 0.99;
    addEar(
      colour,
      draw,
      [lerp(from, to, draw.between(0.08, 0.92)), bodyM - 0.25 * tops.lengthM, z],
      tops.halfM * larger,
      tops.lengthM * draw.between(0.75, 1),
    );
  }
  for (let i = 0; i < left - ears; i++) {
    const [from, to] = strips[i % strips.length];
    addEar(
      green,
      draw,
      [draw() < 0.5 ? to : from, bodyM * draw.between(0.35, 0.95), draw.between(-0.5, 0.5) * sizeM * 0.98],
      0.09 * pitchM ** 0.3 * larger,
      0.3 * bodyM,
    );
  }
  return { green, colour };
}

/**
 * Stalks around and on top of a closed body that is lower than they are, so that the field looks neither like a wall
 * nor level.
 */
function standing(name: string, { sizeM, heightM, rows, tops, laneM = 0, bodyShare }: Stalks, isLow: boolean): Crop {
  const draw = chance(name);
  const [green, colour] = [emptyMesh(), emptyMesh()];
  const half = sizeM / 2;
  const insetM = 0.3;
  const strips =
    laneM > 0 && !isLow
      ? [
          [insetM - half, -laneM / 2],
          [laneM / 2, half - insetM],
        ]
      : [[insetM - half, half - insetM]];
  for (const [from, to] of strips) {
    const [steps, across] = isLow ? [3, 3] : [12, Math.round(14 / strips.length)];
    addRidge(green, {
      from,
      to,
      lengthM: sizeM - 2 * insetM,
      heightM: heightM * bodyShare,
      steps,
      across,
      isRound: false,
    });
  }
  const left = trianglesOf(isLow) - green.indices.length / 3;
  const tipped = Math.floor(left * tops.share);
  const stalks = left - tipped;
  const around = Math.floor(stalks * (isLow ? 0.7 : 0.45));
  const larger = isLow ? 2.6 : 1;
  const onRow = () =>
    rows === 1
      ? draw.between(-half, half) * 0.98
      : ((Math.floor(draw() * rows) + 0.5 + draw.between(-0.2, 0.2)) / rows) * sizeM - half;
  // In the simple form, maize has narrower and darker leaves: wide ones, paler than the body below, would look like
  // tents.
  const isFarMaize = isLow && rows > 1;
  const halfM = 0.075 * heightM ** 0.6 * (isFarMaize ? 1.4 : isLow ? 4.5 : 1);
  const brightest = isFarMaize ? 0.6 : 1;
  for (let i = 0; i < stalks; i++) {
    const along = draw.between(-half, half);
    const edge = half - draw.between(0, insetM);
    const [x, z] =
      i >= around
        ? [onRow(), along * 0.98]
        : [
            [edge, along],
            [-edge, along],
            [along, edge],
            [along, -edge],
          ][i % 4];
    // On top of the field, and from afar, only the upper ends of stalks are seen, so they begin high up.
    const footM = i < around && !isLow ? 0 : heightM * bodyShare * 0.8;
    addEar(green, draw, [x, footM, z], halfM, heightM * draw.between(0.8, 0.96) - footM, {
      loose: 0.12,
      darkest: 0.42,
      brightest,
    });
  }
  for (let i = 0; i < tipped; i++) {
    const isEdge = i % 4 === 0;
    const edge = (i % 8 ? 1 : -1) * (half - draw.between(0, insetM));
    const [x, z] = isEdge
      ? i % 16 < 8
        ? [edge, draw.between(-half, half)]
        : [draw.between(-half, half), edge]
      : [onRow(), draw.between(-half, half) * 0.98];
    const topM = heightM * draw.between(0.88, 1);
    addEar(colour, draw, [x, topM - tops.lengthM, z], tops.halfM * larger, tops.lengthM);
  }
  return { green, colour };
}

interface Ridge {
  from: number;
  to: number;
  lengthM: number;
  heightM: number;
  steps: number;
  across: number;
  isRound: boolean;
}

/** A long body with an uneven top, open below. */
function addRidge(mesh: Mesh, { from, to, lengthM, heightM, steps, across, isRound }: Ridge): void {
  const at = (column: number, step: number): Point => {
    const z = (step / steps - 0.5) * lengthM;
    if (column < 0 || column > across) return [column < 0 ? from : to, 0, z];
    const x = lerp(from, to, isRound && across === 2 ? [0.16, 0.5, 0.84][column] : column / across);
    const edge = isRound && column !== across / 2 ? 0.78 : 1;
    return [x, heightM * edge * (0.84 + 0.22 * noise3(x * 1.3 + 40, 0, z * 1.1 + 40)), z];
  };
  const face = (corners: readonly Point[]) => {
    const normal = unit(cross(minus(corners[1], corners[0]), minus(corners[2], corners[0])));
    const rough = 0.2 * (noise3(corners[0][0] * 2.1, 3, corners[0][2] * 2.1) - 0.5);
    mesh.indices.push(
      ...corners.map((corner) => {
        // Lit as one level surface: otherwise the body's edges and steps would show between the stalks.
        if (!isRound)
          return addVertex(
            mesh,
            corner,
            unit([0.5 * normal[0], 1, 0.5 * normal[2]]),
            (corner[1] > 0 ? 0.42 : 0.22) + 0.3 * rough,
          );
        const side = (corner[1] > 0 ? 0.68 : 0.4) + 0.5 * (noise3(corner[0] * 3.7, 9, corner[2] * 3.7) - 0.5);
        const shade = clamp(lerp(side, 0.16 + 0.48 * normal[1], clamp(3 * normal[1], 0, 1)) + rough, 0, 1);
        return addVertex(mesh, corner, unit([normal[0], normal[1] + 0.5, normal[2]]), shade);
      }),
    );
  };
  for (let step = 0; step < steps; step++) {
    for (let column = -1; column <= across; column++) {
      const [a, b, c, d] = [at(column, step), at(column + 1, step), at(column + 1, step + 1), at(column, step + 1)];
      face([a, c, b]);
      face([a, d, c]);
    }
  }
  // Each row is closed at both ends.
  for (const step of [0, steps]) {
    for (let column = 0; column < across; column++) {
      const [a, b] = [at(column, step), at(column + 1, step)];
      const [belowA, belowB]: Point[] = [
        [a[0], 0, a[2]],
        [b[0], 0, b[2]],
      ];
      face(step === 0 ? [belowA, a, b] : [belowA, b, a]);
      face(step === 0 ? [belowA, b, belowB] : [belowA, belowB, b]);
    }
  }
}

interface Ear {
  loose: number;
  darkest: number;
  brightest?: number;
}

function addEar(
  mesh: Mesh,
  draw: Chance,
  [x, y, z]: Point,
  halfM: number,
  lengthM: number,
  { loose, darkest, brightest = 1 }: Ear = { loose: 0.35, darkest: 0.25 },
): void {
  const turn = draw() * 2 * Math.PI;
  const [cos, sin] = [Math.cos(turn) * halfM, Math.sin(turn) * halfM];
  const lean = loose * lengthM;
  const shade = draw.between(darkest, brightest);
  const corners: Point[] = [
    [x - cos, y, z - sin],
    [x + draw.between(-lean, lean), y + lengthM, z + draw.between(-lean, lean)],
    [x + cos, y, z + sin],
  ];
  mesh.indices.push(...corners.map((corner) => addVertex(mesh, corner, unit([-sin * 3, 0.8, cos * 3]), shade)));
}

function ground(sizeM: number): Mesh {
  const mesh = emptyMesh();
  const half = sizeM / 2;
  mesh.indices.push(
    ...(
      [
        [-half, -half],
        [-half, half],
        [half, half],
        [-half, -half],
        [half, half],
        [half, -half],
      ] as const
    ).map(([x, z]) => addVertex(mesh, [x, 0.015, z], [0, 1, 0], 0.5)),
  );
  return mesh;
}

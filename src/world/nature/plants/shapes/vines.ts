import { BufferAttribute, BufferGeometry, ConeGeometry, CylinderGeometry, Object3D, Vector3 } from "three";
import { hash3, seededRandom } from "../../../space/random";
import { foliage, mergePlantParts, moveVertices, type PlantPart } from "./plantParts";
import { markSprays } from "./sprays";

/** Outline of a wall of leaves, seen along the row: metres across the row and up. */
type Section = readonly (readonly [x: number, y: number])[];

/** Length of a segment in metres. Rows are planted in pieces of this length. */
const segmentM = 3.6;
/** Height of the wire on which the leaves begin. */
const wireM = 0.78;
/**
 * Length of the dark wall inside of a segment's leaves. It is shorter than the segment, so that sprays cover its ends:
 * otherwise it would show as a dark slab at a row's end.
 */
const shadeM = 2.9;

/** Wall of leaves near the rider. One sees the next rows over it, and below it the soil between the trunks. */
const nearSection: Section = [
  [0.1, 0.72],
  [0.11, 1.3],
  [-0.11, 1.3],
  [-0.1, 0.72],
];
const farSection: Section = [
  [0.13, 0.84],
  [0, 1.42],
  [-0.13, 0.84],
];
const postM = 1.85;
const postColour = 0xa3927a;
const [spraysInBall, sprayM] = [20, 0.6];
/** Number and size of sprays in the distance: a few large ones have the outline of many. */
const [farSprays, farSprayM] = [8, 1.5];
/**
 * Angle in radians by which sprays are turned out of the row, towards one end or the other: parallel to the row, they
 * would be invisible to whoever looks along it.
 */
const sprayYaw = 0.55;

/** The wall of leaves of one segment, open at its ends and below. */
export function vineCanopyGeometry(section: Section, gaps: number, jitter: number, seed: number): BufferGeometry {
  const random = seededRandom(seed);
  const rings = Array.from({ length: gaps + 1 }, (_, k) => {
    const isInner = k > 0 && k < gaps;
    const own = isInner ? jitter : 0;
    const width = 1 + (random() - 0.5) * 2 * jitter * (isInner ? 1 : 0.5);
    const droop = (random() - 0.4) * jitter * (isInner ? 1.6 : 0.8);
    return section.map(([x, y]) => {
      const upper = Math.max(0, (y - 0.9) / 0.9);
      const px = x * width + (random() - 0.5) * 0.6 * own;
      const py = y + droop * upper + (random() - 0.5) * own * upper;
      return new Vector3(px, py, shadeM * (k / gaps - 0.5) + (random() - 0.5) * 0.8 * own);
    });
  });
  const corners: Vector3[] = [];
  for (let k = 0; k < gaps; k++) {
    const [a, b] = [rings[k], rings[k + 1]];
    for (let i = 0; i < section.length - 1; i++) corners.push(a[i], a[i + 1], b[i + 1], a[i], b[i + 1], b[i]);
  }
  const wall = new BufferGeometry().setFromPoints(corners);
  wall.computeVertexNormals();
  const { normal } = wall.attributes;
  const round = new Vector3();
  const face = new Vector3();
  corners.forEach(({ x, y }, i) => {
    round
      .set(x, 0.8 * (y - 1.2), 0)
      .normalize()
      .add(face.fromBufferAttribute(normal, i))
      .normalize();
    normal.setXYZ(i, round.x, round.y, round.z);
  });
  return wall;
}

/** Lets only the leaves sway, and gives each of their triangles a light of its own. */
export function vineWindWeights(g: BufferGeometry, frameCount: number): BufferGeometry {
  const { position, normal, color, aWind, aLeaf } = g.attributes;
  const turned = new Vector3();
  for (let i = 0; i < position.count; i++) {
    aWind.setX(i, i < frameCount ? 0 : 3 * Math.max(0, position.getY(i) - wireM));
    if (aLeaf.getX(i) < 0.5) continue;
    turned.fromBufferAttribute(normal, i);
    turned.setY(turned.y + 0.8).normalize();
    normal.setXYZ(i, turned.x, turned.y, turned.z);
    scaleVertex(color as BufferAttribute, i, 0.78 + 0.34 * hash3(Math.floor(i / 3), 17, 4242));
  }
  return g;
}

/**
 * `aLeaf` at the ends of a wall of leaves. It rises to 1 in the middle, and so tells `leafPatterned` where to fray the
 * ends, which would otherwise look cut off.
 */
export const rowEndMark = 0.98;

/** Marks a wall, whose first vertex is `from`. The lower `footInside`, the more its foot is frayed too. */
function markRowEnds(
  { attributes: { position, aLeaf } }: BufferGeometry,
  from: number,
  {
    attributes: {
      position: { count },
    },
  }: BufferGeometry,
  footInside: number,
): void {
  for (let i = from; i < from + count; i++) {
    const inside = Math.abs(position.getZ(i)) > segmentM / 4 ? 0 : position.getY(i) > 1 ? 1 : footInside;
    aLeaf.setX(i, rowEndMark + (1 - rowEndMark) * inside);
  }
}

function scaleVertex(color: BufferAttribute, i: number, light: number): void {
  color.setXYZ(i, color.getX(i) * light, color.getY(i) * light, color.getZ(i) * light);
}

/** One segment of a row along z. */
export function vineRowGeometry(isDetailed: boolean, seed: number): BufferGeometry {
  if (isDetailed) return detailedRow(seed);
  const post = new CylinderGeometry(0.042, 0.042, postM, 3, 1, true).translate(0, postM / 2, 0.06 - segmentM / 2);
  const frameCount = post.index!.count;
  const wall = vineCanopyGeometry(farSection, 1, 0.16, seed);
  const g = mergePlantParts(
    [
      { g: post, color: postColour },
      { g: wall, color: 0x9a9a9a, ao: true },
      { g: largeSprays(seed), color: foliage },
    ],
    wireM,
  );
  const { position, color } = g.attributes;
  // Each row is a bright crest over its own shade: only so does one tell it from the next.
  for (let i = position.count - 3 * farSprays; i < position.count; i++)
    scaleVertex(color as BufferAttribute, i, 0.18 + 0.7 * Math.max(0, position.getY(i) - 0.3));
  markSprays(g, true);
  return vineWindWeights(g, frameCount);
}

function detailedRow(seed: number): BufferGeometry {
  const random = seededRandom(seed);
  const frame: PlantPart[] = [
    {
      g: new CylinderGeometry(0.035, 0.045, postM, 4, 1, true)
        .rotateY(Math.PI / 4)
        .translate(0, postM / 2 - 0.05, 0.06 - segmentM / 2),
      color: postColour,
    },
    {
      g: new CylinderGeometry(0.028, 0.028, segmentM, 3, 1, true).rotateX(Math.PI / 2).translate(0, wireM, 0),
      color: 0x5b4532,
    },
  ];
  for (let k = 0; k < 3; k++) {
    const [dx, dz] = [(random() - 0.5) * 0.09, (random() - 0.5) * 0.09];
    const stem = new CylinderGeometry(0.03, 0.048, wireM, 3, 2, true).translate(0, wireM / 2, 0);
    moveVertices(stem, (at) => {
      const bend = Math.sin((Math.PI * at.y) / wireM);
      at.set(at.x + dx * bend, at.y, at.z + dz * bend);
    });
    stem.rotateY(2 * random());
    const x = (random() - 0.5) * 0.04;
    frame.push({ g: stem.translate(x, 0, 1.2 * (k - 1) + (random() - 0.5) * 0.2), color: 0x4e3a29 });
  }
  const frameCount = frame.reduce((sum, { g }) => sum + g.index!.count, 0);

  const wall = vineCanopyGeometry(nearSection, 2, 0.12, seed);
  const leaves: PlantPart[] = [{ g: wall, color: 0x9a9a9a, ao: true }];
  for (let k = 0; k < 6; k++) {
    const isUpper = k >= 3;
    const z = isUpper ? -1.05 + 1.1 * (k % 3) + (random() - 0.5) * 0.3 : 1.2 * ((k % 3) - 1) + (random() - 0.5) * 0.24;
    const x = (random() - 0.5) * 0.1;
    const isTall = isUpper && random() < 0.4;
    const high = isTall ? 0.34 : isUpper ? 0.22 + 0.06 * random() : 0.27 + 0.04 * random();
    const y = isUpper ? 1.2 + 0.1 * random() + (isTall ? 0.1 : 0) : 0.74 + 0.75 * high;
    const wide = 0.22 + 0.05 * random();
    leaves.push({
      g: leafyBall(new Vector3(wide, high, 0.58 + 0.12 * random()), random).translate(x, y, z),
      color: foliage,
      ao: true,
      soft: new Vector3(0.5 * x, y - 0.35 * high, z),
    });
  }
  const grape = random() < 0.7 ? 0x3d2348 : 0x9aa84e;
  for (let k = 0; k < 3; k++) {
    // Among the leaves: further out, bunches would hang in the air.
    const x = (0.09 + 0.05 * random()) * (k % 2 === 0 ? 1 : -1);
    const bunch = new ConeGeometry(0.065, 0.17, 4, 1, true)
      .rotateX(Math.PI)
      .translate(x, 0.9, 1.2 * (k - 1) + (random() - 0.5) * 0.3);
    leaves.push({ g: bunch, color: grape });
  }
  const row = vineWindWeights(mergePlantParts([...frame, ...leaves], wireM), frameCount);
  markSprays(row, false);
  markRowEnds(row, frameCount, wall, 0.3);
  return row;
}

/** Sprays of leaves, half of them to each side of the row. */
function leafyBall(radius: Vector3, random: () => number): BufferGeometry {
  return sprays(
    spraysInBall,
    sprayM,
    random,
    () => 2 * Math.PI * random(),
    (side) =>
      new Vector3(side * (0.35 + 0.75 * random()), 1.7 * random() - 0.85, 2.4 * random() - 1.2).multiply(radius),
  );
}

function largeSprays(seed: number): BufferGeometry {
  const random = seededRandom(seed);
  // Hanging down: upright, triangles so large would be a row of little firs.
  const hanging = () => Math.PI + 0.9 * (random() - 0.5);
  const leaves = sprays(
    farSprays,
    farSprayM,
    random,
    hanging,
    (side, i) =>
      new Vector3(
        side * (0.14 + 0.1 * random()),
        1.1 + 0.35 * random(),
        segmentM * ((Math.floor(i / 2) + 0.5 + 0.25 * (random() - 0.5)) / (farSprays / 2) - 0.5),
      ),
  );
  // All are lit nearly alike, or one would see each of them.
  const { normal } = leaves.attributes;
  for (let i = 0; i < normal.count; i++) normal.setXYZ(i, 0.2 * Math.sign(normal.getX(i)), 0.5, 0);
  return leaves;
}

function sprays(
  count: number,
  sizeM: number,
  random: () => number,
  turnOf: () => number,
  middleOf: (side: number, i: number) => Vector3,
): BufferGeometry {
  const corners: Vector3[] = [];
  for (let i = 0; i < count; i++) {
    const side = i % 2 ? 1 : -1;
    const middle = middleOf(side, i);
    const turn = turnOf();
    const tilt = random() - 0.3;
    const yaw = i % 4 < 2 ? sprayYaw : -sprayYaw;
    for (const [aside, up] of [
      [0, 0.62],
      [-0.48, -0.3],
      [0.48, -0.3],
    ]) {
      const [along, high] = [
        aside * Math.cos(turn) - up * Math.sin(turn),
        aside * Math.sin(turn) + up * Math.cos(turn),
      ];
      // Seen from their own side of the row, all triangles are wound the same way.
      corners.push(
        new Vector3(side * -tilt * high * 0.6, high, -side * along)
          .applyAxisAngle(Object3D.DEFAULT_UP, yaw)
          .multiplyScalar(sizeM)
          .add(middle),
      );
    }
  }
  const leaves = new BufferGeometry().setFromPoints(corners);
  leaves.computeVertexNormals();
  return leaves;
}

import { BufferGeometry, CatmullRomCurve3, Float32BufferAttribute, TubeGeometry, Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { cylinderBetween } from "../bikes/tubes";
import type { Piece } from "./jointedShape";
import type { Paint } from "./paints";

const halfAngle = (78 * Math.PI) / 180;
const [columns, rows] = [24, 3];
const framePaint = 0x1d2024;

/** One wide lens that reaches from temple to temple, `depth` in front of the middle of the head. */
export function simpleGlasses(head: Vector3, depth: number): Piece[] {
  /** `across` runs from the right temple to the left, `up` from the lower edge to the upper. */
  const lensPoint = (across: number, up: number) => {
    const angle = halfAngle * (2 * across - 1);
    const outer = (from: number) => clamp((Math.abs(angle) - from) / (halfAngle - from), 0, 1);
    const lower = -0.021 + 0.016 * Math.cos(angle) ** 24 + 0.014 * outer(0.75);
    const upper = 0.016 - 0.003 * outer(0.9);
    const bulge = 1 + 0.03 * Math.sin(Math.PI * up);
    return new Vector3(
      head.x + Math.sin(angle) * 0.097 * bulge,
      head.y - 0.012 + lower + (upper - lower) * up,
      head.z + Math.cos(angle) * depth * bulge,
    );
  };
  const brow = new CatmullRomCurve3(
    Array.from({ length: 13 }, (_, k) =>
      lensPoint(k / 12, 1).add(new Vector3(0, 0.002, 0.002 * Math.cos(halfAngle * (k / 6 - 1)))),
    ),
  );
  const temples = [-1, 1].map((s): Piece => ({
    geometry: cylinderBetween(
      lensPoint(s > 0 ? 1 : 0, 0.8),
      new Vector3(head.x + s * 0.095, head.y - 0.006, head.z - 0.065),
      0.003,
      0.0025,
      4,
    ),
    paint: framePaint,
  }));
  return [
    { geometry: lens(lensPoint), paint: (vertex) => `lens${Math.floor(vertex / (columns + 1))}` as Paint },
    { geometry: new TubeGeometry(brow, 16, 0.0035, 4), paint: framePaint },
    ...temples,
  ];
}

function lens(pointAt: (across: number, up: number) => Vector3): BufferGeometry {
  const positions: number[] = [];
  const index: number[] = [];
  for (let row = 0; row <= rows; row++) {
    for (let column = 0; column <= columns; column++) {
      positions.push(...pointAt(column / columns, row / rows).toArray());
      if (row === rows || column === columns) continue;
      const a = row * (columns + 1) + column;
      const above = a + columns + 1;
      index.push(a, a + 1, above, a + 1, above + 1, above);
    }
  }
  const geometry = new BufferGeometry()
    .setAttribute("position", new Float32BufferAttribute(positions, 3))
    .setIndex(index);
  geometry.computeVertexNormals();
  return geometry;
}

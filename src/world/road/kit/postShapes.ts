import { BufferGeometry, ExtrudeGeometry, Float32BufferAttribute, Shape, Vector2 } from "three";
import { seededRandom } from "../../space/random";
import { boxAt, mergeColoured } from "./colouredParts";

/** Builds a post that marks the road's edge. Its wide side, on which the reflector sits, faces −z. */
export function buildDelineator(): BufferGeometry {
  const section = new Shape(
    [
      [-0.06, 0.05],
      [0.06, 0.05],
      [0.035, -0.05],
      [-0.035, -0.05],
    ].map(([x, y]) => new Vector2(x, y)),
  );
  const piece = (from: number, to: number) =>
    new ExtrudeGeometry(section, { depth: to - from, bevelEnabled: false }).rotateX(-Math.PI / 2).translate(0, from, 0);
  const head = piece(0.72, 0.98);
  const { position } = head.attributes;
  for (let i = 0; i < position.count; i++) if (position.getY(i) > 0.97) position.setY(i, 1.02 - 0.6 * position.getX(i));
  head.computeVertexNormals();
  return mergeColoured([
    [piece(-0.1, 0.72), 0xf4f4f0],
    [head, 0x16171a],
  ]);
}

export function buildKmStone(): BufferGeometry {
  return mergeColoured([
    [boxAt(0.36, 0.55, 0.16, 0, 0.27, 0), 0xf2f0ea],
    [boxAt(0.38, 0.14, 0.18, 0, 0.6, 0), 0xc9332b],
  ]);
}

/** Builds a fence post: a split trunk with five sides, a little bent, its top cut at a slant. */
export function buildFencePost(): BufferGeometry {
  const sides = 5;
  const height = 1.6;
  const random = seededRandom(4711);
  const radii = Array.from({ length: sides }, () => 0.068 + 0.022 * random());
  const corner = (ring: number, side: number) => {
    const share = ring / 2;
    const angle = (2 * Math.PI * side) / sides + 0.3;
    const radius = radii[side % sides] * (1.08 - 0.12 * share);
    const x = Math.cos(angle) * radius + 0.018 * Math.sin(Math.PI * share);
    return [x, ring < 2 ? height * share : height + 0.21 * x, Math.sin(angle) * radius];
  };
  const position: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  for (let ring = 0; ring <= 2; ring++) {
    for (let side = 0; side <= sides; side++) {
      position.push(...corner(ring, side));
      uv.push(side / sides, ring / 2);
      if (ring === 2 || side === sides) continue;
      const a = ring * (sides + 1) + side;
      const above = a + sides + 1;
      index.push(a, above, above + 1, a, above + 1, a + 1);
    }
  }
  const top = position.length / 3;
  for (let side = 0; side < sides; side++) {
    const angle = (2 * Math.PI * side) / sides + 0.3;
    position.push(...corner(2, side));
    uv.push(0.5 + 0.4 * Math.cos(angle), 0.5 + 0.4 * Math.sin(angle));
    if (side >= 2) index.push(top, top + side, top + side - 1);
  }
  const geometry = new BufferGeometry()
    .setAttribute("position", new Float32BufferAttribute(position, 3))
    .setAttribute("uv", new Float32BufferAttribute(uv, 2))
    .setIndex(index);
  geometry.computeVertexNormals();
  return geometry;
}

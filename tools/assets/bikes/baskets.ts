import type { BufferGeometry, Vector3 } from "three";
import { colouredGeometry, joinRings } from "../../../src/world/riders/bikes/colouredGeometry";
import { type DetailSpec, levelPick } from "../../../src/world/riders/bikes/detail";

interface BasketForm {
  /** Middle of the basket's bottom. */
  foot: Vector3;
  height: number;
  /** Half of the basket's width and length, at its bottom and at its top. */
  bottom: readonly [x: number, z: number];
  top: readonly [x: number, z: number];
}

const [light, woven, dark, shade] = [0xb98a52, 0xa57640, 0x8f6231, 0x6b4824];

/** Builds a basket woven of willow: strands that pass in front of one stake and behind the next. */
export function wickerBasket(detail: DetailSpec, { foot, height, bottom, top }: BasketForm): BufferGeometry {
  const rows = levelPick(detail, 1, 4, 10);
  const stakes = levelPick(detail, 8, 20, 40);
  const positions: number[] = [];
  const colours: number[] = [];
  const indices: number[] = [];
  const ring = (share: number, inset: number, colour: (stake: number) => number, bulge?: (stake: number) => number) => {
    for (let stake = 0; stake < stakes; stake++) {
      const angle = ((stake + 0.5) / stakes) * 2 * Math.PI;
      const squared = (value: number) => Math.sign(value) * Math.abs(value) ** 0.5;
      const reach = (axis: 0 | 1) => bottom[axis] + (top[axis] - bottom[axis]) * share - inset + (bulge?.(stake) ?? 0);
      positions.push(
        foot.x + reach(0) * squared(Math.sin(angle)),
        foot.y + share * height,
        foot.z + reach(1) * squared(Math.cos(angle)),
      );
      colours.push(colour(stake));
    }
    const first = colours.length - stakes;
    if (first > 0) joinRings(indices, first - stakes, first, stakes);
  };
  ring(0, Math.min(...bottom), () => shade);
  for (let row = 0; row < rows; row++) {
    const isBefore = (stake: number) => (row + stake) % 2 === 0;
    if (!detail.hi) ring(0, 0, () => woven);
    else
      for (const edge of [0.1, 0.9])
        ring(
          ((row + edge) / rows) * 0.95,
          0,
          (stake) => (isBefore(stake) ? light : dark),
          (stake) => (isBefore(stake) ? 0.0034 : -0.0024),
        );
  }
  // Rings of vertices for a thick plaited rim: height as a share of the basket's, and how far each lies inwards.
  const plaits = [
    [0.955, -0.007],
    [0.985, -0.0095],
    [1.005, -0.003],
    [1, 0.007],
  ] as const;
  if (detail.hi) for (const [share, inset] of plaits) ring(share, inset, (stake) => (stake % 3 === 0 ? dark : light));
  else ring(1, -0.004, () => light);
  for (const share of levelPick(detail, [0.03], [0.9, 0.03], [0.95, 0.5, 0.03]))
    ring(share, 0.011, (stake) => (stake % 2 ? dark : shade));
  ring(0.03, Math.min(...bottom), () => shade);
  const basket = colouredGeometry(positions, colours, indices);
  if (detail.hi) return basket;
  // Flat shading: with so few corners, smooth shading would show as stains.
  const flat = basket.toNonIndexed();
  flat.setIndex([...Array(flat.attributes.position.count).keys()]).computeVertexNormals();
  return flat;
}

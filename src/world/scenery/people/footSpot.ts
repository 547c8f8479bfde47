import { type BufferGeometry, CircleGeometry, Float32BufferAttribute } from "three";
import type { PlacedPerson } from "../placement/placed";

const spot = { radiusM: 0.42, aboveM: 0.06, darkness: 0.55 };

/** A soft dark spot on the ground, for somebody who casts no shadow. */
export function footSpot({ x, y, z, scale }: PlacedPerson, origin: { x: number; y: number; z: number }): BufferGeometry {
  const disc = new CircleGeometry(spot.radiusM * scale, 8);
  const covers = Array.from(disc.index!.array).flatMap((corner) => [0, 0, 0, corner === 0 ? spot.darkness : 0]);
  const shape = disc.rotateX(-Math.PI / 2).translate(x - origin.x, y - origin.y + spot.aboveM, z - origin.z).toNonIndexed();
  disc.dispose();
  return shape.setAttribute("color", new Float32BufferAttribute(covers, 4));
}

import { BoxGeometry, BufferAttribute, type BufferGeometry } from "three";
import { surfaceKinds } from "../../files/models/surfaceKinds";
import { faceColour } from "../../mesh/faceColour";
import type { Triple } from "../../mesh/polygons";
import type { HouseStand } from "../buildings/houseStand";
import { houseColours } from "../buildings/houseColours";
import type { ModelSize } from "../placement/modelShelf";

/** Metres that a roof reaches beyond the walls below it. */
const eavesM = 0.35;
const leastM = 0.15;
const intoGroundM = 0.4;

/**
 * Masonry from the ground up to the floor of a model house, for the side where the land falls away. Undefined on level
 * ground.
 */
export function plinth(
  { y, lowest, yaw }: HouseStand,
  x: number,
  z: number,
  size: ModelSize,
  scale: number,
  origin: Readonly<{ x: number; y: number; z: number }>,
): BufferGeometry | undefined {
  if (y - lowest < leastM) return undefined;
  const heightM = y - lowest + intoGroundM;
  const shape = new BoxGeometry(size.x * scale - 2 * eavesM, heightM, size.z * scale - 2 * eavesM)
    .toNonIndexed()
    .translate(0, -heightM / 2, 0)
    .rotateY(yaw)
    .translate(x - origin.x, y - origin.y, z - origin.z);
  const { count } = shape.attributes.position;
  const colour: Triple = [0, 0, 0];
  faceColour(colour, houseColours.plinth);
  return shape
    .setAttribute(
      "color",
      new BufferAttribute(
        Float32Array.from({ length: 3 * count }, (_, i) => colour[i % 3]),
        3,
      ),
    )
    .setAttribute("aSurf", new BufferAttribute(new Uint8Array(count).fill(surfaceKinds.stein), 1));
}

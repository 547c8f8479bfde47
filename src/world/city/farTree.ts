import { type BufferGeometry, Vector3 } from "three";
import { leafWoodColors, modelGeometry } from "../files/models/modelGeometry";
import type { WorldModel } from "../files/models/worldModel";

/** Where the simple tree's leaves begin and end, and where those of the modelled one do, by its height. */
const simpleCrown = { from: 3.6, to: 8.6, wide: 6 };
const modelledCrown = { from: 0.2, to: 1, wide: 0.6 };

const treeM = 11;

/** How much of a leaf's light comes from its place in the crown, not from where it looks. */
const roundness = 0.8;

/** As one body of leaves in the light, not as so many cards. */
export function modelledTree(model: WorldModel): BufferGeometry {
  const tree = modelGeometry(model, { height: treeM });
  const { position, normal, aLeaf } = tree.attributes;
  const middle = new Vector3(0, 0.55 * treeM, 0);
  const [out, own] = [new Vector3(), new Vector3()];
  for (let i = 0; i < position.count; i++) {
    if (aLeaf.getX(i) === 0) continue;
    out.fromBufferAttribute(position, i).sub(middle).normalize();
    own.fromBufferAttribute(normal, i).lerp(out, roundness).normalize();
    normal.setXYZ(i, own.x, own.y, own.z);
  }
  // Only woods need them.
  for (const name of ["aWind", "aLeaf", "aSurf"]) tree.deleteAttribute(name);
  return tree;
}

/** Gives the simple tree the colours and the outline of the modelled one, for whom it stands in the distance: nobody should see them change places. */
export function fitFarTree(simple: BufferGeometry, model: WorldModel): void {
  const { leaf, wood } = leafWoodColors(model);
  const { position, color } = simple.attributes;
  const wider = modelledCrown.wide * treeM / simpleCrown.wide;
  for (let i = 0; i < position.count; i++) {
    const y = position.getY(i);
    const up = (y - simpleCrown.from) / (simpleCrown.to - simpleCrown.from);
    const isLeaf = up > -0.01;
    const tint = isLeaf ? leaf : wood;
    // Real leaves shade each other, least of all at the top.
    const light = isLeaf ? 0.4 + 0.25 * up : 0.8;
    color.setXYZ(i, tint.r * light, tint.g * light, tint.b * light);
    if (!isLeaf) continue;
    const newY = treeM * (modelledCrown.from + up * (modelledCrown.to - modelledCrown.from));
    position.setXYZ(i, wider * position.getX(i), newY, wider * position.getZ(i));
  }
  position.needsUpdate = color.needsUpdate = true;
  simple.computeBoundingSphere();
}

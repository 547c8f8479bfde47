import type { BufferGeometry } from "three";
import { isLeafy, leafWoodColors, modelGeometry } from "../files/models/modelGeometry";
import type { WorldModel } from "../files/models/worldModel";
import { liftDarkColour } from "../nature/plants/modelLayers";
import { markSprays } from "../nature/plants/shapes/sprays";

/** Where the simple tree's leaves begin and end, and where those of the modelled one do, by its height. */
const simpleCrown = { from: 3.6, to: 8.6, wide: 6 };
const modelledCrown = { from: 0.2, to: 1, wide: 0.6 };

const treeM = 11;

/** In a street, with nothing but stone around, leaves look brighter than in a wood. */
const leafLight = 0.68;

/** For the leaves that `leafPatterned` draws. Light forms have fewer and larger sprays of them. */
export function modelledTree(model: WorldModel, isLight: boolean): BufferGeometry {
  const tree = modelGeometry(model, { height: treeM, tint: (colour, part) => { if (isLeafy(part)) liftDarkColour(colour).multiplyScalar(leafLight); } });
  markSprays(tree, isLight);
  return tree.deleteAttribute("aSurf");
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

import type { BufferGeometry } from "three";
import { lerp } from "../../core/easing";
import { isLeafy, modelGeometry } from "../files/models/modelGeometry";
import type { WorldModel } from "../files/models/worldModel";
import { liftDarkColour } from "../nature/plants/modelLayers";
import { farTreeGeometry } from "../nature/plants/shapes/farTree";
import { markSprays } from "../nature/plants/shapes/sprays";

const treeM = 11;
/**
 * Height at which the model's crown begins, height to which street trees are pruned so that people can walk below them,
 * and height above which branches stay where they are. The smallest trees have 0.72 of this.
 */
const [crownFootM, prunedM, wholeM] = [1.9, 3.8, 7.5];

/** Darkens the leaves of street trees: with nothing but stone around, they look brighter than in a wood. */
const leafLight = 0.68;

/**
 * Shape of a street tree, marked for the leaves that `leafPatterned` draws. Light forms have fewer and larger sprays of
 * them.
 */
export function modelledTree(model: WorldModel, isLight: boolean): BufferGeometry {
  const tree = modelGeometry(model, {
    height: treeM,
    tint: (colour, part) => {
      if (isLeafy(part)) liftDarkColour(colour).multiplyScalar(leafLight);
    },
  });
  pruneCrown(tree);
  markSprays(tree, isLight);
  return tree;
}

/**
 * Shape of a street tree in the distance, with the outline and colours of `modelledTree`: nobody should see one replace
 * the other.
 */
export function modelledFarTree(model: WorldModel, hasShadows: boolean): BufferGeometry {
  const tree = modelledTree(model, true);
  const far = farTreeGeometry(tree, hasShadows);
  tree.dispose();
  return far;
}

/** Moves the lower branches up their trunk, with all their leaves. */
function pruneCrown(tree: BufferGeometry): void {
  const { position } = tree.attributes;
  for (let i = 0; i < position.count; i++) {
    const y = position.getY(i);
    if (y > 0 && y < wholeM)
      position.setY(
        i,
        y < crownFootM ? (y * prunedM) / crownFootM : lerp(prunedM, wholeM, (y - crownFootM) / (wholeM - crownFootM)),
      );
  }
}

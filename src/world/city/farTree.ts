import type { BufferGeometry } from "three";
import { lerp } from "../../core/easing";
import { isLeafy, modelGeometry } from "../files/models/modelGeometry";
import type { WorldModel } from "../files/models/worldModel";
import { liftDarkColour } from "../nature/plants/modelLayers";
import { farTreeGeometry } from "../nature/plants/shapes/farTree";
import { markSprays } from "../nature/plants/shapes/sprays";

const treeM = 11;
/** Where its crown begins, and where it does in a street: trees there are pruned, so that people can walk below them. The smallest have 0.72 of this. */
const [crownFootM, prunedM, wholeM] = [1.9, 3.8, 7.5];

/** In a street, with nothing but stone around, leaves look brighter than in a wood. */
const leafLight = 0.68;

/** For the leaves that `leafPatterned` draws. Light forms have fewer and larger sprays of them. */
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

/** The same tree in the distance, with its outline and colours: nobody should see them change places. */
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

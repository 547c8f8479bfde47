import { BoxGeometry, type BufferGeometry } from "three";
import { swellTogether } from "../../shaders/thinThings";
import { boxAt } from "./colouredParts";
import { buildDelineator, buildFencePost, buildKmStone } from "./postShapes";
import { buildChevron, buildCurveWarning, buildForkSign, buildSignBoard } from "./signShapes";

/** Shapes that stand beside every road, each made once for a world. */
export interface KitShapes {
  /** Signs for exits to the left and to the right. */
  forkSign: readonly [left: BufferGeometry, right: BufferGeometry];
  crossSign: readonly [left: BufferGeometry, right: BufferGeometry, both: BufferGeometry];
  /** Post of a guard rail. */
  post: BufferGeometry;
  delineator: BufferGeometry;
  reflector: BufferGeometry;
  warn: BufferGeometry;
  chevron: BufferGeometry;
  kmStone: BufferGeometry;
  /** Lamp of a tunnel. */
  lamp: BufferGeometry;
  fencePost: BufferGeometry;
}

export function kitShapes(own: <T extends BufferGeometry>(shape: T) => T): KitShapes {
  return {
    forkSign: [own(buildForkSign(-1)), own(buildForkSign(1))],
    crossSign: [own(buildSignBoard(true, false)), own(buildSignBoard(false, true)), own(buildSignBoard(true, true))],
    post: own(boxAt(0.1, 0.95, 0.14, 0, 0.47, 0)),
    delineator: own(buildDelineator()),
    reflector: own(boxAt(0.04, 0.16, 0.03, 0, 0.84, -0.058)),
    warn: own(buildCurveWarning()),
    chevron: own(buildChevron()),
    kmStone: own(buildKmStone()),
    lamp: own(new BoxGeometry(0.5, 0.12, 2.2)),
    fencePost: own(swellTogether(buildFencePost())),
  };
}

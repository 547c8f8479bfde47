import { placed } from "../kit/mesh";
import type { Point } from "../kit/vectors";

/** A frame whose height runs along x: in it, round walls are trunks, bales and barrels on their side. */
export const lying = (at: Point): ReturnType<typeof placed> => placed({ at, turned: [0, 0, -Math.PI / 2] });

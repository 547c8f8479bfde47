import type { StoneMeshBuilder } from "../../../scenery/stone/stoneMeshBuilder";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";

/** A church lies along x with its choir ahead, on ground at height 0. */
export interface ChurchContext {
  b: StoneMeshBuilder;
  /** Whether to build details that only riders nearby can see. */
  hi: boolean;
  /** Colours of its walls, and of its cornices. */
  wall: number;
  trim: number;
}

export const slateColour = 0x4b5058;
export const slates = stoneCellSpec("SLATE", 3);
export const plain = stoneCellSpec("PLAIN", 1);

export type Ends = readonly [from: number, to: number];
/** The sides of the axis. */
export const sides = [1, -1] as const;

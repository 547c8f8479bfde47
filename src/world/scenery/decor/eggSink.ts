import type { BufferGeometry, Group } from "three";
import { Disposer } from "../../../core/disposer";

/** Where steps leave what is more than a model in its place. */
export interface EggSink {
  /** Become one mesh of the kit's material, with `position`, `normal`, linear `color` and, if they like, `aSurf`. Places count from the group's origin. The sink frees them. */
  readonly still: BufferGeometry[];
  /** The same, lying on the ground: it casts no shadow. A fourth number in its colours tells how much of the ground it covers. */
  readonly decal: BufferGeometry[];
  /** What stands beside the road, for meshes of their own. */
  readonly group: Group;
  /** Called in each frame in which the section is shown, with the time in seconds. */
  readonly animators: ((timeS: number) => void)[];
  /** Freed with the section. */
  readonly owned: Disposer;
}

export function eggSink(group: Group): EggSink {
  return { still: [], decal: [], group, animators: [], owned: new Disposer() };
}

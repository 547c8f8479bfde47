import type { BufferGeometry, Group } from "three";
import { Disposer } from "../../../core/disposer";

/** Where a section's decor steps leave what can't be done by placing a model. */
export interface EggSink {
  /**
   * Shapes that become one mesh of the kit's material, with `position`, `normal`, linear `color` and, if they like,
   * `aSurf`. Positions count from the group's origin. The sink frees them.
   */
  readonly still: BufferGeometry[];
  /**
   * Shapes like `still` that lie on the ground, and cast no shadow. A fourth number in their colours tells how much of
   * the ground they cover.
   */
  readonly decal: BufferGeometry[];
  /** The section's group, for things with meshes of their own. */
  readonly group: Group;
  /** Called in each frame in which the section is shown, with the time in seconds. */
  readonly animators: ((timeS: number) => void)[];
  /** What is freed together with the section. */
  readonly owned: Disposer;
}

export function eggSink(group: Group): EggSink {
  return { still: [], decal: [], group, animators: [], owned: new Disposer() };
}

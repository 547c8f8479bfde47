import { Object3D, type Vector3 } from "three";
import { Disposer } from "../../../core/disposer";

/** Air that streams from the wheel ahead to who rides behind it. */
export class DraftFlowLines {
  readonly lines = new Object3D();
  readonly #owned = new Disposer();

  /** The road runs along `dirX`, `dirZ`; `gapM` is the way to the leader, whose back wheel stands at `leader`. */
  update(dt: number, time: number, strength: number, leader: Readonly<Vector3> | null, dirX: number, dirZ: number, gapM: number): void {
    void [dt, time, strength, leader, dirX, dirZ, gapM];
  }

  dispose(): void {
    this.#owned.dispose();
  }
}

import { Frustum, Matrix4, type Box3, type PerspectiveCamera, type Vector3 } from "three";
import { clamp } from "../../../core/numbers";

/** What the sun tells about its shadows. */
export interface ShadowSun {
  /** Direction towards the sun. */
  readonly sunDir: Vector3;
  readonly shadows: {
    /** Length of the longest shadow that is drawn, measured along the sun's rays; 0 without shadows. */
    readonly longestM: number;
  };
}

/** Tells whether a camera sees a box, or the shadows that things in it cast. */
export class ViewVolume {
  readonly #frustum = new Frustum();
  readonly #matrix = new Matrix4();
  /** How far a shadow moves on the map for each metre that it falls. */
  #driftX = 0;
  #driftZ = 0;
  #deepestM = 0;

  constructor(private readonly sun: ShadowSun) {}

  aim(camera: PerspectiveCamera): void {
    camera.updateMatrixWorld();
    this.#frustum.setFromProjectionMatrix(
      this.#matrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
    );
    const { sunDir, shadows } = this.sun;
    this.#deepestM = Math.max(0, sunDir.y * shadows.longestM);
    if (this.#deepestM === 0) return;
    this.#driftX = -sunDir.x / sunDir.y;
    this.#driftZ = -sunDir.z / sunDir.y;
  }

  /** Whether the box or its shadows are in view. Shadows fall down to `groundY`. */
  sees({ min, max }: Box3, groundY: number): boolean {
    if (min.y > max.y) return false;
    const topFallM = clamp(max.y - groundY, 0, this.#deepestM);
    const bottomFallM = clamp(min.y - groundY, 0, this.#deepestM);
    const { planes } = this.#frustum;
    for (let i = 0; i < planes.length; i++) {
      const {
        normal: { x, y, z },
        constant,
      } = planes[i];
      const beside = x * (x > 0 ? max.x : min.x) + z * (z > 0 ? max.z : min.z) + constant;
      // Metres by which a shadow moves towards the inner side of this plane with each metre that it falls.
      const drift = x * this.#driftX + z * this.#driftZ - y;
      const top = y * max.y + Math.max(0, drift * topFallM);
      const bottom = y * min.y + Math.max(0, drift * bottomFallM);
      if (beside + Math.max(top, bottom) < 0) return false;
    }
    return true;
  }
}

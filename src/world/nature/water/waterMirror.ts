import {
  type Camera,
  Frustum,
  type Group,
  type InstancedMesh,
  Matrix4,
  type Mesh,
  type Scene,
  Sphere,
  Vector3,
  type WebGLRenderer,
} from "three";
import type { WaterUniforms } from "./records";
import { PlanarMirror } from "./shading/planarMirror";

/** Draws what water mirrors, no more often than needed. Only water of one altitude mirrors at a time. */
export class WaterMirror {
  /** Altitude of the water that mirrors; undefined while none is near enough. */
  level: number | undefined;
  #mirror: PlanarMirror | undefined;
  #drawnLevel: number | undefined;
  #isDue = false;
  #every = 2;
  #frame = 0;
  readonly #picture = new Frustum();
  readonly #toPicture = new Matrix4();
  readonly #around = new Sphere();
  readonly #eye = new Vector3();

  /** `surfaces` holds all water that may mirror. It is hidden while the mirror image is drawn. */
  constructor(
    private readonly uniforms: WaterUniforms,
    private readonly surfaces: Group,
  ) {}

  /**
   * Sets the mirror's resolution, as a share of the picture's along one side, and after how many frames it is drawn
   * anew. A scale of 0 switches it off.
   */
  setScale(scale: number, every: number): void {
    if (scale === 0) this.dispose();
    else if (this.#mirror) this.#mirror.setScale(scale);
    else this.#mirror = new PlanarMirror(this.uniforms, scale);
    this.#every = every;
    this.#drawnLevel = undefined;
  }

  update(): void {
    this.#frame++;
    // A mirror that is drawn every other frame takes the frames without the wide shadow map, so that all frames cost
    // alike. It stays due until a frame is drawn: films and photographs leave out most frames.
    this.#isDue ||= this.#frame % this.#every === this.#every - 1 || this.#drawnLevel !== this.level;
    if (this.level !== undefined) return;
    this.uniforms.uMirrorOn.value = 0;
    this.#drawnLevel = undefined;
  }

  /**
   * Draws the mirror image, if it is due and the camera sees water. Call it in the scene's `onBeforeRender` at the
   * latest, not while its objects are drawn: otherwise three.js numbers the lights anew, and looks up the shaders of
   * all that is lit on the way in and again on the way out.
   */
  draw(renderer: WebGLRenderer, scene: Scene, camera: Camera): void {
    if (!this.#mirror || !this.#isDue || this.level === undefined) return;
    const awayM = this.#toWaterIn(camera);
    if (awayM === Infinity) return;
    this.#isDue = false;
    this.#mirror.render(renderer, scene, camera, this.level, this.surfaces, awayM);
    this.#drawnLevel = this.level;
  }

  /** Least distance from the camera to the water that it sees, in metres; infinite if it sees none. */
  #toWaterIn(camera: Camera): number {
    this.#picture.setFromProjectionMatrix(
      this.#toPicture.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
    );
    const around = this.#around;
    const eye = this.#eye.setFromMatrixPosition(camera.matrixWorld);
    let nearestM = Infinity;
    for (const surface of this.surfaces.children as Mesh[]) {
      if (!surface.visible || !this.#picture.intersectsObject(surface)) continue;
      around
        .copy((surface as Partial<InstancedMesh>).boundingSphere ?? surface.geometry.boundingSphere!)
        .applyMatrix4(surface.matrixWorld);
      nearestM = Math.min(nearestM, around.center.distanceTo(eye) - around.radius);
    }
    return nearestM;
  }

  dispose(): void {
    this.#mirror?.dispose();
    this.#mirror = undefined;
  }
}

import {
  type Camera,
  HalfFloatType,
  LinearMipmapLinearFilter,
  Matrix4,
  type Object3D,
  PerspectiveCamera,
  Plane,
  type Scene,
  Vector2,
  Vector3,
  Vector4,
  type WebGLRenderer,
  WebGLRenderTarget,
} from "three";
import { MirroredForms } from "../../../shaders/mirrors";
import type { WaterUniforms } from "../records";

/** Least height of a camera above the water, in metres: from lower down, nobody sees into it. */
const lowestEyeM = 0.05;
const smallestPx = 64;
/** Turns places in a picture from −1..1 into those in a texture, 0..1. */
const toImage = new Matrix4().set(0.5, 0, 0, 0.5, 0, 0.5, 0, 0.5, 0, 0, 0.5, 0.5, 0, 0, 0, 1);

/** What stands around the water, drawn once more from below its surface. */
export class PlanarMirror {
  /** It has mipmaps, as ripples blur it: waves read its smaller copies. */
  readonly target = new WebGLRenderTarget(16, 16, {
    type: HalfFloatType,
    generateMipmaps: true,
    minFilter: LinearMipmapLinearFilter,
  });
  readonly camera = new PerspectiveCamera();
  #forms: MirroredForms | undefined;
  readonly #size = new Vector2();
  readonly #ahead = new Vector3();
  readonly #plane = new Plane();
  readonly #clip = new Vector4();
  readonly #corner = new Vector4();

  constructor(
    private readonly uniforms: WaterUniforms,
    private scale: number,
  ) {
    uniforms.tMirror.value = this.target.texture;
  }

  /** Sets how many pixels the mirror has for each of the picture, along one side. */
  setScale(scale: number): void {
    this.scale = scale;
  }

  /** Draws what water at altitude `level` mirrors. `hidden` is the water itself, which begins `fromM` away. */
  render(renderer: WebGLRenderer, scene: Scene, eye: Camera, level: number, hidden: Object3D, fromM = 0): void {
    const { uniforms, camera } = this;
    if (!(eye instanceof PerspectiveCamera)) return;
    if (eye.matrixWorld.elements[13] <= level + lowestEyeM) {
      uniforms.uMirrorOn.value = 0;
      return;
    }
    this.#resize(renderer);
    this.#aim(eye, level);
    uniforms.uMirrorMat.value.multiplyMatrices(toImage, camera.projectionMatrix).multiply(camera.matrixWorldInverse);
    this.#clipAt(level);
    this.#draw(renderer, scene, hidden, fromM);
    const { viewport } = eye as { viewport?: Vector4 };
    if (viewport) renderer.state.viewport(viewport);
    uniforms.uMirrorY.value = level;
    uniforms.uMirrorOn.value = 1;
  }

  dispose(): void {
    this.target.dispose();
    this.uniforms.uMirrorOn.value = 0;
    this.uniforms.tMirror.value = null;
  }

  #resize(renderer: WebGLRenderer): void {
    const { x, y } = renderer.getDrawingBufferSize(this.#size);
    const width = Math.max(smallestPx, Math.round(x * this.scale));
    const height = Math.max(smallestPx, Math.round(y * this.scale));
    if (this.target.width !== width || this.target.height !== height) this.target.setSize(width, height);
  }

  #aim(eye: PerspectiveCamera, level: number): void {
    const { camera } = this;
    const { elements: e } = eye.matrixWorld;
    camera.position.set(e[12], 2 * level - e[13], e[14]);
    camera.up.set(e[4], -e[5], e[6]);
    camera.lookAt(this.#ahead.set(-e[8], e[9], -e[10]).add(camera.position));
    camera.near = eye.near;
    camera.far = eye.far;
    camera.projectionMatrix.copy(eye.projectionMatrix);
    // A mirror swaps left and right, also in a picture that is shifted aside.
    camera.projectionMatrix.elements[8] *= -1;
    camera.updateMatrixWorld();
  }

  /** Lays the near plane into the water, so that nothing below it is drawn. */
  #clipAt(level: number): void {
    const {
      camera: {
        matrixWorldInverse,
        projectionMatrix: { elements: p },
      },
    } = this;
    const plane = this.#plane;
    plane.normal.set(0, 1, 0);
    plane.constant = -level;
    plane.applyMatrix4(matrixWorldInverse);
    const {
      normal: { x, y, z },
      constant,
    } = plane;
    const clip = this.#clip.set(x, y, z, constant);
    const corner = this.#corner.set(
      (Math.sign(x) + p[8]) / p[0],
      (Math.sign(y) + p[9]) / p[5],
      -1,
      (1 + p[10]) / p[14],
    );
    clip.multiplyScalar(2 / clip.dot(corner));
    p[2] = clip.x;
    p[6] = clip.y;
    p[10] = clip.z + 1;
    p[14] = clip.w;
  }

  #draw(renderer: WebGLRenderer, scene: Scene, hidden: Object3D, fromM: number): void {
    const { xr, shadowMap } = renderer;
    const target = renderer.getRenderTarget();
    const isStereo = xr.enabled;
    const hasNewShadows = shadowMap.autoUpdate;
    const isShown = hidden.visible;
    const moves = scene.matrixWorldAutoUpdate;
    // Collected only once, as plants have their meshes from the start of a world.
    const forms = (this.#forms ??= new MirroredForms(scene));
    hidden.visible = xr.enabled = shadowMap.autoUpdate = scene.matrixWorldAutoUpdate = false;
    forms.show(fromM, this.camera.position);
    try {
      renderer.setRenderTarget(this.target);
      renderer.state.buffers.depth.setMask(true);
      if (!renderer.autoClear) renderer.clear();
      renderer.render(scene, this.camera);
    } finally {
      forms.hide();
      hidden.visible = isShown;
      xr.enabled = isStereo;
      shadowMap.autoUpdate = hasNewShadows;
      scene.matrixWorldAutoUpdate = moves;
      renderer.setRenderTarget(target);
    }
  }
}

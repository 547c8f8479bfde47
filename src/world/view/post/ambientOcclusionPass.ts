import {
  DepthTexture,
  type Material,
  PerspectiveCamera,
  Scene,
  type Texture,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from "three";
import { GTAOPass } from "three/addons/postprocessing/GTAOPass.js";
import { materialPatch } from "../../shaders/shaderPatch";

/** Members of `GTAOPass` that its type definitions leave out. */
interface Insides {
  gtaoMaterial: Material & { uniforms: { tDepth: { value: Texture } } };
  pdMaterial: Insides["gtaoMaterial"];
  blendMaterial: Material;
  pdRenderTarget: WebGLRenderTarget;
}

/** Fades the occlusion in the distance: a dark corner is smaller than a texel there, and would leave a grid of dots. */
const fadeInDistance = materialPatch("occlusion in the distance", {
  key: "-near",
  edit: ({ fragment }) =>
    fragment.replace(
      "ao = pow(ao, scale);",
      "ao = mix( pow( ao, scale ), 1.0, smoothstep( 40.0, 120.0, - viewPos.z ) );",
    ),
  samples: (apply) => [
    apply((new GTAOPass(new Scene(), new PerspectiveCamera(), 1, 1) as unknown as Insides).gtaoMaterial),
  ],
});

/**
 * Darkens corners and the ground below things, at a quarter of the picture's size and from the depth that the scene has
 * left behind.
 */
export class AmbientOcclusionPass extends GTAOPass {
  readonly #noDepth: DepthTexture;

  constructor(scene: Scene, camera: PerspectiveCamera) {
    super(scene, camera, 1, 1);
    this.#noDepth = new DepthTexture(1, 1);
    // With a depth texture of our own, the pass renders no normals of the whole scene.
    this.setGBuffer(this.#noDepth);
    fadeInDistance(this.#insides.gtaoMaterial);
    this.output = GTAOPass.OUTPUT.Off;
    this.needsSwap = false;
    this.updateGtaoMaterial({
      radius: 0.9,
      distanceExponent: 1.6,
      thickness: 1.2,
      distanceFallOff: 1,
      scale: 1.15,
      samples: 8,
    });
    this.updatePdMaterial({ samples: 6, radius: 3, rings: 2, lumaPhi: 10, depthPhi: 2, normalPhi: 3 });
  }

  get #insides(): Insides {
    return this as unknown as Insides;
  }
  /** Texture of the occlusion, bright where light gets everywhere. */
  get occlusion(): Texture {
    return this.#insides.pdRenderTarget.texture;
  }

  override setSize(width: number, height: number): void {
    super.setSize(Math.max(1, Math.ceil(width / 4)), Math.max(1, Math.ceil(height / 4)));
  }

  override render(
    renderer: WebGLRenderer,
    write: WebGLRenderTarget,
    read: WebGLRenderTarget,
    deltaTime: number,
    maskActive: boolean,
  ): void {
    if (!read.depthTexture) return;
    const { gtaoMaterial, pdMaterial } = this.#insides;
    gtaoMaterial.uniforms.tDepth.value = pdMaterial.uniforms.tDepth.value = read.depthTexture;
    super.render(renderer, write, read, deltaTime, maskActive);
  }

  override dispose(): void {
    super.dispose();
    // `GTAOPass` doesn't dispose of these two itself.
    this.#insides.gtaoMaterial.dispose();
    this.#insides.blendMaterial.dispose();
    this.#noDepth.dispose();
  }
}

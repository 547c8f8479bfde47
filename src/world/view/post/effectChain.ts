import {
  DepthTexture,
  HalfFloatType,
  Vector2,
  WebGLRenderTarget,
  type Color,
  type PerspectiveCamera,
  type Scene,
  type WebGLRenderer,
} from "three";
import { EffectComposer } from "three/addons/postprocessing/EffectComposer.js";
import { OutputPass } from "three/addons/postprocessing/OutputPass.js";
import { RenderPass } from "three/addons/postprocessing/RenderPass.js";
import { UnrealBloomPass } from "three/addons/postprocessing/UnrealBloomPass.js";
import { Disposer } from "../../../core/disposer";
import { smoothStep } from "../../../core/easing";
import { addFiniteGuard } from "../../nature/air/finiteGuard";
import { addVignette } from "../../nature/air/vignette";
import { currentAtmosphere } from "../../nature/air/atmosphere";
import type { QualityPreset } from "../../quality/preset";
import { AmbientOcclusionPass } from "./ambientOcclusionPass";
import { patchOutputPass, type OutputLight } from "./outputLight";
import { sharpFxaaPass } from "./sharpFxaaPass";
import { SunShaftPass } from "./sunShaftPass";

const occlusionAmount = 0.7;

/** What happens to a picture between the scene and the screen. */
export class EffectChain {
  readonly shafts: SunShaftPass | undefined;
  readonly #composer: EffectComposer;
  readonly #light: OutputLight | undefined;
  readonly #bloom: UnrealBloomPass | undefined;
  readonly #owned = new Disposer();

  constructor(
    renderer: WebGLRenderer,
    scene: Scene,
    camera: PerspectiveCamera,
    { post, msaa, ao, shafts }: QualityPreset,
    vignette: number,
  ) {
    const { x, y } = renderer.getDrawingBufferSize(new Vector2());
    const [width, height] = [Math.max(1, x), Math.max(1, y)];
    const target = new WebGLRenderTarget(width, height, {
      type: HalfFloatType,
      samples: msaa,
      ...((ao || shafts) && { depthTexture: this.#owned.own(new DepthTexture(width, height)) }),
    });
    // The composer disposes of the target and of its copy.
    const composer = (this.#composer = this.#owned.own(new EffectComposer(renderer, target)));
    const copiedDepth = composer.renderTarget2.depthTexture;
    if (copiedDepth) this.#owned.own(copiedDepth);

    composer.addPass(this.#owned.own(new RenderPass(scene, camera)));
    const occlusion = ao ? this.#owned.own(new AmbientOcclusionPass(scene, camera)) : undefined;
    if (occlusion) composer.addPass(occlusion);
    this.shafts = shafts ? this.#owned.own(new SunShaftPass(currentAtmosphere, camera)) : undefined;
    if (this.shafts) composer.addPass(this.shafts);
    if (post === "bloom") {
      const bloom = (this.#bloom = this.#owned.own(new UnrealBloomPass(new Vector2(width, height), 0.25, 0.5, 5)));
      // The bloom pass doesn't dispose of this material itself.
      this.#owned.own(bloom.materialHighPassFilter);
      addFiniteGuard(bloom.materialHighPassFilter, "vec4 texel = texture2D( tDiffuse, vUv );", "texel");
      composer.addPass(bloom);
    }
    const output = this.#owned.own(new OutputPass());
    addVignette(output, vignette);
    if (occlusion || this.shafts) {
      const light = (this.#light = patchOutputPass(output));
      light.ao.value = occlusion?.occlusion ?? null;
      light.aoAmount.value = occlusion ? occlusionAmount : 0;
      light.shafts.value = this.shafts?.target.texture ?? null;
    }
    // The pass that draws to the screen leaves nothing for others: with a swap, every other frame would fill the second
    // target, 125 MB in full HD.
    output.needsSwap = post === "fxaa";
    composer.addPass(output);
    if (post === "fxaa") composer.addPass(this.#owned.own(sharpFxaaPass()));
  }

  /** What the scene is drawn into: its shaders are compiled for it. */
  get target(): WebGLRenderTarget {
    return this.#composer.readBuffer;
  }

  /** Takes the size in CSS pixels. */
  setSize(width: number, height: number, pixelRatio: number): void {
    this.#composer.setPixelRatio(pixelRatio);
    this.#composer.setSize(width, height);
  }

  /** `strength` from 0; `x` and `y` are the sun's place on the screen, −1 to 1. */
  setShafts(strength: number, x: number, y: number, colour: Color, sunIntensity: number): void {
    if (!this.shafts || !this.#light) return;
    this.shafts.strength = strength;
    this.shafts.sun.set(x / 2 + 0.5, y / 2 + 0.5);
    this.#light.shaftColor.value.copy(colour).multiplyScalar(strength * Math.min(2, 0.5 * sunIntensity));
  }

  /** Strengthens the bloom in the dark, where lamps shine further. */
  setDaylight(daylight: number): void {
    if (this.#bloom) this.#bloom.strength = 0.2 + 0.2 * (1 - smoothStep(0.15, 0.45, daylight));
  }

  render(stepS: number): void {
    this.#composer.render(stepS);
  }

  dispose(): void {
    this.#owned.dispose();
  }
}

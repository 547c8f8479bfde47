import {
  AdditiveBlending,
  Color,
  CustomBlending,
  DstColorFactor,
  type IUniform,
  MeshBasicMaterial,
  OneFactor,
  PlaneGeometry,
  ShaderMaterial,
  SphereGeometry,
  UniformsLib,
  UniformsUtils,
  ZeroFactor,
} from "three";
import { Disposer } from "../../../core/disposer";
import { smoothStep } from "../../../core/easing";
import { dimAtEdge } from "./bulbEdge";
import { bulbHalfM, fillLanterns } from "./bulbShape";
import { haloFragmentShader, haloVertexShader, poolFragmentShader, poolVertexShader } from "./lampShaders";

const lampColour = new Color(1, 0.78, 0.5);
/**
 * Colour of lamps' light in the air. It is more saturated than the lamps' own: at night our tone mapping takes colour
 * away, as eyes do, and warm light would turn grey.
 */
const shineColour = new Color(1.24, 0.74, 0.12);
/** Colour of lamps' light on the ground, where things keep their own colour. */
const poolColour = new Color(1.24, 0.77, 0.2);
/** Brightness of a bulb when its lamp is off, and how much it gains when the lamp burns fully. */
const unlit = 0.6;
const gain = 7.5;
/**
 * Glow above which lamps light the ground. Fainter ones shine, but one sees no light below them, as the sky gives more.
 */
const lightsGroundFrom = 0.3;

/** Geometries, materials and brightness that all street lamps of a world share. */
export class LampLights {
  /** How bright lamps burn, 0 to 1. */
  readonly glow = { value: 0 };
  readonly #onGround = { value: 0 };
  /** Share of their light that bulbs keep at the edge of the picture, where they look as if they were off. */
  readonly edgeBase = { value: 1 };
  readonly #owned = new Disposer();
  readonly bulbGeo = this.#owned.own(new SphereGeometry(1, 10, 6).scale(...bulbHalfM));
  readonly haloGeo = this.#owned.own(new PlaneGeometry(2, 2));
  readonly bulbMat = this.#owned.own(
    dimAtEdge(fillLanterns(new MeshBasicMaterial({ color: lampColour }), undefined), this.edgeBase),
  );
  readonly poolMat = this.#shining(poolVertexShader, poolFragmentShader, poolColour, this.#onGround);
  readonly haloMat = this.#shining(haloVertexShader, haloFragmentShader, shineColour, this.glow);

  constructor() {
    Object.assign(this.poolMat.uniforms, UniformsUtils.clone(UniformsLib.lights));
    // The light lies on the ground without flickering against it, and multiplies what is there.
    Object.assign(this.poolMat, {
      lights: true,
      polygonOffset: true,
      polygonOffsetFactor: -2,
      polygonOffsetUnits: -4,
      blending: CustomBlending,
      blendSrc: DstColorFactor,
      blendDst: OneFactor,
      blendSrcAlpha: ZeroFactor,
      blendDstAlpha: OneFactor,
    });
  }

  setGlow(glow: number): void {
    const brightness = unlit + gain * glow;
    this.glow.value = glow;
    this.#onGround.value = smoothStep(lightsGroundFrom, 1, glow);
    this.bulbMat.color.copy(lampColour).multiplyScalar(brightness);
    this.edgeBase.value = unlit / brightness;
  }

  dispose(): void {
    this.#owned.dispose();
  }

  #shining(vertexShader: string, fragmentShader: string, colour: Color, uGlow: IUniform<number>): ShaderMaterial {
    return this.#owned.own(
      new ShaderMaterial({
        uniforms: { uGlow, uColor: { value: colour } },
        vertexShader,
        fragmentShader,
        blending: AdditiveBlending,
        transparent: true,
        depthWrite: false,
      }),
    );
  }
}

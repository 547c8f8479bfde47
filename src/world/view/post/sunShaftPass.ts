import {
  HalfFloatType,
  NoBlending,
  type PerspectiveCamera,
  ShaderMaterial,
  Vector2,
  Vector3,
  WebGLRenderTarget,
  type WebGLRenderer,
} from "three";
import { FullScreenQuad, Pass } from "three/addons/postprocessing/Pass.js";
import { Disposer } from "../../../core/disposer";

/** How the air carries the sun's rays. */
export interface ShaftAir {
  shaftReach: number;
  shaftSky: number;
  shaftTint: readonly [number, number, number];
  shaftGain: number;
}

const vertexShader = "varying vec2 vUv; void main() { vUv = uv; gl_Position = vec4( position.xy, 0.0, 1.0 ); }";
const fragmentShader = /* glsl */ `
varying vec2 vUv;
uniform sampler2D tDepth;
uniform vec2 uSun;
uniform float uAspect;
uniform float uFall;
uniform float uSky;
uniform float uNear;
uniform vec3 uTint;
float openSky( vec2 at ) { return texture2D( tDepth, clamp( at, 0.0, 1.0 ) ).x >= 0.99999 ? 1.0 : 0.0; }
void main() {
  vec2 way = uSun - vUv;
  // Random start for each pixel, which gives grain instead of bands.
  float start = fract( 52.9829189 * fract( dot( gl_FragCoord.xy, vec2( 0.06711056, 0.00583715 ) ) ) );
  float light = 0.0;
  float sum = 0.0;
  float weight = 1.0;
  for ( int i = 0; i < 24; i ++ ) {
    light += weight * openSky( vUv + way * ( float( i ) + start ) / 24.0 );
    sum += weight;
    weight *= 0.96;
  }
  light /= sum;
  if ( openSky( vUv ) > 0.5 ) light *= uSky;
  // Little air lies before what is near: riders keep their colours, and the land behind them fades.
  else light *= 1.0 - 0.7 * exp( - uNear / ( 45.0 * max( 1.0 - texture2D( tDepth, vUv ).x, 0.000001 ) ) );
  way *= vec2( uAspect, way.y > 0.0 ? 1.7 : 1.0 );
  gl_FragColor = vec4( uTint * light * exp( - dot( way, way ) * uFall ), 1.0 );
}`;

/** Rays of a low sun between trees and hills, at a quarter of the picture's size. */
export class SunShaftPass extends Pass {
  readonly target: WebGLRenderTarget;
  /** The sun's place on the screen, 0 to 1 from the lower left. */
  readonly sun = new Vector2(0.5, 0.5);
  strength = 0;
  readonly #owned = new Disposer();
  readonly #material: ShaderMaterial;
  readonly #quad: FullScreenQuad;
  /**
   * Whether it has drawn once. The first frame is drawn in any case, so that nobody waits for the shader when the sun
   * comes into view.
   */
  #isReady = false;

  constructor(
    private readonly air: () => ShaftAir,
    private readonly camera: PerspectiveCamera,
  ) {
    super();
    this.needsSwap = false;
    this.target = this.#owned.own(new WebGLRenderTarget(1, 1, { type: HalfFloatType, depthBuffer: false }));
    this.#material = this.#owned.own(
      new ShaderMaterial({
        vertexShader,
        fragmentShader,
        blending: NoBlending,
        depthTest: false,
        depthWrite: false,
        uniforms: {
          tDepth: { value: null },
          uSun: { value: this.sun },
          uAspect: { value: 1 },
          uFall: { value: 3.2 },
          uSky: { value: 1 },
          uNear: { value: 0 },
          uTint: { value: new Vector3(1, 1, 1) },
        },
      }),
    );
    this.#quad = this.#owned.own(new FullScreenQuad(this.#material));
  }

  override setSize(width: number, height: number): void {
    this.target.setSize(Math.max(1, Math.ceil(width / 4)), Math.max(1, Math.ceil(height / 4)));
    this.#material.uniforms.uAspect.value = width / Math.max(1, height);
  }

  override render(renderer: WebGLRenderer, _write: WebGLRenderTarget, read: WebGLRenderTarget): void {
    if (!read.depthTexture || (this.#isReady && this.strength <= 0.001)) return;
    this.#isReady = true;
    const {
      shaftReach,
      shaftSky,
      shaftTint: [r, g, b],
      shaftGain,
    } = this.air();
    const { uniforms } = this.#material;
    uniforms.tDepth.value = read.depthTexture;
    uniforms.uFall.value = 3.2 / Math.max(0.3, shaftReach ** 2);
    uniforms.uSky.value = shaftSky;
    uniforms.uNear.value = this.camera.near;
    (uniforms.uTint.value as Vector3).set(r, g, b).multiplyScalar(shaftGain);
    renderer.setRenderTarget(this.target);
    this.#quad.render(renderer);
  }

  override dispose(): void {
    this.#owned.dispose();
  }
}

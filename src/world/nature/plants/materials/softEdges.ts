import {
  AddEquation,
  CustomBlending,
  type IUniform,
  type Material,
  NoBlending,
  OneFactor,
  type WebGLRenderer,
  ZeroFactor,
} from "three";
import type { PatchedShader } from "../../../shaders/shaderPatch";

/** Opacity only says how many samples of a pixel are covered, and nothing where a pixel is one sample: all tiers share the program. What is drawn stays opaque. */
export const sampleCover = {
  alphaToCoverage: true,
  blending: CustomBlending,
  blendEquation: AddEquation,
  blendSrc: OneFactor,
  blendDst: ZeroFactor,
  blendSrcAlpha: ZeroFactor,
  blendDstAlpha: OneFactor,
} as const satisfies Partial<Material>;

/** 1 while each pixel is one sample, as in the mirror of a lake. */
const oneSample: IUniform<number> = { value: 0 };

function countSamples(this: Material, renderer: WebGLRenderer): void {
  const isPlain = !renderer.getRenderTarget()?.samples;
  oneSample.value = isPlain ? 1 : 0;
  this.blending = isPlain ? NoBlending : CustomBlending;
}

/** Smooths what `cutSoftly` cuts out. */
export function softenEdges(material: Material): void {
  Object.assign(material, sampleCover);
  material.onBeforeRender = countSamples;
}

export function declareSoftCut({ fragment, uniforms }: PatchedShader): void {
  uniforms.uOneSample = oneSample;
  fragment.declare("uniform float uOneSample;");
}

/** Leaves out what isn't above 0. `change` is how much the value differs from one pixel to the next. A pixel of one sample is cut in its middle, or all that is cut out would grow. */
export const cutSoftly = (value: string, change: string): string => /* glsl */ `{
  float cover = saturate( 0.5 + ( ${value} ) / max( ${change}, 0.0001 ) );
  if ( cover < 0.06 + 0.44 * uOneSample ) discard;
  diffuseColor.a = max( cover, uOneSample );
}`;

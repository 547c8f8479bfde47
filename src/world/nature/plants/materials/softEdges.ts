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

/**
 * Settings by which opacity only says how many samples of a pixel are covered; what is drawn stays opaque. They do
 * nothing where a pixel has one sample, so that all tiers share the program.
 */
export const sampleCover = {
  alphaToCoverage: true,
  blending: CustomBlending,
  blendEquation: AddEquation,
  blendSrc: OneFactor,
  blendDst: ZeroFactor,
  blendSrcAlpha: ZeroFactor,
  blendDstAlpha: OneFactor,
} as const satisfies Partial<Material>;

/** 1 while each pixel has only one sample, as in the mirror of a lake. */
const oneSample: IUniform<number> = { value: 0 };

function countSamples(this: Material, renderer: WebGLRenderer): void {
  const isPlain = !renderer.getRenderTarget()?.samples;
  oneSample.value = isPlain ? 1 : 0;
  this.blending = isPlain ? NoBlending : CustomBlending;
}

/** Smooths the edges that `cutSoftly` cuts. */
export function softenEdges(material: Material): void {
  Object.assign(material, sampleCover);
  material.onBeforeRender = countSamples;
}

export function declareSoftCut({ fragment, uniforms }: PatchedShader): void {
  uniforms.uOneSample = oneSample;
  fragment.declare("uniform float uOneSample;");
}

/**
 * Returns shader code that leaves out all pixels where `value` isn't above 0. `change` is how much the value differs
 * from one pixel to the next. A pixel of one sample is cut in its middle, or whatever is cut out would look larger
 * there.
 */
export const cutSoftly = (value: string, change: string): string => /* glsl */ `{
  float cover = saturate( 0.5 + ( ${value} ) / max( ${change}, 0.0001 ) );
  if ( cover < 0.06 + 0.44 * uOneSample ) discard;
  diffuseColor.a = max( cover, uOneSample );
}`;

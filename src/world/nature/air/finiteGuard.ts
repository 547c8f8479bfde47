import { ShaderMaterial, UniformsUtils } from "three";
import { LuminosityHighPassShader } from "three/addons/shaders/LuminosityHighPassShader.js";
import { materialPatch } from "../../shaders/shaderPatch";

/**
 * `finiteColour(c)` turns values that no light can have into black: one such texel would spread over a blurred picture.
 */
export const finiteColourChunk = /* glsl */ `
#ifndef HAS_FINITE_COLOUR
#define HAS_FINITE_COLOUR
vec3 finiteColour( vec3 c ) {
  float sum = c.r + c.g + c.b;
  return sum > -1.0 && sum < 60000.0 ? clamp( c, 0.0, 20000.0 ) : vec3( 0.0 );
}
#endif`;

const guard = materialPatch<{ line: string; colour: string }>("finite guard", {
  key: ({ line, colour }) => `-finite-${colour}-${line}`,
  edit({ fragment }, { line, colour }) {
    fragment.declare(finiteColourChunk);
    fragment.after(line, `${colour}.rgb = finiteColour( ${colour}.rgb );`);
  },
  samples: (apply) => {
    const { uniforms, vertexShader, fragmentShader } = LuminosityHighPassShader;
    const brightPass = new ShaderMaterial({ uniforms: UniformsUtils.clone(uniforms), vertexShader, fragmentShader });
    return [apply(brightPass, { line: "vec4 texel = texture2D( tDiffuse, vUv );", colour: "texel" })];
  },
});

/** Guards a colour after a line of the material's shader. False when there is no such line. */
export function addFiniteGuard(material: ShaderMaterial, line: string, colour: string): boolean {
  if (!material.fragmentShader.includes(line)) return false;
  guard(material, { line, colour });
  return true;
}

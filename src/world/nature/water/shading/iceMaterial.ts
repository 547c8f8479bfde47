import { Color, MeshStandardMaterial, Texture } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import { declareWorldPlace } from "../../../shaders/worldPlace";
import type { IceUniforms } from "../records";

/** Ice shows less of the sky than water does. */
const skyGain = 0.7;

const declarations = /* glsl */`
uniform sampler2D tIce;
uniform sampler2D tIceN;
uniform float uIceLum;
uniform float uIceS;
uniform float uIceOn;
float iceFootprint = 0.0;`;

/** Two sizes of the photo hide that it repeats. */
const colourStep = /* glsl */`
{
  vec2 tile = placeUv( vPlace.xz, placeOrigin.xz, 1.0 / uIceS );
  vec2 wide = placeUv( vPlace.xz, placeOrigin.xz, 1.0 / ( 3.7 * uIceS ) ) + 0.31;
  iceFootprint = length( fwidth( vPlace.xz ) );
  float light = ( 0.6 * texture2D( tIce, tile ).r + 0.4 * texture2D( tIce, wide ).r ) / uIceLum;
  diffuseColor.rgb *= mix( 1.0, clamp( light, 0.55, 1.5 ), uIceOn * ( 1.0 - 0.8 * smoothstep( 0.05, 0.4, iceFootprint ) ) );
}`;

const normalStep = /* glsl */`
{
  vec2 tilt = texture2D( tIceN, placeUv( vPlace.xz, placeOrigin.xz, 1.0 / uIceS ) ).rg * 2.0 - 1.0;
  float strength = 0.35 * uIceOn * ( 1.0 - smoothstep( 0.03, 0.2, iceFootprint ) );
  normal = normalize( normal + ( viewMatrix * vec4( tilt.x, 0.0, - tilt.y, 0.0 ) ).xyz * strength );
}`;

const addIce = materialPatch<IceUniforms>("ice", {
  key: "tarnwell-ice",
  edit(shader, ice) {
    const { fragment, uniforms } = shader;
    Object.assign(uniforms, ice);
    declareWorldPlace(shader);
    fragment.declare(declarations);
    fragment.after("#include <map_fragment>", colourStep);
    fragment.after("#include <normal_fragment_maps>", normalStep);
    fragment.after("#include <lights_fragment_maps>", `radiance *= ${skyGain.toFixed(2)};\niblIrradiance *= ${skyGain.toFixed(2)};`);
  },
  samples: () => [iceMaterial(new Color(), {
    tIce: { value: new Texture() }, tIceN: { value: new Texture() }, uIceLum: { value: 1 }, uIceS: { value: 8 }, uIceOn: { value: 0 },
  })],
});

/** Frozen water. Photos of ice show as soon as they are there. */
export function iceMaterial(color: Color, uniforms: IceUniforms): MeshStandardMaterial {
  return addIce(new MeshStandardMaterial({ color, roughness: 0.32, metalness: 0.02 }), uniforms);
}

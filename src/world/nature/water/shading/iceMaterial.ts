import { Color, MeshStandardMaterial, Texture } from "three";
import { rockNoiseChunk } from "../../../shaders/rockRelief";
import { materialPatch } from "../../../shaders/shaderPatch";
import { declareWorldPlace } from "../../../shaders/worldPlace";
import type { IceUniforms } from "../records";

/** Ice shows less of the sky than water does. */
const skyGain = 0.7;

/** Metres from the shore, and from the middle line of a river. */
const course = "varying vec2 vIceCourse;";

const declarations = /* glsl */ `${course}
${rockNoiseChunk}
uniform sampler2D tIce;
uniform sampler2D tIceN;
uniform float uIceLum;
uniform float uIceS;
uniform float uIceOn;
float iceFootprint = 0.0;
/** 1 where the wind has left snow. */
float iceSnow = 0.0;

vec2 iceHash( vec2 p ) {
  return fract( sin( vec2( dot( mod( p, 289.0 ), vec2( 127.1, 311.7 ) ), dot( mod( p, 289.0 ), vec2( 269.5, 183.3 ) ) ) ) * 43758.5453 );
}

/** How far the next crack is, in widths of a floe. Some floes hold together. */
float toCrack( vec2 p ) {
  vec2 cell = floor( p );
  vec2 first = vec2( 9.0 );
  vec2 second = vec2( 9.0 );
  vec2 firstCell = cell;
  vec2 secondCell = cell;
  for ( int i = 0; i < 9; i ++ ) {
    vec2 next = cell + vec2( float( i % 3 ), float( i / 3 ) ) - 1.0;
    vec2 away = next + iceHash( next ) - p;
    if ( dot( away, away ) < dot( first, first ) ) {
      second = first;
      secondCell = firstCell;
      first = away;
      firstCell = next;
    } else if ( dot( away, away ) < dot( second, second ) ) {
      second = away;
      secondCell = next;
    }
  }
  return iceHash( firstCell + secondCell ).x < 0.35 ? 9.0 : 0.5 * dot( first + second, normalize( second - first ) );
}`;

/** Two sizes of the photo hide that it repeats. */
const colourStep = /* glsl */ `
{
  vec2 tile = placeUv( vPlace.xz, placeOrigin.xz, 1.0 / uIceS );
  vec2 wide = placeUv( vPlace.xz, placeOrigin.xz, 1.0 / ( 3.7 * uIceS ) ) + 0.31;
  iceFootprint = length( fwidth( vPlace.xz ) );
  float light = ( 0.6 * texture2D( tIce, tile ).r + 0.4 * texture2D( tIce, wide ).r ) / uIceLum;
  diffuseColor.rgb *= mix( 1.0, clamp( light, 0.55, 1.5 ), uIceOn * ( 1.0 - 0.8 * smoothstep( 0.05, 0.4, iceFootprint ) ) );

  vec2 place = vPlace.xz + placeOrigin.xz;
  // Clear ice is black, ice full of air is white, and both are torn by long cracks.
  float clear = rockNoise( vec3( place / 37.0, 0.5 ) ).x + 0.35 * rockNoise( vec3( place / 9.0, 1.5 ) ).x;
  diffuseColor.rgb *= mix( 0.42, 1.35, smoothstep( 0.35, 1.0, clear ) );
  vec2 bent = place + 2.6 * rockNoise( vec3( place / 8.0, 2.5 ) ).yz + 0.3 * rockNoise( vec3( place / 1.1, 2.5 ) ).yz;
  float crackM = min( toCrack( bent / 46.0 ) * 46.0, 1.8 * toCrack( bent / 17.0 + 3.7 ) * 17.0 );
  float crackWideM = 0.04 + 0.14 * smoothstep( 0.3, 0.9, clear ) + 0.6 * iceFootprint;
  diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.7, 0.78, 0.84 ), 0.8 * ( 1.0 - smoothstep( 0.3 * crackWideM, crackWideM, crackM ) ) * min( 1.0, 0.2 / crackWideM ) );
  float ragged = 4.0 * sin( 0.17 * place.x + 1.7 * sin( 0.11 * place.y ) ) + 3.0 * sin( 0.29 * place.y + 1.4 * sin( 0.21 * place.x ) );
  float ashoreM = vIceCourse.x - abs( vIceCourse.y );
  iceSnow = 1.0 - smoothstep( -1.0, 8.0, ashoreM + min( 0.3 * ashoreM, 1.0 ) * ragged + 2.0 * ( light - 1.0 ) );
  // The wind lays snow in long tongues, thin at their edges.
  vec2 blown = vec2( 0.8 * place.x + 0.6 * place.y, 0.8 * place.y - 0.6 * place.x );
  float drifts = 0.7 * rockNoise( vec3( blown / vec2( 75.0, 17.0 ), 5.5 ) ).x + 0.3 * rockNoise( vec3( blown / vec2( 13.0, 3.0 ), 6.5 ) ).x + 0.15 * ( light - 1.0 );
  iceSnow = max( iceSnow, 0.92 * smoothstep( 0.63, 0.74, drifts ) );
  float ripples = mix( rockNoise( vec3( blown / vec2( 3.5, 0.9 ), 7.5 ) ).x, 0.5, smoothstep( 0.1, 0.6, iceFootprint ) );
  diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.88, 0.93, 1.0 ) * ( 0.86 + 0.2 * ripples + 0.12 * drifts ), iceSnow );
}`;

const normalStep = /* glsl */ `
{
  vec2 tilt = texture2D( tIceN, placeUv( vPlace.xz, placeOrigin.xz, 1.0 / uIceS ) ).rg * 2.0 - 1.0;
  float strength = 0.35 * uIceOn * ( 1.0 - smoothstep( 0.03, 0.2, iceFootprint ) ) * ( 1.0 - 0.8 * iceSnow );
  normal = normalize( normal + ( viewMatrix * vec4( tilt.x, 0.0, - tilt.y, 0.0 ) ).xyz * strength );
}`;

const addIce = materialPatch<IceUniforms>("ice", {
  key: "tarnwell-ice",
  edit(shader, ice) {
    const { vertex, fragment, uniforms } = shader;
    Object.assign(uniforms, ice);
    declareWorldPlace(shader);
    vertex.declare(`attribute float aShore;\n${course}`);
    vertex.after("#include <begin_vertex>", "vIceCourse = vec2( aShore, uv.x );");
    fragment.declare(declarations);
    fragment.after("#include <map_fragment>", colourStep);
    fragment.after("#include <roughnessmap_fragment>", "roughnessFactor = mix( roughnessFactor, 0.95, iceSnow );");
    fragment.after("#include <normal_fragment_maps>", normalStep);
    fragment.after(
      "#include <lights_fragment_maps>",
      `radiance *= ${skyGain.toFixed(2)};\niblIrradiance *= ${skyGain.toFixed(2)};`,
    );
  },
  samples: () => [
    iceMaterial(new Color(), {
      tIce: { value: new Texture() },
      tIceN: { value: new Texture() },
      uIceLum: { value: 1 },
      uIceS: { value: 8 },
      uIceOn: { value: 0 },
    }),
  ],
});

/**
 * Frozen water with snow along its shores. Its geometry brings `aShore`, as for open water. Photos of ice show as soon
 * as they are there.
 */
export function iceMaterial(color: Color, uniforms: IceUniforms): MeshStandardMaterial {
  return addIce(new MeshStandardMaterial({ color, roughness: 0.32, metalness: 0.02 }), uniforms);
}

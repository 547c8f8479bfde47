import type { IUniform, Vector2, Vector3, Vector4 } from "three";

/** What ground cover is faded by. */
export interface GrassField {
  /** Its radius, how wide it fades out at the end, and half the width in which one form takes over from another. */
  uGrass: IUniform<Vector4>;
  /** Its middle, where the fading begins. */
  uMiddle: IUniform<Vector2>;
  /** The ground's colour that the tufts' own colours are made for. */
  uSoil: IUniform<Vector3>;
}

/** `aFoot` is the colour of the ground at a plant's foot and its share of open sky, as square roots. Instance colours are no colours: keep, inner and outer distance. */
export const fieldDeclarations = /* glsl */`
attribute vec4 aFoot;
uniform vec4 uGrass;
uniform vec2 uMiddle;
uniform vec3 uSoil;
uniform vec3 uCamMove;
varying float vCalm;
varying float vOpenSky;`;

/**
 * Lets plants shrink, thin out and take the ground's colour as they fall behind: nobody finds the edge. What passes beside the camera faster than an eye
 * can follow is as calm as the ground. `ownHue` is how much of its own colour a plant has here.
 */
export const grassFieldChunk = /* glsl */`
float ownHue = 1.0;
{
  float keep = instanceColor.x;
  vec2 bounds = instanceColor.yz;
  float away = distance( instanceMatrix[ 3 ].xz, uMiddle );
  float fade = clamp( 1.0 - away / uGrass.x, 0.0, 1.0 );
  float grown = 1.0 - smoothstep( uGrass.x - uGrass.y, uGrass.x, away );
  if ( bounds.x > 0.0 ) grown *= smoothstep( bounds.x - uGrass.z, bounds.x + uGrass.z, away );
  grown *= 1.0 - smoothstep( bounds.y - uGrass.z, bounds.y + uGrass.z, away );
  vec3 ground = aFoot.rgb * aFoot.rgb;
  vOpenSky = aFoot.a * aFoot.a;
  vCalm = 0.0;
  if ( keep >= 0.0 ) {
    float left = 0.18 + 1.07 * fade * fade;
    grown *= 1.0 - smoothstep( left - 0.06, left, keep );
    float near = smoothstep( 0.0, 0.6, fade );
    float height = smoothstep( 0.0, 0.25, transformed.y );
    ownHue = height * mix( 0.35, 1.0, near );
    transformed.y *= 0.8 + 0.4 * fade;
    vec2 ahead = normalize( instanceMatrix[ 3 ].xz - cameraPosition.xz );
    vCalm = smoothstep( 0.02, 0.08, length( uCamMove.xz - dot( uCamMove.xz, ahead ) * ahead ) );
    ownHue *= 1.0 - 0.85 * vCalm;
    // Between blades it is darker than on a lawn, and their tips catch the light that is missing there.
    vColor.rgb = mix( ground, vColor.rgb * clamp( ground / uSoil, 0.5, 1.6 ), ownHue ) * mix( 1.0, mix( 0.62, 1.3, height ), near * ( 1.0 - vCalm ) );
  } else {
    grown *= 0.7 + 0.3 * fade;
  }
  transformed *= grown;
}`;

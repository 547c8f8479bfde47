import { rampChunk } from "../../../shaders/rampChunk";
import { ditherChunk } from "../ditherChunk";
import { airFunctions, airSteps } from "./airSteps";
import { cirrusSteps, heapSteps } from "./cloudSteps";
import { nightFunctions, nightSteps } from "./nightSteps";

export const domeVertexShader = /* glsl */ `
varying vec3 vDirection;
void main() {
  vDirection = position;
  gl_Position = projectionMatrix * modelViewMatrix * vec4( position, 1.0 );
}`;

/** Paints from the far to the near: air, stars and moon, clouds, and what shines through them. */
export const domeFragmentShader = (declarations: string): string => /* glsl */ `
${declarations}
varying vec3 vDirection;
${rampChunk}
${ditherChunk}
${airFunctions}
${nightFunctions}

void main() {
  vec3 d = normalize( vDirection );
  ${airSteps}
  ${nightSteps}
  col += vec3( 0.55, 0.6, 0.75 ) * 0.25 * uFlash;
  ${cirrusSteps}
  ${heapSteps}
  // Even thin clouds hide the stars.
  col += starlight * ( 1.0 - smoothstep( 0.0, 0.2, dens ) );

  col += uGlow * mie * mix( 0.35, 1.0, shaft ) * ( 1.0 - 0.55 * dens );
  #if DETAIL > 1
    if ( uCover >= 0.001 ) {
      col += uGlow * ( shaft - 0.5 ) * 0.12 * pow( sd, 8.0 ) * smoothstep( 0.02, 0.1, uSunDir.y ) * ( 1.0 - 0.4 * dens );
    }
  #endif
  col = mix( col, 1.04 * hz, uVeil * ( 1.0 - 0.45 * smoothstep( 0.0, 0.8, hp ) ) );
  if ( h < 0.0 ) col = mix( col, hz, ramp( 0.0, -0.04, h ) );
  col *= uGain;

  float clear = 1.0 - smoothstep( 0.35, 0.9, dens );
  float ring = moonHalo.x * ( 1.0 - moonDisc * ( 1.0 - dens ) ) * ( 1.0 + 0.6 * dens ) * clear;
  col += vec3( 0.72, 0.8, 1.0 ) * ( ring + moonHalo.y * mix( 0.6, 1.0, clear ) ) * smoothstep( -0.02, 0.05, h );
  col += uSunCol * smoothstep( uSunCos.x, uSunCos.y, cosT ) * uSunDisc * ( 1.0 - 0.97 * dens ) * uSunDiscGain;

  gl_FragColor = vec4( dither( col ), 1.0 );
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
}`;

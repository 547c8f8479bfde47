import { materialPatch } from "./shaderPatch";

/** Of a pixel's height, in a picture of 720 rows: so far surfaces swell in the distance. */
const swell = (0.4 * 2 / 720).toFixed(6);

/** Poles would be thinner than a pixel far away and vanish, while the lamp or the flag on them floats in the air. */
export const keepThinThings = materialPatch("thin things", {
  key: "-thin",
  edit({ vertex }) {
    vertex.after("#include <begin_vertex>", /* glsl */`
{
  vec4 seen = vec4( transformed, 1.0 );
  #ifdef USE_INSTANCING
    seen = instanceMatrix * seen;
  #endif
  float awayM = - ( modelViewMatrix * seen ).z;
  transformed += objectNormal * clamp( awayM * ${swell} / projectionMatrix[ 1 ][ 1 ] - 0.015, 0.0, 0.2 );
}`);
  },
});

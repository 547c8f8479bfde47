import { materialPatch } from "../../shaders/shaderPatch";

/**
 * All trees of the streets are of one model. Each has its own height, lean and outline, by its place; none is stouter
 * than the model.
 */
export const ownGrowth = materialPatch("growth of street trees", {
  key: "-growth",
  edit({ vertex }) {
    vertex.after(
      "#include <begin_vertex>",
      /* glsl */ `
#ifdef USE_INSTANCING
{
  vec2 foot = ( modelMatrix * vec4( instanceMatrix[ 3 ].xyz, 1.0 ) ).xz;
  vec4 own = sin( foot.x * vec4( 0.61, 0.37, 0.47, 0.29 ) + foot.y * vec4( 0.43, 0.71, 0.31, 0.53 ) );
  // Makes a tree broad below, broad above, or narrow at its waist.
  transformed.xz *= ( 0.91 + 0.09 * own.x ) * ( 0.89 + 0.11 * sin( 0.75 * transformed.y + 4.0 * own.z ) );
  transformed.y *= 1.0 + 0.1 * own.y;
  transformed.xz += 0.045 * own.zw * transformed.y;
}
#endif`,
    );
  },
});

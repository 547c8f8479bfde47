import { materialPatch } from "../../shaders/shaderPatch";

/** Roads and their lines are drawn as if they were nearer, so that nothing below shines through: by about so many pixels of their slope, of 720 rows. */
const roadPixels = 4.5;
/** No more than this, or tyres would shine through what stands before them. */
const mostM = 0.4;

/**
 * The road would hide the lower end of each tyre, and against a low sun leave a strip of light between a wheel and its shadow: bikes seemed to
 * hover. That end is drawn as much nearer, and stays in its place. Expects vertices in the bike's own space, which stands on the road.
 */
export const standOnRoad = materialPatch("standing tyres", {
  key: "tw-standing-tyres",
  edit({ vertex }) {
    vertex.after(
      "#include <project_vertex>",
      /* glsl */ `
{
  float awayM = max( - mvPosition.z, 0.1 );
  float highM = max( cameraPosition.y - modelMatrix[ 3 ].y, 0.3 );
  float leadM = min( ${(roadPixels / 360).toFixed(5)} * awayM * awayM / ( projectionMatrix[ 1 ][ 1 ] * highM ), ${mostM.toFixed(1)} );
  gl_Position.z += ( 1.0 - smoothstep( 0.04, 0.09, transformed.y ) ) * projectionMatrix[ 3 ][ 2 ] * leadM / awayM;
}`,
    );
  },
});

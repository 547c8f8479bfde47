import { materialPatch } from "../../shaders/shaderPatch";

/**
 * How much nearer roads and their lines are drawn than they are, so that nothing below shines through: by as much as
 * their depth changes over this many rows of pixels, of 720.
 */
const roadPixels = 4.5;
/** Metres by which tyres are drawn nearer at the most, or they would shine through what stands before them. */
const mostM = 0.4;

/**
 * Draws the lower end of each tyre as much nearer as the road, without moving it. Otherwise the road would hide that
 * end, and against a low sun leave a strip of light between a wheel and its shadow, as if the bike hovered. Expects
 * vertices in the bike's own space, which stands on the road.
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

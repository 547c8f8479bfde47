import { type Material, Vector4 } from "three";
import { clonePatched, materialPatch } from "../../../shaders/shaderPatch";
import { windSwayMaterial } from "../materials/windSway";
import { thinningChunk } from "./thinning";

export interface StageFade {
  /** Metres from the camera where the stage begins to appear, is fully there, begins to go, and is gone. */
  fade: Vector4;
  /**
   * `x`: 1 hands over to the next stage point by point, 0 shrinks away. `y` and `z`: metres from the camera between
   * which plants get fewer. `w`: share of them that is gone at the end.
   */
  mode: Vector4;
}

const vertexStep = /* glsl */ `
vStage = vec2( 1.0 );
vFoot = vec4( 0.0, 0.0, 1.0, 1.0 );
#ifdef USE_INSTANCING
{
  vec2 foot = instanceMatrix[ 3 ].xz;
  float away = distance( foot, cameraPosition.xz );
  float fadeOut = 1.0 - smoothstep( uStageFade.z, uStageFade.w, away );
  float size = 1.0;
  vStage.x = smoothstep( uStageFade.x, uStageFade.y, away );
  if ( uStageMode.x > 0.5 ) vStage.y = fadeOut;
  else size = fadeOut;
  if ( uStageMode.w > 0.0 ) {
    float keep = 1.0 - uStageMode.w * clamp( ( away - uStageMode.y ) / max( uStageMode.z - uStageMode.y, 1.0 ), 0.0, 1.0 );
    // With the distance, plants get fewer. Those that stay get larger, so that a wood looks as dense as before.
    size *= thinnedSize( foot, keep ) * ( 1.0 + 0.4 * ( 1.0 - keep ) );
  }
  if ( min( vStage.x, vStage.y ) <= 0.0 ) size = 0.0;
  transformed *= size;
  vFoot = vec4( - ( viewMatrix * vec4( instanceMatrix[ 3 ].xyz, 1.0 ) ).xyz, away < 50.0 ? 3.0 : 7.0 / exp2( floor( log2( max( away / 60.0, 1.0 ) ) ) ) );
}
#endif`;

/**
 * Cuts gaps into a plant while one stage takes over from another; the two fill each other's gaps. These are as large as
 * leaves and stay where they are on the tree, in the plane of its trunk: finer and more even ones would be seen as a
 * grid.
 */
const fragmentStep = /* glsl */ `
if ( min( vStage.x, vStage.y ) < 1.0 ) {
  vec2 place = ( vViewPosition.xy * vFoot.z / vViewPosition.z - vFoot.xy ) * vFoot.w;
  place += 0.7 * sin( 1.3 * place.yx + vec2( 0.0, 1.9 ) );
  vec2 leaf = floor( vec2( place.x + place.y, place.x - place.y ) );
  float grain = fract( sin( dot( leaf, vec2( 12.9898, 78.233 ) ) ) * 43758.5453 );
  #ifdef HAS_LEAVES
    // Trunks and branches change all at once: gaps in a trunk would be seen.
    if ( vLeaf < 0.5 ) grain = 0.5;
  #endif
  if ( grain >= vStage.x || grain < 1.0 - vStage.y ) discard;
}`;

const addStageFade = materialPatch<StageFade>("stages of plants", {
  key: "-fade4",
  edit({ vertex, fragment, uniforms }, { fade, mode }) {
    uniforms.uStageFade = { value: fade };
    uniforms.uStageMode = { value: mode };
    vertex.declare("uniform vec4 uStageFade;\nuniform vec4 uStageMode;\nvarying vec2 vStage;\nvarying vec4 vFoot;");
    vertex.declare(thinningChunk);
    vertex.after("#include <begin_vertex>", vertexStep);
    fragment.declare("varying vec2 vStage;\nvarying vec4 vFoot;");
    fragment.after("#include <clipping_planes_fragment>", fragmentStep);
  },
  samples: () => [
    stageFadeMaterial(windSwayMaterial({ uTime: { value: 0 } }, 0.01, 1), { fade: new Vector4(), mode: new Vector4() }),
  ],
});

/** Copies a material for one level of detail, which fades in and out as `stage` says. */
export function stageFadeMaterial<M extends Material>(base: M, stage: StageFade): M {
  return addStageFade(clonePatched(base), stage);
}

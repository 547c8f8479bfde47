import { type Material, Vector4 } from "three";
import { clonePatched, materialPatch } from "../../../shaders/shaderPatch";
import { windSwayMaterial } from "../materials/windSway";
import { thinningChunk } from "./thinning";

export interface StageFade {
  /** Metres from the camera: where the stage begins to appear and is there, begins to go and is gone. */
  fade: Vector4;
  /** 1 hands over to the next stage point by point, 0 shrinks; then from where to where plants get fewer, and by how much. */
  mode: Vector4;
}

const vertexStep = /* glsl */`
vStage = vec2( 1.0 );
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
    // Those that stay grow, so that a wood looks as dense as before.
    size *= ( 1.0 - smoothstep( keep - 0.04, keep, thinningHash( foot ) ) ) * ( 1.0 + 0.4 * ( 1.0 - keep ) );
  }
  if ( min( vStage.x, vStage.y ) <= 0.0 ) size = 0.0;
  transformed *= size;
}
#endif`;

/** Two stages that meet fill each other's gaps. */
const fragmentStep = /* glsl */`
{
  float grain = fract( 52.9829189 * fract( dot( gl_FragCoord.xy, vec2( 0.06711056, 0.00583715 ) ) ) );
  if ( grain >= vStage.x || grain < 1.0 - vStage.y ) discard;
}`;

const addStageFade = materialPatch<StageFade>("stages of plants", {
  key: "-fade2",
  edit({ vertex, fragment, uniforms }, { fade, mode }) {
    uniforms.uStageFade = { value: fade };
    uniforms.uStageMode = { value: mode };
    vertex.declare("uniform vec4 uStageFade;\nuniform vec4 uStageMode;\nvarying vec2 vStage;");
    vertex.declare(thinningChunk);
    vertex.after("#include <begin_vertex>", vertexStep);
    fragment.declare("varying vec2 vStage;");
    fragment.after("#include <clipping_planes_fragment>", fragmentStep);
  },
  samples: () => [stageFadeMaterial(windSwayMaterial({ uTime: { value: 0 } }, 0.01, 1), { fade: new Vector4(), mode: new Vector4() })],
});

/** A copy for one level of detail. */
export function stageFadeMaterial<M extends Material>(base: M, stage: StageFade): M {
  return addStageFade(clonePatched(base), stage);
}

import type { MeshStandardMaterial } from "three";
import { rockReliefChunk } from "../../../shaders/rockRelief";
import { materialPatch } from "../../../shaders/shaderPatch";

/** Lumps, dents and grains; red stones have broken faces and beds as the walls that they fell from, others have lichen on top. */
const stoneStep = /* glsl */`
vec3 stoneRise;
{
  vec3 nextX = dFdx( vStoneAt );
  vec3 nextY = dFdy( vStoneAt );
  float pixelM = 0.5 * ( length( nextX ) + length( nextY ) );
  float near = 1.0 - smoothstep( 0.02, 0.08, pixelM );
  vec4 lumps = rockNoise( 1.7 * vStoneAt ) - vec4( 0.5, 0.0, 0.0, 0.0 );
  vec4 dents = near > 0.0 ? near * ( rockNoise( 6.0 * vStoneAt + 3.0 * lumps.x ) - vec4( 0.5, 0.0, 0.0, 0.0 ) ) : vec4( 0.0 );
  vec4 grains = pixelM < 0.025 ? ( 1.0 - pixelM / 0.025 ) * ( rockNoise( 23.0 * vStoneAt ) - vec4( 0.5, 0.0, 0.0, 0.0 ) ) : vec4( 0.0 );
  stoneRise = 0.22 * lumps.yzw + 0.2 * dents.yzw + 0.16 * grains.yzw;
  float light = 1.0 + 0.5 * lumps.x + 0.55 * dents.x + 0.6 * grains.x;
  float red = smoothstep( 0.6, 0.8, 1.0 - diffuseColor.b / max( diffuseColor.r, 0.001 ) );
  if ( red > 0.0 ) {
    vec4 broken = rockBlock( vStoneAt, nextX, nextY, 1.9 );
    float bed = smoothstep( 0.4, 0.6, rockNoise( vec3( 3.7, 1.4 * vStoneAt.y + 0.2 * vStoneAt.x + 0.5 * lumps.x, 0.5 ) ).x );
    light *= 1.0 + red * ( 0.8 * broken.x + 0.4 * ( bed - 0.5 ) );
    stoneRise += 0.8 * red * broken.yzw;
  }
  // Snow and moss lie over all of it.
  float bare = 1.0 - smoothstep( 0.45, 0.7, diffuseColor.g );
  diffuseColor.rgb *= mix( 1.0, light, bare );
  stoneRise *= 0.3 + 0.7 * bare;
  float lichen = smoothstep( 0.06, 0.16, lumps.x + 0.5 * dents.x ) * ( 1.0 - red ) * bare;
  diffuseColor.rgb = mix( diffuseColor.rgb, dot( diffuseColor.rgb, vec3( 0.33 ) ) * vec3( 1.32, 1.36, 0.98 ), 0.6 * lichen );
}`;

const addStone = materialPatch("stones", {
  key: "-stones",
  edit({ vertex, fragment }) {
    vertex.declare("varying vec3 vStoneAt;");
    vertex.after("#include <begin_vertex>", /* glsl */`
vStoneAt = position;
#ifdef USE_INSTANCING
  // No two are alike.
  vStoneAt = mat3( instanceMatrix ) * position + 7.0 * sin( instanceMatrix[ 3 ].xzx * vec3( 0.71, 0.83, 0.37 ) );
#endif`);
    fragment.declare(`varying vec3 vStoneAt;\n${rockReliefChunk}`);
    fragment.after("#include <color_fragment>", stoneStep);
    fragment.after("#include <normal_fragment_maps>", "normal = rockNormal( normal, stoneRise );");
  },
});

/** For boulders, whose models have large triangles. */
export const stoneSurfaced = (material: MeshStandardMaterial): MeshStandardMaterial => addStone(material, undefined);

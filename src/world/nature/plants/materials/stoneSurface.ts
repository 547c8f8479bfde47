import { MeshStandardMaterial } from "three";
import { rockReliefChunk } from "../../../shaders/rockRelief";
import { materialPatch } from "../../../shaders/shaderPatch";

/**
 * Draws lumps, dents and grains. Red stones have broken faces and beds like the walls that they fell from, others have
 * lichen on top, and in the mountains snow.
 */
const stoneStep = /* glsl */ `
vec3 stoneRise;
{
  // Where it is too cold for lichen and earth, stones are grey.
  float cold = smoothstep( - 260.0, - 60.0, vStoneAboveSnow );
  diffuseColor.rgb = mix( diffuseColor.rgb, dot( diffuseColor.rgb, vec3( 0.3, 0.5, 0.2 ) ) * vec3( 0.94, 0.98, 1.05 ), 0.85 * cold );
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
    // Sun and dust have bleached red stones, most of all where they look up.
    float bleached = smoothstep( 0.25, 0.8, dot( normalize( vNormal ), viewMatrix[ 1 ].xyz ) + 0.4 * lumps.x + 0.3 * dents.x );
    diffuseColor.rgb *= mix( vec3( 1.0 ), mix( vec3( 0.96, 1.08, 1.16 ), vec3( 1.15, 1.48, 1.75 ), bleached ), red );
  }
  if ( red < 1.0 ) {
    // Frost has broken grey stones in all directions. From afar, only these faces keep them from looking like loaves of
    // bread.
    vec4 faces = rockFacets( vStoneAt, pixelM, 1.3 );
    light *= mix( 1.0, faces.x, 0.75 * ( 1.0 - red ) );
    stoneRise += 0.6 * ( 1.0 - red ) * faces.yzw;
  }
  // 0 on stones as white as snow, which covers their relief. Limestone is as light, but not blue.
  float bare = 1.0 - smoothstep( 0.45, 0.7, diffuseColor.b );
  diffuseColor.rgb *= mix( 1.0, light, bare );
  stoneRise *= 0.3 + 0.7 * bare;
  float lichen = smoothstep( 0.06, 0.16, lumps.x + 0.5 * dents.x ) * ( 1.0 - red ) * bare * ( 1.0 - cold );
  diffuseColor.rgb = mix( diffuseColor.rgb, dot( diffuseColor.rgb, vec3( 0.33 ) ) * vec3( 1.5, 1.55, 1.34 ), 0.6 * lichen );
  // Earth and moss climb up from the grass, so that a stone sits in the ground and doesn't lie on it.
  float foot = ( 1.0 - smoothstep( 0.05, 0.32, vStoneUp - 0.3 * lumps.x ) ) * ( 1.0 - red ) * bare;
  diffuseColor.rgb *= mix( vec3( 1.0 ), vec3( 0.5, 0.58, 0.36 ), foot * ( 1.0 - cold ) );
  // At the foot of a desert's red stones there is only dust, and less light.
  diffuseColor.rgb *= 1.0 - 0.55 * red * ( 1.0 - smoothstep( 0.2, 0.8, vStoneUp - 0.3 * lumps.x ) );
  // Snow lies where a stone looks up, and has drifted against its foot.
  float top = dot( normalize( vNormal ), viewMatrix[ 1 ].xyz ) + 0.5 * lumps.x + 0.3 * dents.x;
  float snow = smoothstep( - 15.0, 25.0, vStoneAboveSnow ) * max( smoothstep( 0.5, 0.68, top ), foot );
  diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.8, 0.85, 0.91 ), snow );
  stoneRise *= 1.0 - 0.8 * snow;
}`;

const addStone = materialPatch<number>("stones", {
  key: "-stones",
  edit({ vertex, fragment, uniforms }, snowY) {
    uniforms.uSnowY = { value: snowY };
    vertex.declare(
      "varying vec3 vStoneAt;\nvarying float vStoneUp;\nvarying float vStoneAboveSnow;\nuniform float uSnowY;",
    );
    vertex.after(
      "#include <begin_vertex>",
      /* glsl */ `
vStoneAt = position;
vStoneUp = position.y;
vStoneAboveSnow = - uSnowY;
#ifdef USE_INSTANCING
  vStoneUp = ( mat3( instanceMatrix ) * position ).y;
  vStoneAboveSnow += instanceMatrix[ 3 ].y;
  // Moves the pattern at random, so that no two stones are alike.
  vStoneAt = mat3( instanceMatrix ) * position + 7.0 * sin( instanceMatrix[ 3 ].xzx * vec3( 0.71, 0.83, 0.37 ) );
#endif`,
    );
    fragment.declare(
      `varying vec3 vStoneAt;\nvarying float vStoneUp;\nvarying float vStoneAboveSnow;\n${rockReliefChunk}`,
    );
    fragment.after("#include <color_fragment>", stoneStep);
    fragment.after("#include <normal_fragment_maps>", "normal = rockNormal( normal, stoneRise );");
  },
  samples: (apply) => [apply(new MeshStandardMaterial(), 0)],
});

/** Gives a material the surface of boulders, whose models have large triangles. Above `snowY`, snow lies on them. */
export const stoneSurfaced = (material: MeshStandardMaterial, snowY: number): MeshStandardMaterial =>
  addStone(material, snowY);

import { rockReliefChunk } from "../../shaders/rockRelief";
import type { PatchedShader } from "../../shaders/shaderPatch";

/** Where snow lies on mountains: above this altitude, on whatever is level enough. */
export interface MountainSnow {
  fromY: number;
  colour: string;
  rock: string;
}

/**
 * Adds what the mesh is too coarse for: ribs and gullies that run down, and the edges of rock layers across them. Steep
 * mountains have deep ones. Snow stays on ledges and in gullies, and walls between them are bare.
 */
export function mountainRelief(
  { vertex, fragment }: PatchedShader,
  steepness: number,
  isDetailed: boolean,
  snow?: MountainSnow,
): void {
  vertex.declare("varying vec3 vRock;");
  vertex.after("#include <begin_vertex>", "vRock = position;");
  fragment.declare(`varying vec3 vRock;\n${isDetailed ? "" : "#define PLAIN_ROCK\n"}${rockReliefChunk}`);
  fragment.after(
    "#include <color_fragment>",
    /* glsl */ `
float pixelM = length( abs( dFdx( vRock ) ) + abs( dFdy( vRock ) ) ) * 0.5;
vec4 relief = rockForms( vRock );
// Frost has broken snowy mountains in all directions. Others show their beds of rock, where there is time for details.
${
  snow || !isDetailed
    ? /* glsl */ `
vec4 blocks = rockFacets( vRock + 1800.0 * relief.yzw, pixelM, ${snow ? "260.0" : "170.0"} );
vec2 layers = vec2( 0.0 );`
    : /* glsl */ `
vec4 blocks = rockBlocks( vRock, dFdx( vRock ), dFdy( vRock ) );
vec2 layers = rockLayers( vRock, relief.x, pixelM );`
}
float upwards = abs( inverseTransformDirection( normalize( vNormal ), viewMatrix ).y );
${
  snow
    ? /* glsl */ `
{
  float high = smoothstep( ${(snow.fromY - 160).toFixed(1)}, ${(snow.fromY + 420).toFixed(1)}, vRock.y + 260.0 * ( rockNoise( vRock / 300.0 ).x - 0.5 ) );
  float held = upwards + 1.7 * ( 0.5 - relief.x ) - 0.3 * blocks.z + 0.35 * ( 1.0 - blocks.x );
  float snowy = smoothstep( 0.88, 1.12, held + 0.58 * high ) * smoothstep( 0.0, 0.25, high );
  diffuseColor.rgb = mix( mix( diffuseColor.rgb, ${snow.rock}, smoothstep( 0.0, 0.25, high ) ), ${snow.colour}, snowy );
  relief.yzw *= 1.0 - 0.45 * snowy;
  blocks = mix( blocks, vec4( 1.0, 0.0, 0.0, 0.0 ), 0.65 * snowy );
  // Grass and woods lie softly over the rock: behind haze, broken faces would look like folds in a thin cloth.
  float green = smoothstep( 0.1, 0.45, ( diffuseColor.g - max( diffuseColor.r, diffuseColor.b ) ) / max( diffuseColor.g, 0.001 ) );
  if ( green > 0.0 ) {
    ${
      isDetailed
        ? /* glsl */ `
    // Woods stretch along the slope, climb in its gullies, and thin out up to a tree line. Their borders are soft, as
    // far woods with sharp ones would look like camouflage.
    vec3 bent = vRock + 1500.0 * relief.yzw;
    float woods = 0.9 * rockNoise( bent * vec3( 1.0, 3.0, 1.0 ) / 420.0 ).x + 0.35 * rockNoise( bent / 80.0 ).x + 0.3 * rockNoise( bent / 26.0 ).x - 0.77
      + 1.1 * ( 0.52 - relief.x ) - 0.8 * smoothstep( ${(snow.fromY - 380).toFixed(1)}, ${(snow.fromY - 100).toFixed(1)}, vRock.y );
    diffuseColor.rgb *= mix( vec3( 1.0 ), mix( vec3( 1.3, 1.28, 1.2 ), vec3( 0.3, 0.5, 0.4 ), smoothstep( -0.32, 0.32, woods ) ), green );`
        : ""
    }
    blocks = mix( blocks, vec4( 1.0, 0.0, 0.0, 0.0 ), 0.9 * green );
    relief = mix( relief, vec4( 0.52, 0.2 * relief.yzw ), 0.8 * green );
  }
}`
    : ""
}
diffuseColor.rgb *= blocks.x * ( 1.0 + ${(2.3 * steepness).toFixed(3)} * ( relief.x - 0.52 ) ) * ( 1.0 + ${(0.3 * steepness).toFixed(3)} * layers.x - ${(0.42 * steepness).toFixed(3)} * layers.y );`,
  );
  fragment.after(
    "#include <normal_fragment_maps>",
    `normal = rockNormal( normal, relief.yzw * ${(100 * steepness ** 2).toFixed(2)} + blocks.yzw * ${steepness.toFixed(2)} );`,
  );
}

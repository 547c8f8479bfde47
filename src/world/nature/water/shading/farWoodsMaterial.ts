import { Color, MeshStandardMaterial, Vector3 } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import type { SeaHazeUniforms } from "../records";
import { farWoodsFootM } from "../surfaces/farWoods";
import { seaHaze } from "./seaHaze";
import { waterNoise } from "./waveShader";

/**
 * Distances in metres over which far woods rise out of the ground, and sink again: nearer, real trees stand there, and
 * further away mountains begin.
 */
const from = [600, 850] as const;
const to = [1700, 2000] as const;

const growAfar = materialPatch("far woods", {
  key: "-far-woods",
  edit: ({ vertex, fragment }) => {
    // `vCrown` counts metres along the shore and up, so that leaves lie on crowns from all sides.
    vertex.declare("attribute float aInner;\nvarying vec3 vCrown;");
    fragment.declare(`varying vec3 vCrown;\n${waterNoise}`);
    vertex.after(
      "#include <begin_vertex>",
      /* glsl */ `
{
  float away = distance( ( modelMatrix * vec4( position, 1.0 ) ).xz, cameraPosition.xz );
  float grown = smoothstep( ${from.map((m) => m.toFixed(1)).join(", ")}, away ) * ( 1.0 - smoothstep( ${to.map((m) => m.toFixed(1)).join(", ")}, away ) );
  vCrown = vec3( atan( position.z, position.x ) * length( position.xz ), position.y, aInner );
  transformed.y = mix( ${farWoodsFootM.toFixed(1)}, transformed.y, grown );
}`,
    );
    // Boughs lie before and behind each other, and end in leaves.
    fragment.after(
      "#include <color_fragment>",
      /* glsl */ `
{
  float boughs = waterNoise( 0.4 * vCrown.xy );
  float leaves = waterNoise( 1.1 * vCrown.xy + 40.0 );
  if ( vCrown.z < 0.3 * leaves * boughs ) discard;
  diffuseColor.rgb *= mix( 0.35, 1.1, smoothstep( 0.15, 0.85, 0.65 * boughs + 0.35 * leaves ) );
}`,
    );
  },
  samples: () => [
    farWoodsMaterial({ uSeaHaze: { value: new Color() }, uSeaDensity: { value: 0 } }, new Vector3(0, 1, 0)),
  ],
});

/** Material for trees that are only seen across a lake, through the air above the water. */
export const farWoodsMaterial = (haze: SeaHazeUniforms, sunDir: Vector3): MeshStandardMaterial =>
  growAfar(seaHaze(new MeshStandardMaterial({ vertexColors: true, roughness: 1 }), haze, sunDir));

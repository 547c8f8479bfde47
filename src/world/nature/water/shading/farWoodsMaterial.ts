import { Color, MeshStandardMaterial, Vector3 } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import type { SeaHazeUniforms } from "../records";
import { farWoodsFootM } from "../surfaces/farWoods";
import { seaHaze } from "./seaHaze";

/** Metres: nearer, real trees stand there, and further away mountains begin. */
const from = [600, 850] as const;
const to = [1700, 2000] as const;

const growAfar = materialPatch("far woods", {
  key: "-far-woods",
  edit: ({ vertex }) => {
    vertex.after("#include <begin_vertex>", /* glsl */`
{
  float away = distance( ( modelMatrix * vec4( position, 1.0 ) ).xz, cameraPosition.xz );
  float grown = smoothstep( ${from.map((m) => m.toFixed(1)).join(", ")}, away ) * ( 1.0 - smoothstep( ${to.map((m) => m.toFixed(1)).join(", ")}, away ) );
  transformed.y = mix( ${farWoodsFootM.toFixed(1)}, transformed.y, grown );
}`);
  },
  samples: () => [farWoodsMaterial({ uSeaHaze: { value: new Color() }, uSeaDensity: { value: 0 } }, new Vector3(0, 1, 0))],
});

/** For trees that are only seen across a lake, through the air above the water. */
export const farWoodsMaterial = (haze: SeaHazeUniforms, sunDir: Vector3): MeshStandardMaterial =>
  growAfar(seaHaze(new MeshStandardMaterial({ vertexColors: true, roughness: 1 }), haze, sunDir));

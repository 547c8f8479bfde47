import { Color, type MeshStandardMaterial, Vector3 } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import { currentAtmosphere } from "../../air/atmosphere";
import { hazeTintChunk } from "../../air/hazeTint";
import type { SeaHazeUniforms } from "../records";
import { sampleWater } from "./waterMaterial";

interface Haze {
  uniforms: SeaHazeUniforms;
  sunDir: Vector3;
}

/**
 * Lays haze over the sea. This has to come before the grading of colours, which plain machines do in the material
 * itself.
 */
const hazeStep = /* glsl */ `
{
  float thick = uSeaDensity * 0.42 * length( vViewPosition );
  float haze = max( 1.0 - exp( - thick * thick ), smoothstep( 0.8, 1.0, vEdge ) );
  gl_FragColor.rgb = mix( gl_FragColor.rgb, uSeaHaze * mix( vec3( 0.66, 0.82, 0.96 ), vec3( 1.0 ), smoothstep( 0.7, 1.0, vEdge ) ) * hazeTint( inverseTransformDirection( - normalize( vViewPosition ), viewMatrix ) ), haze );
}`;

const addHaze = materialPatch<Haze>("haze over the sea", {
  key: () =>
    `-sea${
      currentAtmosphere()
        .shadowTint?.map((share) => share.toFixed(3))
        .join("-") ?? ""
    }`,
  edit({ vertex, fragment, uniforms }, { uniforms: haze, sunDir }) {
    Object.assign(uniforms, haze, { uSeaSun: { value: sunDir } });
    vertex.declare("attribute float aEdge;\nvarying float vEdge;");
    vertex.after("#include <begin_vertex>", "vEdge = aEdge;");
    fragment.declare(
      `uniform vec3 uSeaHaze;\nuniform float uSeaDensity;\nuniform vec3 uSeaSun;\nvarying float vEdge;\n${hazeTintChunk("uSeaSun", 1, 0, currentAtmosphere().shadowTint)}`,
    );
    fragment.before("#include <tonemapping_fragment>", hazeStep);
  },
  // Made by `seaHaze`, which turns the fog off: fog would bring a second `hazeTint` into the shader.
  samples: () => [
    seaHaze(
      sampleWater({ kind: "sea", layers: 3, mirror: true, lamps: false }),
      { uSeaHaze: { value: new Color() }, uSeaDensity: { value: 0 } },
      new Vector3(0, 1, 0),
    ),
  ],
});

/**
 * Gives a material the haze of the sea in place of the fog over land. Its far rim (`aEdge` 1) dissolves in the air
 * above the horizon.
 */
export function seaHaze(
  material: MeshStandardMaterial,
  uniforms: SeaHazeUniforms,
  sunDir: Vector3,
): MeshStandardMaterial {
  material.fog = false;
  return addHaze(material, { uniforms, sunDir });
}

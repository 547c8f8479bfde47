import {
  BufferGeometry,
  Color,
  DoubleSide,
  InstancedMesh,
  type MeshStandardMaterial,
  Vector2,
  Vector3,
  Vector4,
} from "three";
import { bindCameraMove } from "../../../shaders/motionSmear";
import { materialPatch } from "../../../shaders/shaderPatch";
import { driftChunk, fieldDeclarations, flowerChunk, type GrassField, grassFieldChunk, stoneChunk } from "./grassField";
import { declareSoftCut, softenEdges } from "./softEdges";
import { dullChunk, type PlantUniforms, windSwayMaterial } from "./windSway";

/** Varies the hue of plants: neighbours differ a little, and whole stretches are yellower. */
const hueStep = (share: string) => /* glsl */ `
#ifdef USE_INSTANCING
{
  vec2 foot = instanceMatrix[ 3 ].xz;
  float own = fract( dot( foot, vec2( 0.7548777, 0.5698403 ) ) );
  float patches = 0.5 + 0.5 * sin( 0.043 * foot.x + 1.7 ) * sin( 0.051 * foot.y );
  vec3 hue = mix( vec3( 0.86, 0.93, 0.88 ), vec3( 1.08, 1.05, 0.92 ), own ) * mix( vec3( 1.0 ), vec3( 1.06, 1.03, 0.86 ), 0.35 * patches );
  vColor.rgb *= mix( vec3( 1.0 ), hue, ${share} );
}
#endif`;

/**
 * Corrects the normal on the back of a blade, which leans the other way but still grows upwards: turned over as a
 * whole, it would be black.
 */
const bothSides = /* glsl */ `
if ( ! gl_FrontFacing ) {
  vec3 skyward = viewMatrix[ 1 ].xyz;
  normal += 2.0 * max( - dot( normal, skyward ), 0.0 ) * skyward;
  nonPerturbedNormal = normal;
}`;

const addGrass = materialPatch<GrassField | undefined>("grass", {
  key: (field) => (field ? "-grass-field" : "-grass"),
  edit(shader, field) {
    const { vertex, fragment, uniforms } = shader;
    vertex.after("#include <fog_vertex>", hueStep(field ? "ownHue" : "1.0"));
    fragment.after("#include <normal_fragment_begin>", bothSides);
    if (!field) return;
    Object.assign(uniforms, field);
    bindCameraMove(uniforms);
    vertex.declare(fieldDeclarations);
    vertex.before("#include <project_vertex>", grassFieldChunk);
    fragment.declare("varying float vCalm;\nvarying float vOpenSky;\nvarying vec4 vStone;");
    declareSoftCut(shader);
    fragment.after(
      "#include <color_fragment>",
      `${flowerChunk}\ndiffuseColor.a *= 1.0 - 0.7 * vCalm;\n${driftChunk}\n${stoneChunk}`,
    );
    fragment.after("#include <lights_physical_fragment>", dullChunk);
    // The land around hides a part of the sky from plants, as from the ground that they grow on.
    fragment.after(
      "#include <aomap_fragment>",
      "reflectedLight.indirectDiffuse *= vOpenSky;\nreflectedLight.indirectSpecular *= vOpenSky;",
    );
  },
  samples() {
    const uniforms = { uTime: { value: 0 } };
    const field = {
      uGrass: { value: new Vector4() },
      uMiddle: { value: new Vector2() },
      uSoil: { value: new Vector3() },
    };
    const cover = new InstancedMesh(new BufferGeometry(), grassMaterial(uniforms, 0.11, 2.1, field), 1);
    cover.setColorAt(0, new Color());
    return [grassMaterial(uniforms, 0.11, 2.1), cover];
  },
});

/** With `field` it is for ground cover, whose instances carry data in place of tints. */
export function grassMaterial(
  uniforms: PlantUniforms,
  amplitude: number,
  frequency: number,
  field?: GrassField,
): MeshStandardMaterial {
  const material = windSwayMaterial(uniforms, amplitude, frequency, { roughness: 0.9, side: DoubleSide });
  if (field) {
    material.defines = { ...material.defines, GRASS_FIELD: "" };
    softenEdges(material);
  }
  return addGrass(material, field);
}

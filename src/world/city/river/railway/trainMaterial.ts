import { type IUniform, MeshStandardMaterial } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";

/** Windows and lamps of trains, by the number that `trainLights` gives them. */
const addTrainLights = materialPatch<IUniform<number>>("train lights", {
  key: "rhein-zug",
  edit({ vertex, fragment, uniforms }, night) {
    uniforms.uNacht = night;
    vertex.declare("flat varying float vZugLicht;");
    vertex.after("#include <begin_vertex>", "vZugLicht = uv.x;");
    fragment.declare("flat varying float vZugLicht;\nuniform float uNacht;");
    fragment.after("#include <roughnessmap_fragment>", "bool isPane = vZugLicht > 0.5 && vZugLicht < 1.5;\nif ( isPane ) roughnessFactor = 0.1;");
    fragment.after("#include <metalnessmap_fragment>", "if ( isPane ) metalnessFactor = 0.8;");
    fragment.after("#include <emissivemap_fragment>", /* glsl */`
totalEmissiveRadiance += uNacht * ( vZugLicht > 2.5 ? vec3( 1.6, 0.08, 0.04 ) : vZugLicht > 1.5 ? vec3( 2.2, 2.1, 1.8 )
  : vZugLicht > 0.5 ? vec3( 1.25, 0.9, 0.5 ) : vec3( 0.0 ) );`);
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true }), { value: 1 })],
});

/** Panes mirror the sky by day, and shine by the night level. */
export function trainMaterial(night: IUniform<number>): MeshStandardMaterial {
  return addTrainLights(new MeshStandardMaterial({ vertexColors: true, roughness: 0.38, metalness: 0.45 }), night);
}

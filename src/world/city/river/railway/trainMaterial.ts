import { type IUniform, MeshStandardMaterial } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import { mirrorSky } from "../../../shaders/skyMirror";

/** Windows and lamps of trains, by the number that `trainLights` gives them. */
const addTrainLights = materialPatch<IUniform<number>>("train lights", {
  key: "rhein-zug",
  edit({ vertex, fragment, uniforms }, night) {
    uniforms.uNacht = night;
    vertex.declare("flat varying float vZugLicht;");
    vertex.after("#include <begin_vertex>", "vZugLicht = uv.x;");
    fragment.declare("flat varying float vZugLicht;\nuniform float uNacht;");
    fragment.after("#include <roughnessmap_fragment>", "float pane = vZugLicht > 0.5 && vZugLicht < 1.5 ? 1.0 : 0.0;\nroughnessFactor = mix( roughnessFactor, 0.12, pane );");
    fragment.after("#include <lights_fragment_maps>", mirrorSky("pane"));
    fragment.after("#include <emissivemap_fragment>", /* glsl */`
totalEmissiveRadiance += uNacht * ( vZugLicht > 2.5 ? vec3( 0.7, 0.02, 0.01 ) : vZugLicht > 1.5 ? vec3( 2.2, 2.1, 1.8 ) : pane * vec3( 0.7, 0.36, 0.09 ) );`);
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true }), { value: 1 })],
});

/** Panes mirror the sky by day, and shine by the night level. */
export function trainMaterial(night: IUniform<number>): MeshStandardMaterial {
  return addTrainLights(new MeshStandardMaterial({ vertexColors: true, roughness: 0.38, metalness: 0.45 }), night);
}

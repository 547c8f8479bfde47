import { type IUniform, MeshStandardMaterial } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import { mirrorSky } from "../../../shaders/skyMirror";

/**
 * What one sees through a train's windows at night, by the place on its wall: seats in rows, a head above some, and a
 * strip of light along the ceiling.
 */
const compartment = /* glsl */ `
vec3 compartment( vec2 at ) {
  float row = floor( at.x / 0.95 );
  float along = at.x / 0.95 - row - 0.5;
  float chance = fract( 43.7 * sin( 12.9 * row + 3.1 ) );
  vec3 light = vec3( 0.5, 0.27, 0.08 ) * ( 0.45 + 0.55 * smoothstep( 2.1, 2.9, at.y ) );
  float soft = 0.02 + fwidth( at.x );
  light = mix( light, vec3( 1.3, 1.1, 0.7 ), 1.0 - smoothstep( 0.015, 0.03, abs( at.y - 2.84 ) ) );
  float head = 1.0 - smoothstep( - soft, soft, length( vec2( 0.95 * ( along + 0.22 ), 0.85 * ( at.y - 2.5 ) ) ) - 0.1 );
  float body = 1.0 - smoothstep( - soft, soft, 0.2 * ( length( vec2( 0.95 * ( along + 0.22 ) / 0.21, ( at.y - 2.08 ) / 0.34 ) ) - 1.0 ) );
  light = mix( light, vec3( 0.07, 0.035, 0.015 ), max( head, body ) * step( chance, 0.5 ) );
  float seat = ( 1.0 - smoothstep( - soft, soft, abs( 0.95 * ( along - 0.16 ) ) - 0.1 ) ) * step( at.y, 2.56 );
  return mix( light, vec3( 0.03, 0.06, 0.1 ), max( seat, 0.7 * step( at.y, 2.2 ) ) );
}`;

/** Windows and lamps of trains, by the number that `trainLights` gives them. */
const addTrainLights = materialPatch<IUniform<number>>("train lights", {
  key: "rhein-zug",
  edit({ vertex, fragment, uniforms }, night) {
    uniforms.uNacht = night;
    vertex.declare("flat varying float vZugLicht;\nvarying vec2 vZugOrt;");
    vertex.after("#include <begin_vertex>", "vZugLicht = uv.x;\nvZugOrt = position.xy;");
    fragment.declare(`flat varying float vZugLicht;\nvarying vec2 vZugOrt;\nuniform float uNacht;${compartment}`);
    fragment.after(
      "#include <roughnessmap_fragment>",
      "float pane = vZugLicht > 0.5 && vZugLicht < 1.5 ? 1.0 : 0.0;\nroughnessFactor = mix( roughnessFactor, 0.12, pane );",
    );
    fragment.after("#include <lights_fragment_maps>", mirrorSky("pane"));
    fragment.after(
      "#include <emissivemap_fragment>",
      /* glsl */ `
totalEmissiveRadiance += uNacht * ( vZugLicht > 2.5 ? vec3( 0.7, 0.02, 0.01 ) : vZugLicht > 1.5 ? vec3( 2.2, 2.1, 1.8 ) : pane * compartment( vZugOrt ) );`,
    );
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true }), { value: 1 })],
});

/** Makes the material of trains. Their panes mirror the sky and are lit at night, as `night` goes from 0 to 1. */
export function trainMaterial(night: IUniform<number>): MeshStandardMaterial {
  return addTrainLights(new MeshStandardMaterial({ vertexColors: true, roughness: 0.38, metalness: 0.45 }), night);
}

import { type IUniform, type Material, MeshStandardMaterial } from "three";
import { linearColour } from "../../../../core/colour";
import { type ApplyPatch, materialPatch } from "../../../shaders/shaderPatch";
import { mirrorSky } from "../../../shaders/skyMirror";
import { declareWorldPlace } from "../../../shaders/worldPlace";

export interface NightGlow {
  /** From 0 by day to 1 at night. */
  nacht: IUniform<number>;
  /** Name of the shader. All materials that share it must have the same strength, colour and reach. */
  name: string;
  strength: number;
  /**
   * Linear colour of the light, for lamps behind glass, which mirrors the sky by day. Without it, the surface shines in
   * its own colour.
   */
  colour?: readonly [red: number, green: number, blue: number];
  /**
   * Height in metres over which the light of floodlights at the foot fades to some 40 %. Without it, all shines evenly.
   */
  reachM?: number;
}

/** Lets a material shine as it gets dark. */
export const addNightGlow: ApplyPatch<NightGlow> = materialPatch<NightGlow>("night glow", {
  key: ({ name }) => `rhein-${name}`,
  edit(shader, { nacht, strength, colour, reachM }) {
    const { fragment, uniforms } = shader;
    uniforms.uNacht = nacht;
    fragment.declare("uniform float uNacht;");
    const light = colour ? `vec3( ${colour.map((channel) => channel.toFixed(3)).join(", ")} )` : "diffuseColor.rgb";
    if (reachM) declareWorldPlace(shader);
    const flood = reachM
      ? ` * vec3( 1.0, 0.74, 0.4 ) * ( 0.6 - 0.4 * dot( normal, viewMatrix[ 1 ].xyz ) ) * ( 0.1 + 0.9 * exp( - max( vPlace.y, 0.0 ) / ${reachM.toFixed(1)} ) )`
      : "";
    if (colour) fragment.after("#include <lights_fragment_maps>", mirrorSky("1.0"));
    fragment.after(
      "#include <emissivemap_fragment>",
      `totalEmissiveRadiance += ${light}${flood} * ( ${strength.toFixed(3)} * uNacht );`,
    );
  },
  samples: (apply) =>
    [{}, { colour: linearColour(0xffd9a6) }, { reachM: 16 }].map((more, i): Material =>
      apply(new MeshStandardMaterial({ vertexColors: true }), {
        nacht: { value: 1 },
        name: `sample-${i}`,
        strength: 1,
        ...more,
      }),
    ),
});

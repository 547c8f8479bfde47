import { Color, type IUniform, type Texture } from "three";
import { OutputPass } from "three/addons/postprocessing/OutputPass.js";
import { materialPatch } from "../../shaders/shaderPatch";

/** Light and shade that the output pass adds to the picture. */
export interface OutputLight {
  ao: IUniform<Texture | null>;
  /** Strength of the shade in corners; 0 is off. */
  aoAmount: IUniform<number>;
  shafts: IUniform<Texture | null>;
  /** Colour that the sun's rays add at full strength; black is off. */
  shaftColor: IUniform<Color>;
}

const addLight = materialPatch<OutputLight>("output light", {
  key: "tw-light",
  edit({ fragment, uniforms }, { ao, aoAmount, shafts, shaftColor }) {
    Object.assign(uniforms, { tAo: ao, uAo: aoAmount, tShafts: shafts, uShafts: shaftColor });
    fragment.declare("uniform sampler2D tAo; uniform float uAo; uniform sampler2D tShafts; uniform vec3 uShafts;");
    fragment.after(
      "gl_FragColor = texture2D( tDiffuse, vUv );",
      /* glsl */ `
  if ( uAo > 0.0 ) gl_FragColor.rgb *= mix( 1.0, texture2D( tAo, vUv ).r, uAo );
  if ( uShafts.r + uShafts.g + uShafts.b > 0.0 ) gl_FragColor.rgb += uShafts * texture2D( tShafts, vUv ).rgb * vec3( 0.92, 1.05, 0.95 );`,
    );
  },
  samples: (apply) => [apply(new OutputPass().material, newLight())],
});

const newLight = (): OutputLight => ({
  ao: { value: null },
  aoAmount: { value: 0 },
  shafts: { value: null },
  shaftColor: { value: new Color(0) },
});

export function patchOutputPass({ material }: OutputPass): OutputLight {
  const light = newLight();
  addLight(material, light);
  return light;
}

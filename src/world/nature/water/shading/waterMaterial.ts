import { Color, DoubleSide, type IUniform, Matrix4, MeshStandardMaterial, Texture, Vector2, Vector3 } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import { declareWorldPlace } from "../../../shaders/worldPlace";
import { currentAtmosphere } from "../../air/atmosphere";
import { windUniforms } from "../../weather/windUniforms";
import type { WaterPalette, WaterUniforms, WaterVariant } from "../records";
import {
  airStep,
  finalStep,
  fragmentDeclarations,
  outputStep,
  reflectionStep,
  shoreStep,
  vertexDeclarations,
  vertexStep,
} from "./waterShader";
import { normalStep, roughnessStep, runUpStep } from "./waveShader";
import { waterCacheKey, waterDefines } from "./waterVariant";

/** Uniforms that each kind of water has for itself. */
export const waterLookUniforms = ({
  shallow,
  deep,
  clear,
  sky,
  mirror,
  sat,
}: WaterPalette): Record<string, IUniform> => ({
  uWShallow: { value: shallow },
  uWDeep: { value: deep },
  uWClear: { value: clear },
  uWSky: { value: new Vector3(...sky) },
  uWMirror: { value: mirror },
  uWSat: { value: sat },
});

interface Water {
  variant: Readonly<WaterVariant>;
  uniforms: WaterUniforms;
  look: Record<string, IUniform>;
}

const patchWater = materialPatch<Water>("water", {
  key: ({ variant }) => `${waterCacheKey(variant)}${currentAtmosphere().isEven ? "-even" : ""}`,
  edit(shader, { variant, uniforms, look }) {
    const { vertex, fragment } = shader;
    Object.assign(shader.uniforms, uniforms, look, { uWindGust: windUniforms.uWindGust });
    const defines = waterDefines(variant);
    declareWorldPlace(shader);
    vertex.declare(`${defines}\n${vertexDeclarations}`);
    vertex.after("#include <begin_vertex>", runUpStep);
    vertex.after("#include <fog_vertex>", vertexStep);
    fragment.declare(`${defines}\n${fragmentDeclarations}`);
    fragment.after("#include <color_fragment>", shoreStep);
    fragment.after("#include <roughnessmap_fragment>", roughnessStep);
    fragment.after("#include <normal_fragment_maps>", normalStep);
    fragment.after("#include <lights_fragment_maps>", reflectionStep);
    fragment.before("#include <opaque_fragment>", outputStep);
    fragment.after("#include <opaque_fragment>", finalStep);
    // In fog there is no far shore to be seen, only the edge of the water.
    if (!currentAtmosphere().isEven) fragment.replace("#include <fog_fragment>", airStep);
  },
  samples: () =>
    (["river", "pond", "lake", "sea"] as const).flatMap((kind) =>
      [1, 2, 3].flatMap((layers) =>
        [false, true].map((mirror) => sampleWater({ kind, layers, mirror, lamps: layers > 1 })),
      ),
    ),
});

/**
 * The surface of one kind of water. Its geometry brings `aShore`, the metres from the shore, for rivers `aFlow`, the
 * way that it flows, and `uv` in metres, and for the sea `aCliff`, 1 where the shore is steep.
 */
export function waterMaterial(
  variant: Readonly<WaterVariant>,
  palette: WaterPalette,
  uniforms: WaterUniforms,
): MeshStandardMaterial {
  const { kind } = variant;
  const isSea = kind === "sea";
  const material = new MeshStandardMaterial({
    roughness: 0.05,
    metalness: 0.02,
    transparent: !isSea,
    opacity: isSea ? 1 : 0.96,
  });
  // Else the renderer would draw transparent water from both sides, one after the other.
  if (kind === "river" || isSea) Object.assign(material, { side: DoubleSide, forceSinglePass: true });
  return patchWater(material, { variant, uniforms, look: waterLookUniforms(palette) });
}

/** Uniforms of still water, to try patches on. */
export const sampleUniforms = (): WaterUniforms => ({
  uWTime: { value: 0 },
  uWind: { value: 0 },
  uWindDir: { value: new Vector2(1, 0) },
  uWet: { value: 0 },
  uWLamp: { value: 0 },
  uWSun: { value: new Color() },
  uWSpec: { value: 1 },
  uMoonCol: { value: new Color(0) },
  uMoonDir: { value: new Vector3(0, 1, 0) },
  tWN: { value: new Texture() },
  tMirror: { value: null },
  uMirrorMat: { value: new Matrix4() },
  uMirrorY: { value: 0 },
  uMirrorOn: { value: 0 },
});

export const sampleWater = (variant: WaterVariant, uniforms = sampleUniforms()): MeshStandardMaterial =>
  waterMaterial(
    variant,
    { shallow: new Color(), deep: new Color(), clear: 4, sky: [1, 1, 1], mirror: 0.8, sat: 1 },
    uniforms,
  );

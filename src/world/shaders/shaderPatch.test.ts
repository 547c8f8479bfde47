import {
  type Material,
  MeshStandardMaterial,
  ShaderLib,
  type WebGLProgramParametersWithUniforms,
  type WebGLRenderer,
} from "three";
import { expect, it } from "vitest";
import { clonePatched, materialPatch } from "./shaderPatch";

const addSway = materialPatch<{ amplitude: number }>("test sway", {
  key: ({ amplitude }) => `sway-${amplitude}`,
  edit({ vertex }, { amplitude }) {
    vertex.declare("uniform float uTime;");
    vertex.after("#include <begin_vertex>", `transformed.x += ${amplitude} * uTime;`);
  },
});
const addShrinking = materialPatch("test shrinking", {
  key: "-shrink",
  edit({ vertex }) {
    vertex.declare("uniform float uTime;");
    vertex.after("#include <begin_vertex>", "transformed *= uTime;");
  },
});
const readMapTwice = materialPatch("test map", {
  key: "-map",
  edit({ fragment }) {
    fragment.replace("texture2D( map, vMapUv )", "texture2D( map, vMapUv * 2.0 )");
    fragment.replace("#include <roughnessmap_fragment>", "float roughnessFactor = 0.5;");
  },
});
const addDust = materialPatch("test dust", {
  key: "-dust",
  edit({ fragment }) {
    fragment.after("#include <map_fragment>", "diffuseColor.rgb *= 0.5;");
    fragment.after("#include <roughnessmap_fragment>", "roughnessFactor += 0.1;");
  },
});

/** The text of a standard material's shader, as the renderer gets it. */
function compile(material: Material): { vertexShader: string; fragmentShader: string } {
  const { vertexShader, fragmentShader } = ShaderLib.physical;
  const shader = { vertexShader, fragmentShader, uniforms: {} } as WebGLProgramParametersWithUniforms;
  material.onBeforeCompile(shader, undefined as unknown as WebGLRenderer);
  return shader;
}

it("lets patches work one after another, and declares once what two of them need", () => {
  const material = addShrinking(addSway(new MeshStandardMaterial(), { amplitude: 1 }));
  expect(material.customProgramCacheKey()).toBe("sway-1-shrink");
  const { vertexShader } = compile(material);
  expect(vertexShader).toMatch(/#include <begin_vertex>\s+transformed\.x \+= 1 \* uTime;\s+transformed \*= uTime;/);
  expect(vertexShader.split("uniform float uTime;")).toHaveLength(2);
});

it("gives a patch that is applied again its new options, at its old place", () => {
  const material = addShrinking(addSway(new MeshStandardMaterial(), { amplitude: 1 }));
  const copy = clonePatched(material);
  addSway(material, { amplitude: 2 });
  expect(material.customProgramCacheKey()).toBe("sway-2-shrink");
  expect(compile(material).vertexShader).toMatch(
    /<begin_vertex>\s+transformed\.x \+= 2 \* uTime;\s+transformed \*= uTime;/,
  );
  expect(copy.customProgramCacheKey()).toBe("sway-1-shrink");
  expect(compile(copy).vertexShader).toContain("transformed.x += 1 * uTime;");
});

it("keeps a step as a place for later patches when an earlier one changed or replaced it", () => {
  const { fragmentShader } = compile(addDust(readMapTwice(new MeshStandardMaterial())));
  expect(fragmentShader).toMatch(
    /texture2D\( map, vMapUv \* 2\.0 \);[^]+diffuseColor\.rgb \*= 0\.5;[^]+float roughnessFactor = 0\.5;\s+roughnessFactor \+= 0\.1;/,
  );
});

it("runs a material's own hook first and keeps its key", () => {
  const material = new MeshStandardMaterial();
  material.onBeforeCompile = (shader) => {
    shader.vertexShader = shader.vertexShader.replace(
      "#include <begin_vertex>",
      "vec3 transformed = vec3(0.0);\n#include <begin_vertex>",
    );
  };
  material.customProgramCacheKey = () => "own";
  addShrinking(material);
  expect(material.customProgramCacheKey()).toBe("own-shrink");
  expect(compile(material).vertexShader).toMatch(/vec3\(0\.0\);\s+#include <begin_vertex>\s+transformed \*= uTime;/);
});

it.each([
  { fault: "missing text", place: "vec4 texel = texture2D( tDiffuse, vUv );", says: "there is no" },
  { fault: "missing step", place: "#include <fog_vertex>", says: "there is no" },
  { fault: "text that stands in several places", place: "#endif", says: "stands in several places" },
])("names the patch and its $fault", ({ place, says }) => {
  const patch = materialPatch("test fault", { key: "", edit: ({ fragment }) => fragment.after(place, "") });
  expect(() => compile(patch(new MeshStandardMaterial()))).toThrow(new RegExp(`"test fault": .*${says}`));
});

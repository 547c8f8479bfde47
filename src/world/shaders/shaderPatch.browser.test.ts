import { DataTexture, MeshStandardMaterial, type Texture } from "three";
import { OutputPass } from "three/addons/postprocessing/OutputPass.js";
import { afterAll, expect, it } from "vitest";
import { ShaderCheck } from "../../../tests/tools/shaderCheck";
import { chunkPatch } from "./chunkPatch";
import { materialPatch, shaderPatches } from "./shaderPatch";

// Whatever the world's modules define is compiled here: a new patch needs no line in this file.
/** All modules of the world, except for tests and those that run a page or a thread of their own. */
const modules = import.meta.glob([
  "../**/*.{ts,tsx}",
  "!../**/*.{test,bench,pictures}.*",
  "!../workshop/worldWorker.ts",
]);
await Promise.all(Object.values(modules).map((load) => load()));
const patches = [...shaderPatches];

const check = new ShaderCheck();
afterAll(() => check.dispose());

it.each(patches)("$name", ({ samples }) => {
  expect(check.faults(samples)).toEqual([]);
});

it("all of them get along", () => {
  // A patch of shared texts stays installed until its samples are closed.
  const open = patches.map(({ name, samples }) => ({ name, samples: samples()[Symbol.iterator]() }));
  try {
    const first = open.map(({ name, samples }) => ({ name, sample: samples.next().value }));
    const faults = first.flatMap(({ name, sample }) =>
      check.faults(() => (sample ? [sample] : [])).map((fault) => `${name}: ${fault}`),
    );
    expect(faults).toEqual([]);
  } finally {
    for (const { samples } of open) samples.return?.();
  }
});

const texture = (): Texture => new DataTexture(new Uint8Array(4));

/** Finds the faults of the newest patch, and takes it off the list again. */
const faultsOfNewest = () => check.faults(shaderPatches.pop()!.samples);

it("accepts sound patches", () => {
  const lift = { value: 0.3 };
  materialPatch("test lift", {
    key: "-lift",
    edit({ fragment, uniforms }) {
      uniforms.uLift = lift;
      fragment.declare("uniform float uLift;");
      fragment.after("#include <emissivemap_fragment>", "totalEmissiveRadiance += diffuseColor.rgb * uLift;");
    },
  });
  chunkPatch("test grading", {
    edit: (chunk) =>
      chunk("tonemapping_pars_fragment").replace(
        "vec3 CustomToneMapping( vec3 color ) { return color; }",
        "vec3 CustomToneMapping( vec3 color ) { return color * 0.5; }",
      ),
  });
  materialPatch("test vignette", {
    key: "-vignette",
    edit: ({ fragment }) => fragment.after("gl_FragColor = texture2D( tDiffuse, vUv );", "gl_FragColor.rgb *= vUv.x;"),
    samples: (apply) => [apply(new OutputPass().material)],
  });
  expect([faultsOfNewest(), faultsOfNewest(), faultsOfNewest()]).toEqual([[], [], []]);
});

it.each([
  {
    fault: "a missing text",
    edit: ({ fragment }) => fragment.replace("a line of another release", ""),
    says: 'Shader patch "test fault": there is no "a line of another release"',
  },
  {
    fault: "a GLSL error that only instances show",
    edit: ({ vertex }) =>
      vertex.after("#include <begin_vertex>", "#ifdef USE_INSTANCING\n transformed += undeclared;\n#endif"),
    says: "'undeclared' : undeclared identifier",
  },
] satisfies { fault: string; edit: Parameters<typeof materialPatch>[1]["edit"]; says: string }[])(
  "reports $fault",
  ({ edit, says }) => {
    materialPatch("test fault", { key: "-fault", edit });
    expect(faultsOfNewest().join("\n")).toContain(says);
  },
);

it("reports too many textures, and an option that the key leaves out", () => {
  materialPatch<number>("test fault", {
    key: "-textures",
    edit({ fragment, uniforms }, count) {
      for (let i = 0; i < count; i++) {
        uniforms[`tLayer${i}`] = { value: texture() };
        fragment.declare(`uniform sampler2D tLayer${i};`);
        fragment.after("#include <map_fragment>", `diffuseColor *= texture2D(tLayer${i}, gl_FragCoord.xy);`);
      }
    },
    samples: (apply) => [apply(new MeshStandardMaterial(), 13), apply(new MeshStandardMaterial(), 2)],
  });
  expect(faultsOfNewest()).toEqual([
    "MeshStandardMaterial needs 17 texture units, many graphics cards have 16",
    'two different shaders have the key "-textures"',
  ]);
});

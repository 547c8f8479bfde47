import { type IUniform, type Material, MeshStandardMaterial, type Object3D } from "three";
import { ShaderText } from "./shaderText";

/** Every patch of the program and what it is tried on: one test compiles them all. */
export const shaderPatches: { name: string; samples: () => Iterable<Material | Object3D> }[] = [];

export interface PatchedShader {
  vertex: ShaderText;
  fragment: ShaderText;
  /** Put shared objects in for what changes at run time: every material follows their values. */
  uniforms: Record<string, IUniform>;
}

export type ApplyPatch<Options> = <M extends Material>(material: M, options: Options) => M;

export interface MaterialPatch<Options> {
  /**
   * Joined to the keys of the patches before. Whatever changes the text must show in it, else materials get each
   * other's programs.
   */
  key: string | ((options: Options) => string);
  edit: (shader: PatchedShader, options: Options) => void;
  /**
   * Materials or objects that show the patch in all its variants. Without them, it is tried on a plain standard
   * material.
   */
  samples?: (apply: ApplyPatch<Options>) => (Material | Object3D)[];
}

/**
 * Defines a change of a material's shader and gives the function that applies it. Several patches of one material work
 * one after another; one that is applied again keeps its place and takes the new options.
 */
export function materialPatch<Options = void>(
  name: string,
  { key, edit, samples }: MaterialPatch<Options>,
): ApplyPatch<Options> {
  const apply: ApplyPatch<Options> = (material, options) => {
    patchesOf(material).set(apply, {
      key: () => (typeof key === "string" ? key : key(options)),
      edit: (shader) => naming(name, () => edit(shader, options)),
    });
    material.needsUpdate = true;
    return material;
  };
  shaderPatches.push({
    name,
    samples: () => samples?.(apply) ?? [apply(new MeshStandardMaterial(), undefined as Options)],
  });
  return apply;
}

/** A copy that keeps its patches and what it does before it is drawn, which `clone` leaves behind. */
export function clonePatched<M extends Material>(material: M): M {
  const copy = material.clone() as M;
  copy.onBeforeRender = (material as Record<"onBeforeRender", Material["onBeforeRender"]>).onBeforeRender;
  for (const [apply, patch] of patched.get(material) ?? []) patchesOf(copy).set(apply, patch);
  return copy;
}

/** Says which patch failed. */
export function naming(patch: string, edit: () => void): void {
  try {
    edit();
  } catch (cause) {
    throw new Error(`Shader patch "${patch}": ${(cause as Error).message}`, { cause });
  }
}

interface Patch {
  key: () => string;
  edit: (shader: PatchedShader) => void;
}

const patched = new WeakMap<Material, Map<ApplyPatch<never>, Patch>>();

function patchesOf(material: Material): Map<ApplyPatch<never>, Patch> {
  const known = patched.get(material);
  if (known) return known;
  const patches = new Map<ApplyPatch<never>, Patch>();
  patched.set(material, patches);

  const hasOwnHook = Object.hasOwn(material, "onBeforeCompile");
  const ownHook = material.onBeforeCompile.bind(material);
  const ownKey = hasOwnHook || Object.hasOwn(material, "customProgramCacheKey") ? material.customProgramCacheKey() : "";
  material.onBeforeCompile = (shader, renderer) => {
    ownHook(shader, renderer);
    const vertex = new ShaderText(shader.vertexShader);
    const fragment = new ShaderText(shader.fragmentShader);
    for (const patch of patches.values()) patch.edit({ vertex, fragment, uniforms: shader.uniforms });
    shader.vertexShader = vertex.text;
    shader.fragmentShader = fragment.text;
  };
  material.customProgramCacheKey = () => ownKey + Array.from(patches.values(), (patch) => patch.key()).join("");
  return patches;
}

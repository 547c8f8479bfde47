import {
  BoxGeometry,
  Color,
  CustomToneMapping,
  DirectionalLight,
  FogExp2,
  getConsoleFunction,
  InstancedMesh,
  type Material,
  Mesh,
  Object3D,
  PerspectiveCamera,
  PMREMGenerator,
  Scene,
  setConsoleFunction,
  ShaderMaterial,
  WebGLRenderer,
} from "three";
import { textureUnits } from "./textureUnits";

/**
 * Compiles shaders under the conditions of a ride (fog, two suns with shadows, reflections, our tone mapping) and tells
 * what is wrong with them.
 */
export class ShaderCheck {
  readonly #renderer = new WebGLRenderer();
  readonly #scene = new Scene();

  constructor() {
    this.#renderer.shadowMap.enabled = true;
    this.#renderer.toneMapping = CustomToneMapping;
    this.#scene.fog = new FogExp2(0x99aabb, 0.01);
    this.#scene.environment = new PMREMGenerator(this.#renderer).fromScene(new Scene()).texture;
    for (const x of [-1, 1]) {
      const sun = new DirectionalLight();
      sun.position.set(x, 2, 3);
      sun.castShadow = true;
      this.#scene.add(sun);
    }
  }

  /** Returns one sentence for each fault. A material is compiled for a mesh and for instances with colours. */
  faults(samples: () => Iterable<Material | Object3D>): string[] {
    const faults: string[] = [];
    const previous = getConsoleFunction();
    setConsoleFunction((kind, ...words) => {
      if (kind !== "log") faults.push(shorten(words.join(" ")));
    });
    try {
      const texts = new Map<string, string>();
      for (const sample of samples()) {
        for (const thing of sample instanceof Object3D ? [sample] : meshesOf(sample))
          this.#compile(thing, texts, faults);
      }
    } catch (error) {
      faults.push((error as Error).message);
    } finally {
      setConsoleFunction(previous);
    }
    return [...new Set(faults)];
  }

  dispose(): void {
    this.#renderer.dispose();
    this.#renderer.forceContextLoss();
  }

  #compile(thing: Object3D, texts: Map<string, string>, faults: string[]): void {
    const materials = new Set<Material>();
    thing.traverse((part) => {
      for (const material of [(part as Mesh).material ?? []].flat()) materials.add(material);
    });
    for (const material of materials) watchKey(material, texts, faults);
    this.#scene.add(thing);
    try {
      this.#renderer.compile(this.#scene, new PerspectiveCamera());
    } finally {
      this.#scene.remove(thing);
    }
    // The renderer only looks for errors when a program is first used.
    for (const program of this.#renderer.info.programs as unknown as { getUniforms(): void }[]) program.getUniforms();
    for (const { name, units } of textureUnits(this.#renderer)) {
      if (units > 16) faults.push(`${name} needs ${units} texture units, many graphics cards have 16`);
    }
    for (const material of materials) material.dispose();
  }
}

/** Shortens a GLSL error to its message and the line that it means, without the shader around it. */
function shorten(message: string): string {
  const errors = Array.from(message.matchAll(/^ERROR: \d+:\d+: (.*)/gm), ([, error]) => error);
  const [, line] = /^> \d+: (.*)/m.exec(message) ?? [];
  return errors.length > 0 ? `${errors.join("; ")} in: ${line}` : message;
}

function meshesOf(material: Material): Mesh[] {
  const box = new BoxGeometry();
  const instances = new InstancedMesh(box, material, 1);
  instances.setColorAt(0, new Color());
  return [new Mesh(box, material), instances];
}

/**
 * Reports two different shaders with the same key: three.js would draw the second material with the program of the
 * first.
 */
function watchKey(material: Material, texts: Map<string, string>, faults: string[]): void {
  if (material instanceof ShaderMaterial) return;
  const compile = material.onBeforeCompile.bind(material);
  material.onBeforeCompile = (shader, renderer) => {
    compile(shader, renderer);
    const key = material.customProgramCacheKey();
    const text = material.type + shader.vertexShader + shader.fragmentShader;
    const known = texts.get(material.type + key) ?? text;
    if (known !== text) faults.push(`two different shaders have the key "${key}"`);
    texts.set(material.type + key, text);
  };
}

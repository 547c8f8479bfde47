import {
  type BufferGeometry,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  type IUniform,
  Mesh,
  ShaderMaterial,
  type ShaderMaterialParameters,
  UniformsLib,
  UniformsUtils,
} from "three";
import { clamp } from "../../../core/numbers";
import { unmirroredLayer } from "../../shaders/mirrors";
import { seededRandom } from "../../space/random";

export interface SeededMeshOptions<Inputs> extends Omit<ShaderMaterialParameters, "uniforms"> {
  name: string;
  most: number;
  seed: number;
  /** Shape of a single particle. */
  shape: BufferGeometry;
  uniforms: Inputs;
  renderOrder?: number;
  /** Further numbers of each particle, drawn after its seed. */
  extra?: { name: string; itemSize: number; draw: (random: () => number) => readonly number[] };
}

/** Many small things in one draw call. Their shader moves them all, by four numbers of their own in `aSeed`. */
export class SeededMesh<Inputs extends Record<string, IUniform>> {
  readonly mesh: Mesh<InstancedBufferGeometry, ShaderMaterial>;
  readonly most: number;

  constructor({ name, most, seed, shape, renderOrder = 0, extra, uniforms, ...material }: SeededMeshOptions<Inputs>) {
    this.most = Math.max(0, Math.trunc(most));
    const geometry = new InstancedBufferGeometry();
    geometry.setIndex(shape.index);
    geometry.setAttribute("position", shape.getAttribute("position"));
    const random = seededRandom(seed);
    const seeds = new Float32Array(4 * this.most);
    const extras = new Float32Array((extra?.itemSize ?? 0) * this.most);
    for (let i = 0; i < this.most; i++) {
      for (let k = 0; k < 4; k++) seeds[4 * i + k] = random();
      if (extra) extras.set(extra.draw(random), extra.itemSize * i);
    }
    geometry.setAttribute("aSeed", new InstancedBufferAttribute(seeds, 4));
    if (extra) geometry.setAttribute(extra.name, new InstancedBufferAttribute(extras, extra.itemSize));
    // Each material has its fog inputs to itself: the renderer writes them.
    this.mesh = new Mesh(
      geometry,
      new ShaderMaterial({
        ...material,
        uniforms: { ...(UniformsUtils.clone(UniformsLib.fog) as typeof UniformsLib.fog), ...uniforms },
      }),
    );
    this.mesh.name = `weather-${name}`;
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = renderOrder;
    this.mesh.layers.set(unmirroredLayer);
    this.draw(0);
  }

  get drawn(): number {
    return this.mesh.geometry.instanceCount;
  }

  /** Shows the first `shown` things, of which the last may be half there. */
  draw(shown: number): void {
    const count = Math.min(this.most, Math.ceil(shown));
    this.mesh.geometry.instanceCount = count;
    this.mesh.visible = count > 0;
  }

  /** Rounds a wanted number of things to one that the mesh can show. */
  possible(count: number): number {
    return clamp(Math.round(count), 0, this.most);
  }

  dispose(): void {
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
  }
}

/** Goes from one number towards another, by no more than a step. */
export const approach = (from: number, to: number, rise: number, fall: number): number =>
  to > from ? Math.min(to, from + rise) : Math.max(to, from - fall);

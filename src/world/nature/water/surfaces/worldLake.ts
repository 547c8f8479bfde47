import {
  BufferAttribute,
  type Color,
  type Group,
  Mesh,
  type MeshStandardMaterial,
  PlaneGeometry,
  type Texture,
  type Vector3,
} from "three";
import { Water } from "three/addons/objects/Water.js";
import type { Box } from "../../../records";

const marginM = 400;
const imagePx = 512;

export interface MirrorWaterOptions {
  normals: Texture;
  sunDir: Vector3;
  sunColor: Color;
  waterColor: Color;
}

/** Creates a square of water that renders its own reflections. */
export function createMirrorWater(sideM: number, { normals, sunDir, sunColor, waterColor }: MirrorWaterOptions): Water {
  const water = new Water(new PlaneGeometry(sideM, sideM), {
    textureWidth: imagePx,
    textureHeight: imagePx,
    waterNormals: normals,
    sunDirection: sunDir.clone(),
    sunColor,
    waterColor,
    distortionScale: 2.2,
    fog: true,
  });
  water.material.uniforms.size.value = 5.5;
  water.rotation.x = -Math.PI / 2;
  return water;
}

/**
 * The lake that fills a whole world: one square of water, which mirrors where machines can draw that and is plain
 * elsewhere.
 */
export class WorldLake {
  readonly #sideM: number;
  readonly #x: number;
  readonly #z: number;
  #mirror: Water | undefined;
  #simple: Mesh | undefined;

  constructor(
    private readonly group: Group,
    private readonly level: number,
    { minX, maxX, minZ, maxZ }: Box,
    private readonly plain: MeshStandardMaterial,
    private readonly look: Readonly<MirrorWaterOptions>,
  ) {
    this.#sideM = Math.max(maxX - minX, maxZ - minZ) + marginM;
    this.#x = (minX + maxX) / 2;
    this.#z = (minZ + maxZ) / 2;
  }

  show(isMirrored: boolean): void {
    if (isMirrored ? this.#mirror : this.#simple) return;
    this.dispose();
    if (isMirrored) this.group.add((this.#mirror = this.#placed(createMirrorWater(this.#sideM, this.look))));
    else this.group.add((this.#simple = this.#placed(plainPane(this.#sideM, this.plain))));
  }

  update(time: number): void {
    if (this.#mirror) this.#mirror.material.uniforms.time.value = 0.6 * time;
  }

  setSun(color: Color): void {
    this.look.sunColor.copy(color);
    if (this.#mirror) (this.#mirror.material.uniforms.sunColor.value as Color).copy(color);
  }

  dispose(): void {
    const { group } = this;
    if (this.#mirror) {
      const { material, geometry } = this.#mirror;
      group.remove(this.#mirror);
      (material.uniforms.mirrorSampler.value as Texture).renderTarget?.dispose();
      material.dispose();
      geometry.dispose();
    }
    if (this.#simple) {
      group.remove(this.#simple);
      this.#simple.geometry.dispose();
    }
    this.#mirror = this.#simple = undefined;
  }

  #placed<M extends Mesh>(mesh: M): M {
    mesh.position.set(this.#x, this.level, this.#z);
    return mesh;
  }
}

/** A pane of water that is deep everywhere. */
function plainPane(sideM: number, material: MeshStandardMaterial): Mesh {
  const pane = new PlaneGeometry(sideM, sideM).rotateX(-Math.PI / 2);
  pane.setAttribute("aShore", new BufferAttribute(new Float32Array(pane.attributes.position.count).fill(1000), 1));
  return Object.assign(new Mesh(pane, material), { receiveShadow: true });
}

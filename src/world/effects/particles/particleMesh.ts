import {
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  type Material,
  Mesh,
  PlaneGeometry,
} from "three";
import { mergeGeometries } from "three/addons/utils/BufferGeometryUtils.js";
import type { Disposer } from "../../../core/disposer";
import { unmirroredLayer } from "../../shaders/mirrors";
import type { ParticleBuffer } from "./particleBuffer";
import { particleMaterial, type ParticleLook, type ParticleMaterial } from "./particleMaterials";
import { releaseSoftDot, softDotTexture } from "./softDotTexture";

export type ParticleMesh = Mesh<InstancedBufferGeometry, Material>;

/** Makes a mesh that draws all particles of one look in one draw call. It is hidden at first. */
export function particleMesh(
  look: ParticleLook,
  sizeM: number,
  { pos, rgba, vel, form }: Pick<ParticleBuffer, "pos" | "rgba" | "vel" | "form">,
  owned: Disposer,
): { mesh: ParticleMesh } & Omit<ParticleMaterial, "material" | "exposure"> {
  const geometry = owned.own(new InstancedBufferGeometry());
  const shape = mergeGeometries(
    Array.from({ length: piecesOf(look, form.length / 2) }, (_, i) => new PlaneGeometry().translate(0, 0, i)),
  );
  geometry.setIndex(shape.index);
  for (const name of ["position", "uv"]) geometry.setAttribute(name, shape.getAttribute(name));
  const values = { aPlace: [pos, 3], color: [rgba, 4], aSpeed: [vel, 3], aForm: [form, 2] } as const;
  for (const [name, [list, itemSize]] of Object.entries(values))
    geometry.setAttribute(name, new InstancedBufferAttribute(list, itemSize).setUsage(DynamicDrawUsage));
  geometry.instanceCount = 0;
  const dot = softDotTexture();
  owned.defer(releaseSoftDot);
  const { material, exposure, ...inputs } = particleMaterial(look, sizeM, dot);
  const mesh = new Mesh(geometry, owned.own(material));
  mesh.name = `particles-${look}`;
  mesh.frustumCulled = false;
  mesh.visible = false;
  mesh.renderOrder = 2;
  mesh.receiveShadow = true;
  mesh.layers.set(unmirroredLayer);
  mesh.onBeforeRender = ({ toneMappingExposure }) => {
    exposure.value = toneMappingExposure;
  };
  return { mesh, ...inputs };
}

/**
 * Number of pieces in each particle. Paper and dust have several; of paper, the fewer particles there are, the more
 * pieces each has. Their `position.z` tells them apart.
 */
function piecesOf(look: ParticleLook, count: number): number {
  if (look === "dust") return 3;
  if (look !== "paper") return 1;
  return count < 300 ? 6 : count < 600 ? 4 : 3;
}

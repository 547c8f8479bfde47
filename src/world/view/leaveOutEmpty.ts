import type { InstancedMesh, Material, WebGLRenderer } from "three";

/**
 * Many kinds of plants have none that casts a shadow near the rider, and three.js prepares all of a draw call before it sees that. It does so once for each
 * material: its shader and its textures are then ready when the first plant comes near.
 */
export function leaveOutEmpty(renderer: WebGLRenderer): void {
  const prepared = new WeakSet<Material>();
  const draw = renderer.renderBufferDirect.bind(renderer);
  renderer.renderBufferDirect = (camera, scene, geometry, material, object, group) => {
    if ((object as Partial<InstancedMesh>).count === 0) {
      if (prepared.has(material)) return;
      prepared.add(material);
    }
    draw(camera, scene, geometry, material, object, group);
  };
}

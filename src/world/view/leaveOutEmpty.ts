import type { InstancedMesh, Material, WebGLRenderer } from "three";

/**
 * Skips draw calls of instanced meshes without instances. Many kinds of plants have none that casts a shadow near the
 * rider, and three.js prepares all of a draw call before it sees that. Each material is still prepared once, so that
 * its shader and textures are ready when the first plant comes near.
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

import type { Mesh, Object3D } from "three";

/** Calls back once, right after the first mesh below an object has been drawn. */
export function onFirstRender(root: Object3D, callback: () => void): void {
  const before = new Map<Mesh, Mesh["onAfterRender"]>();
  root.traverse((object) => {
    const mesh = object as Mesh;
    if (!mesh.isMesh) return;
    before.set(mesh, mesh.onAfterRender.bind(mesh));
    mesh.onAfterRender = (...drawn) => {
      for (const [one, hook] of before) one.onAfterRender = hook;
      mesh.onAfterRender(...drawn);
      callback();
    };
  });
}

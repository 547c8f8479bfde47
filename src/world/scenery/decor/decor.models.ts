import { Group, Mesh, MeshStandardMaterial } from "three";
import type { Model } from "../../../../tests/tools/models";
import { modelGeometry } from "../../files/models/modelGeometry";
import { loadWorldModel } from "../../files/models/worldModels";
import { applyPhotoTextures } from "../../terrain/surface/photoSurface";
import { modelSpec } from "../catalog/modelSpec";

/** Things from all families together: they must share one scale, one light and few colours. */
const scenes: Readonly<Record<string, readonly (readonly [name: string, x: number, z: number, turned?: number])[]>> = {
  village: [
    ["hs_fachwerk_giebel", -11, -5, 0.1],
    ["hs_fachwerk_traufe", 0, -6],
    ["hs_bauernhaus", 13, -5, -0.12],
    ["street_light", -5.5, 3],
    ["fence_a", 8, 3.5],
    ["fence_a", 10.4, 3.5],
    ["fence_a", 12.8, 3.5],
    ["stone_wall", -14, 3.6],
    ["stone_wall", -12.2, 3.6],
    ["stone_wall", -10.4, 3.6],
    ["bench_wood", -2.5, 0.8],
    ["pp_fan_clap_f", 3, 4.4],
    ["an_cow", 14, 6, 1.2],
    ["cow", 10.5, 7, 2],
    ["an_sheep", -8, 6.5, 1],
    ["sheep", -10, 7, 1.4],
  ],
};

export default Object.entries(scenes).map(([name, things]): Model => ({
  name: `decor-${name}`,
  theme: "hills",
  levels: ["high", "low"],
  async build({ photos }) {
    const material = new MeshStandardMaterial({ vertexColors: true, roughness: 0.82 });
    applyPhotoTextures(material, photos);
    const models = await Promise.all(things.map(([file]) => loadWorldModel(file)));
    const meshes = things.flatMap(([file, x, z, turned = 0], i) => {
      const model = models[i];
      if (!model) return [];
      const { h, len } = modelSpec(file) ?? {};
      const mesh = new Mesh(
        modelGeometry(model, {
          height: h ?? (len ? (len * model.size.y) / model.size.x : undefined),
          leaf: () => false,
        }),
        material,
      );
      mesh.position.set(x, 0, z);
      mesh.rotation.y = turned;
      mesh.castShadow = mesh.receiveShadow = true;
      return [mesh];
    });
    return {
      group: new Group().add(...meshes),
      dispose() {
        for (const thing of [material, ...meshes.map(({ geometry }) => geometry)]) thing.dispose();
      },
    };
  },
}));

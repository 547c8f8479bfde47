import {
  BoxGeometry,
  BufferGeometry,
  CylinderGeometry,
  Group,
  InstancedMesh,
  Matrix4,
  MeshStandardMaterial,
} from "three";
import type { Model } from "../../../../tests/tools/models";
import { joinGeometries } from "../../mesh/joinGeometries";
import { createLamps } from "./createLamps";

/** Plain posts, for the light alone. */
const posts: Record<string, () => BufferGeometry> = {
  lantern_post: () => new CylinderGeometry(0.05, 0.08, 4.2, 8).translate(0, 2.1, 0),
  street_light: () =>
    joinGeometries([
      new CylinderGeometry(0.06, 0.09, 6.5, 8).translate(0, 3.25, 0),
      new BoxGeometry(0.14, 0.08, 1.6).translate(0, 6.5, 0.8),
    ])!,
};

export default [
  {
    name: "street-lamps",
    *build({ groundAt, lampGlow }) {
      const kit = createLamps({ groundAt });
      kit.setGlow(lampGlow.value);
      const material = new MeshStandardMaterial({ color: 0x3a3f44, roughness: 0.6 });
      const meshes = Object.entries(posts).map(([name, shape], i) => {
        const mesh = Object.assign(new InstancedMesh(shape(), material, 1), { name, castShadow: true });
        mesh.setMatrixAt(0, new Matrix4().setPosition(16 * i - 8, 0, 0));
        return mesh;
      });
      const group = new Group().add(...meshes);
      const light = (yield* kit.ofGroup(group))!;
      light.group.visible = lampGlow.value > 0.01;
      light.group.traverse(({ layers }) => layers.enable(0));
      group.add(light.group);
      return {
        group,
        dispose() {
          for (const thing of [light, kit, material, ...meshes, ...meshes.map(({ geometry }) => geometry)])
            thing.dispose();
        },
      };
    },
  },
] satisfies Model[];

import { BoxGeometry, Group, InstancedMesh, Matrix4, Mesh, type MeshStandardMaterial } from "three";
import type { Steps } from "../../core/steps";
import type { SectionPiece } from "../landscape/buildSite";
import type { WorldLayout } from "../records";
import type { RoadKit } from "./roadKit";
import { routeSurfaces } from "./surfaces";

/**
 * Makes invisible meshes, so that their shaders are compiled while the world loads: no frame waits when the first wall,
 * bridge, tunnel or paved street comes along.
 */
export function* roadSamples(
  { def, route, links }: Pick<WorldLayout, "def" | "route" | "links">,
  kit: RoadKit,
): Steps<SectionPiece> {
  const surfaces = routeSurfaces(def, route.length);
  const has = (wanted: string) => surfaces.some(({ kind }) => kind === wanted);
  const hasTunnels = route.tunnels.length > 0;
  const single: MeshStandardMaterial[] = [kit.metal, kit.stoneMat, kit.woodMat, kit.concrete, kit.gravel];
  if (hasTunnels) single.push(kit.tunnelInner);
  if (links.length > 0) single.push(kit.linkAsphalt);
  if (has("gravel")) single.push(kit.gravelRoad);
  if (has("cobble")) single.push((yield* kit.city()).cobble);
  const many = [kit.postMetal, kit.postWood, kit.vcol, kit.reflect, ...(hasTunnels ? [kit.lampMat] : [])];

  const box = new BoxGeometry();
  const group = Object.assign(new Group(), { name: "road-sample", visible: false });
  for (const material of single) group.add(new Mesh(box, material));
  const crowds = many.map((material) => new InstancedMesh(box, material, 1));
  for (const crowd of crowds) crowd.setMatrixAt(0, new Matrix4());
  group.add(...crowds);
  for (const mesh of group.children) mesh.castShadow = mesh.receiveShadow = true;
  return {
    group,
    dispose() {
      box.dispose();
      for (const crowd of crowds) crowd.dispose();
    },
  };
}

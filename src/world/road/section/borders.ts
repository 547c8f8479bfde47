import { Color, Matrix4, Vector3 } from "three";
import { lerp, smoothStep } from "../../../core/easing";
import type { Steps } from "../../../core/steps";
import type { Triple } from "../../mesh/polygons";
import type { RoutePoint } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { hash3 } from "../../space/random";
import type { RoadKit } from "../roadKit";
import { extrudeAlongRoute } from "./extrude";
import { addSnowCap } from "./packedSnow";
import { fenceRails, fieldWall, onSide, villageWall } from "./profiles";
import type { RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { postHalfM, postRiseM, stoneWall } from "./stoneWall";
import type { Border } from "./walls";

export function addVillageWall(
  section: RoadSection,
  kit: RoadKit,
  meshes: SectionMeshes,
  { a, b, side }: Border,
): void {
  const { route, start } = section;
  meshes.add(
    stoneWall(route, a, b, onSide(villageWall, side), start, { ends: [true, true], top: wallTop(section) }),
    kit.stoneMat,
  );
  if (section.world.theme.ground.snowLine >= 0) return;
  const [[inner], [, highM], [outer]] = villageWall;
  const [lat, halfM] = [(inner + outer) / 2, (outer - inner) / 2];
  addSnowCap(section, kit, meshes, { a, b, side, lat, halfM, highM });
  for (const post of [a, b])
    addSnowCap(section, kit, meshes, {
      a: post - postHalfM - 0.09,
      b: post + postHalfM + 0.09,
      side,
      lat,
      halfM: postHalfM,
      highM: highM + postRiseM,
      isAlone: true,
    });
}

/**
 * Returns how the top of a wall changes colour: by snow in winter, and by moss where it is damp. Not every stone has
 * moss: seen from the road, a whole row of it would pass for the lawn behind.
 */
function wallTop({
  world: {
    theme: { id, ground },
  },
}: RoadSection): (growth: number) => Triple {
  if (ground.snowLine < 0) return () => [0.9, 1, 1.2];
  if (id === "canyon" || id === "coast") return () => [0.12, 0.1, 0.06];
  return (growth) => {
    const mossy = 0.75 * smoothStep(0.55, 1, growth);
    return [lerp(0.1, -0.35, mossy), lerp(0.09, -0.2, mossy), lerp(0.1, -0.55, mossy)];
  };
}

/** Adds a field's wall in pieces of up to 100 m: it may be as long as the section, and no frame should wait for it. */
export function* addFieldWall(
  section: RoadSection,
  kit: RoadKit,
  meshes: SectionMeshes,
  { a, b, side }: Border,
): Steps {
  const {
    route,
    start,
    world: { grid },
  } = section;
  const pieces = Math.ceil((b - a) / 100);
  for (let k = 0; k < pieces; k++) {
    const [from, to] = [k, k + 1].map((end) => a + ((b - a) * end) / pieces);
    meshes.add(
      stoneWall(route, from, to, onSide(fieldWall, side), start, {
        ground: (x, z) => grid.heightAt(x, z),
        ends: [k === 0, k === pieces - 1],
        top: wallTop(section),
      }),
      kit.stoneMat,
    );
    yield;
  }
}

/**
 * Adds the two rails of a fence, and returns the places of its posts: all fences of a section share one mesh for them.
 */
export function addFence(
  { route, start, world: { grid } }: RoadSection,
  kit: RoadKit,
  meshes: SectionMeshes,
  { a, b, side, lat }: Border,
): Matrix4[] {
  const ground = (x: number, z: number) => grid.heightAt(x, z);
  for (const rail of fenceRails(lat)) {
    // Rails cast no shadow: shadow maps are too coarse for them, and showed dashes in the grass that crawled as one
    // rode.
    meshes.add(
      extrudeAlongRoute(route, a, b, onSide(rail, side), { step: 3, vScale: 3, uMeters: 1, ground }, start),
      kit.woodMat,
      false,
    );
  }
  const posts: Matrix4[] = [];
  for (let d = a; d <= b; d += 3) {
    const post = besideRoute(route, d, side * lat);
    const place = postMatrix(post, ground(post.x, post.z) - 0.3);
    posts.push(place.premultiply(new Matrix4().makeTranslation(-start.x, 0, -start.z)));
  }
  return posts;
}

/** No two posts stand alike: each is turned, leans a little and has its own height. */
function postMatrix({ x, z, dirX, dirZ }: RoutePoint, y: number): Matrix4 {
  const own = hash3(Math.floor(7 * x), Math.floor(7 * z), 917);
  const lean = (hash3(Math.floor(7 * x), Math.floor(7 * z), 918) - 0.5) * 0.1;
  const axis = new Vector3(Math.cos(40 * own), 0, Math.sin(40 * own));
  return new Matrix4()
    .makeTranslation(x, y, z)
    .multiply(new Matrix4().makeRotationAxis(axis, lean))
    .multiply(new Matrix4().makeRotationY(Math.atan2(dirX, dirZ) + 2 * Math.PI * own))
    .scale(new Vector3(1, 0.94 + 0.12 * own, 1));
}

export function addFencePosts(
  {
    world: {
      def: { seed },
    },
  }: RoadSection,
  kit: RoadKit,
  meshes: SectionMeshes,
  posts: readonly Matrix4[],
): void {
  const mesh = meshes.addMany(kit.fencePost, kit.postWood, posts);
  if (mesh) mesh.customDepthMaterial = kit.postShadow;
  const colour = new Color();
  for (let i = 0; i < posts.length; i++) {
    const grey = 0.82 + 0.36 * hash3(i, 5, seed + 919);
    const warm = hash3(i, 3, seed + 919);
    mesh?.setColorAt(i, colour.setRGB(grey, grey * (0.97 + 0.06 * warm), grey * (0.95 + 0.12 * warm)));
  }
}

import {
  type BufferGeometry,
  Color,
  Euler,
  type EulerOrder,
  Group,
  InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  type Object3D,
  Quaternion,
  Vector3,
} from "three";
import type { Steps } from "../../../core/steps";
import { forInstances } from "../materials/forInstances";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import type { CityExtrasContext } from "../records";
import { cityRowAt } from "../sites/cityRowAt";
import type { CityEggSite } from "../sites/eggs";
import { plazaHeightAt } from "../sites/plaza";
import { pavementM } from "../street/streetLifeContext";

/** Builds one little scene, whose z axis points at the road. */
export type BuildCityEgg = (site: CityEggSite, ctx: CityExtrasContext) => Steps;

/** Altitude of the ground below a scene. Before houses, it is that of their pavement. */
export function eggGround(
  { w: { def, route }, w, heightAt }: Pick<CityExtrasContext, "w" | "heightAt">,
  { x, z, d, lat, alt }: CityEggSite,
): number {
  const row = cityRowAt(def.city?.rows ?? [], d / route.length, lat < 0 ? -1 : 1);
  const isBeforeHouses = row !== undefined && Math.abs(lat) < row.front;
  return plazaHeightAt(w, x, z) ?? (isBeforeHouses ? alt + pavementM : heightAt(x, z));
}

/** Distance in metres up to which a scene is shown: small ones disappear earlier. */
const shownM = (r: number): number => Math.max(150, 30 * r);

export function eggGroup(site: CityEggSite, ctx: CityExtrasContext, height = eggGround(ctx, site)): Group {
  const {
    group,
    movers,
    kit: { cam },
  } = ctx;
  const scene = Object.assign(new Group(), { name: `city-ei-${site.kind}` });
  scene.position.set(site.x, height, site.z);
  scene.rotation.y = site.yaw;
  scene.userData.sight = null;
  group.add(scene);
  const farM = shownM(site.r);
  movers.push({
    update() {
      scene.visible = (cam.x - site.x) ** 2 + (cam.z - site.z) ** 2 < farM * farM;
    },
  });
  return scene;
}

export function ownedMaterial<Made extends Material>({ disposables }: CityExtrasContext, material: Made): Made {
  disposables.push(material);
  return material;
}

/** Adds a mesh of a shape, or of what a function adds to a builder. */
export function eggMesh(
  ctx: CityExtrasContext,
  parent: Object3D,
  shape: BufferGeometry | ((to: ColorMeshBuilder) => void),
  material: Material,
  name: string,
  castShadow = false,
): Mesh {
  const geometry = typeof shape === "function" ? shapeOf(shape, ctx.kit.isPlain) : shape;
  ctx.disposables.push(geometry);
  const mesh = Object.assign(new Mesh(geometry, material), { name, castShadow, receiveShadow: true });
  parent.add(mesh);
  return mesh;
}

const uncoloured = new Color();

/**
 * Adds `count` instances of one shape, which the scene's mover puts in their places. three.js doesn't check whether
 * they are in the picture: it computes the bounds of instances only once, and these move.
 */
export function eggInstances(
  ctx: CityExtrasContext,
  parent: Object3D,
  geometry: BufferGeometry,
  material: Material,
  name: string,
  count: number,
): InstancedMesh {
  const mesh = Object.assign(new InstancedMesh(geometry, forInstances(material), count), {
    name,
    receiveShadow: true,
    frustumCulled: false,
  });
  // Without colours they would need another shader than all others of that material.
  mesh.setColorAt(0, uncoloured);
  ctx.disposables.push(mesh);
  parent.add(mesh);
  return mesh;
}

/** Puts instances in their places, for a scene's mover: set `place` and `angles`, then `put` one of them there. */
export function instancePose(order: EulerOrder = "XYZ", scale = 1) {
  const [matrix, place, turn, angles, size] = [
    new Matrix4(),
    new Vector3(),
    new Quaternion(),
    new Euler(0, 0, 0, order),
    new Vector3(scale, scale, scale),
  ];
  const put = (mesh: InstancedMesh, i: number) =>
    mesh.setMatrixAt(i, matrix.compose(place, turn.setFromEuler(angles), size));
  return { place, angles, put };
}

export function shapeOf(add: (to: ColorMeshBuilder) => void, isPlain = false): BufferGeometry {
  const to = new ColorMeshBuilder(isPlain);
  add(to);
  return to.toGeometry(false);
}

export interface EggCamera {
  lx: number;
  lz: number;
  dist: number;
}

/** Where the camera stands in the scene's own frame, and how far away it is. */
export function cameraInEgg(
  { kit: { cam } }: CityExtrasContext,
  { x, z, yaw }: CityEggSite,
  out: EggCamera,
): EggCamera {
  const [cx, cz] = [cam.x - x, cam.z - z];
  const [cos, sin] = [Math.cos(yaw), Math.sin(yaw)];
  out.lx = cx * cos - cz * sin;
  out.lz = cx * sin + cz * cos;
  out.dist = Math.sqrt(cx * cx + cz * cz);
  return out;
}

/** Moves a scene only while somebody is near enough to see it. */
export function addEggMover(
  ctx: CityExtrasContext,
  site: CityEggSite,
  nearM: number,
  move: (timeS: number, camera: Readonly<EggCamera>) => void,
): void {
  const camera: EggCamera = { lx: 0, lz: 0, dist: 0 };
  ctx.movers.push({
    update(timeS) {
      cameraInEgg(ctx, site, camera);
      if (camera.dist <= nearM) move(timeS, camera);
    },
  });
}

/**
 * Random numbers from 0 to 1. The scenes were designed with this simple generator: another one would move everything in
 * them.
 */
export function lcgRandom(seed: number): () => number {
  let state = seed >>> 0 || 1;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}

export const isChimeMinute = (date = new Date()): boolean => date.getMinutes() === 0 && date.getSeconds() < 40;

export function isChristmasSeason(date = new Date()): boolean {
  const [month, day] = [date.getMonth() + 1, date.getDate()];
  return (month === 11 && day >= 20) || (month === 12 && day <= 23);
}

export const eggColors = {
  red: 0xc8202a,
  white: 0xf2efe8,
  wood: 0x8a5a32,
  brass: 0xd6a842,
  gold: 0xe8c22a,
  blue: 0x2f7fd0,
  green: 0x3aa055,
  pink: 0xe0559a,
} as const;

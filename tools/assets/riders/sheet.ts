import { type Group, Mesh, MeshStandardMaterial, type Object3D, PerspectiveCamera, type SkinnedMesh, type Texture, TextureLoader, Vector3 } from "three";
import { MeshoptDecoder } from "three/addons/libs/meshopt_decoder.module.js";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { StepRunner } from "../../../src/core/steps";
import { assetUrl } from "../../../src/world/files/assetUrl";
import { buildProceduralBike } from "../../../src/world/riders/bikes/road/buildProceduralBike";
import { roadBike } from "../../../src/world/riders/figure/roadBike";
import { clear, daylight, photograph } from "../look/studio";
import { addTile, type Sheet } from "../look/tiles";
import { dressed } from "./look/kitPaint";
import { rideAway } from "./look/ridingPose";

const files = new GLTFLoader().setMeshoptDecoder(MeshoptDecoder);
const load = async (name: string): Promise<Group> => (await files.loadAsync(assetUrl(`models/${name}.glb`))).scene;

/** Dressed riders on the road: from behind as in a ride, from the side and the front; each skin and helmet from close by. */
export const sheet: Sheet = async (shown) => {
  const names = shown.map((file) => file.replace(/^.*\/|\.\w+$/g, ""));
  for (const name of names.filter((file) => file.startsWith("rider_mh_"))) {
    const [scale, rider] = [name.endsWith("w") ? 0.95 : 1, await load(name)];
    for (const [mesh, distance] of [["Fahrer", 1], ["Fahrer_schlicht", 1.5], ["Fahrer_fern", 4]] as const) {
      const figure = mesh === "Fahrer" ? rider : await load(name);
      const triangles = wear(figure, mesh, scale);
      await putOnHelmet(figure, mesh === "Fahrer" ? "helmet_road" : "helmet_road_lod1", scale);
      rideAway(figure, roadBike.fit, 0.7);
      const views = mesh === "Fahrer" ? [[0.5, 1.7, -4], [3, 1.2, 0.2], [0.8, 1.4, 3]] : [[-2, 1.5, -2.5]];
      for (const at of views) look(`${name}, ${mesh}: ${triangles} triangles`, [figure, bike()], new Vector3(...at).multiplyScalar(distance), new Vector3(0, 0.9, 0), 1.95);
    }
  }
  for (const name of names.filter((file) => /^(helmet|rider_haut|rider_mh)/.test(file))) {
    const figure = await load(/_w(_|$)/.test(name) ? "rider_mh_w" : "rider_mh_m");
    const scale = /_w(_|$)/.test(name) ? 0.95 : 1;
    wear(figure, "Fahrer", scale, name.startsWith("rider_haut") ? await new TextureLoader().loadAsync(assetUrl(`models/${name}.jpg`)) : undefined);
    if (name.startsWith("helmet")) await putOnHelmet(figure, name, scale);
    for (const x of name.startsWith("helmet") ? [0.8, -0.8] : [0.35]) look(name, [figure], new Vector3(x, 1.75 * scale, x < 0 ? -1 : 1.1), new Vector3(0, 1.68 * scale, 0), 0.36, 280);
  }
};

/** Shows one of the meshes in a kit; gives its triangles. */
function wear(figure: Object3D, mesh: string, scale: number, skin?: Texture): number {
  let triangles = 0;
  figure.traverse((object) => {
    if (!(object as SkinnedMesh).isSkinnedMesh) return;
    const body = object as SkinnedMesh<SkinnedMesh["geometry"], MeshStandardMaterial>;
    body.visible = body.name === mesh;
    if (!body.visible) return;
    triangles = body.geometry.index!.count / 3;
    const { map } = body.material;
    if (skin && map) Object.assign(skin, { flipY: map.flipY, colorSpace: map.colorSpace });
    body.material = dressed(new MeshStandardMaterial({ map: skin ?? map, roughness: 0.72 }), { scale });
    body.castShadow = body.receiveShadow = true;
    body.frustumCulled = false;
  });
  if (triangles === 0) throw new Error(`There is no mesh ${mesh}.`);
  return triangles;
}

async function putOnHelmet(figure: Object3D, name: string, scale: number): Promise<void> {
  const helmet = await load(name);
  helmet.traverse((part) => { part.castShadow = true; });
  figure.updateMatrixWorld(true);
  const head = figure.getObjectByName("Head")!;
  helmet.scale.set(scale, scale, scale);
  helmet.position.set(0, 1.705, -0.006).multiplyScalar(scale);
  head.add(helmet.translateY(-head.getWorldPosition(new Vector3()).y).translateZ(-head.getWorldPosition(new Vector3()).z));
}

function bike(): Object3D {
  const runner = new StepRunner(buildProceduralBike({ color: 0x1f6fd0, accent: 0xff7a3d, saddleHeight: 0.725, detail: "medium" }));
  runner.runUntil(Infinity);
  const { root } = runner.result!;
  root.traverse((part) => { part.castShadow = part instanceof Mesh; });
  return root;
}

function look(caption: string, things: readonly Object3D[], from: Vector3, at: Vector3, heightM: number, sizePx = 500): void {
  const camera = new PerspectiveCamera(2 * Math.atan(heightM / 2 / from.distanceTo(at)) * 180 / Math.PI, 1, 0.05, 500);
  camera.position.copy(from);
  camera.lookAt(at);
  const scene = daylight(3, ...things);
  addTile(caption, photograph(scene, camera, sizePx, sizePx));
  scene.remove(...things);
  clear(scene);
}

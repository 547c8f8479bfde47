import { type Group, MeshStandardMaterial, type Object3D, PerspectiveCamera, TextureLoader, Vector3 } from "three";
import { MeshoptDecoder } from "three/addons/libs/meshopt_decoder.module.js";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { assetUrl } from "../../../src/world/files/assetUrl";
import { BikeBuildCache } from "../../../src/world/riders/bikes/cache/bikeBuildCache";
import { loadRiderModels } from "../../../src/world/riders/body/loadRiderModels";
import type { RiderBodyModel } from "../../../src/world/riders/body/riderBodyModel";
import { RiderAvatar } from "../../../src/world/riders/avatar/riderAvatar";
import { stillPose } from "../../../src/world/riders/avatar/stillPose";
import { botLooks } from "../../../src/world/riders/looks";
import { RiderRig } from "../../../src/world/riders/rig/riderRig";
import { clear, daylight, photograph } from "../look/studio";
import { addTile, type Sheet } from "../look/tiles";

const files = new GLTFLoader().setMeshoptDecoder(MeshoptDecoder);
const load = async (name: string): Promise<Group> => (await files.loadAsync(assetUrl(`models/${name}.glb`))).scene;

/**
 * Riders on the road: from behind as in a ride, from the side, the front and afar; each skin and helmet from close by.
 */
export const sheet: Sheet = async (shown) => {
  const bodies = await loadRiderModels();
  if (!bodies) throw new Error("There are no bodies.");
  const real = { bodies, bikes: new BikeBuildCache() };
  for (const file of shown) {
    const name = file.replace(/^.*\/|\.\w+$/g, "");
    const isWoman = /_w(_|$)/.test(name);
    const model = isWoman ? bodies.female! : bodies;
    if (name.startsWith("rider_mh_")) {
      const rider = new RiderAvatar(botLooks[isWoman ? 2 : 1], { label: isWoman ? "Lena" : "Jonas" }, real);
      while (real.bikes.pump(100));
      for (const [level, views] of [
        [
          "medium",
          [
            [0.5, 1.7, -4],
            [3, 1.2, 0.2],
            [0.8, 1.4, 3],
          ],
        ],
        ["far", [[-8, 4, -10]]],
      ] as const) {
        rider.setBikeLevel(level);
        rider.update({ ...stillPose(), cadenceRpm: 80, crankRad: 0.7 }, 0.1);
        for (const at of views) look(`${name}, ${level}`, rider.root, new Vector3(...at), new Vector3(0, 0.9, 0), 1.95);
      }
      rider.dispose();
    }
    const figure = await head(model, name);
    for (const x of name.startsWith("helmet") ? [0.8, -0.8] : [0.35]) {
      look(
        name,
        figure,
        new Vector3(x, model.frame.head.y + 0.05, x < 0 ? -1 : 1.1),
        model.frame.head.clone().setZ(0),
        0.36,
        280,
      );
    }
  }
};

/** Somebody who stands still, with the skin or the helmet of that file. */
async function head(model: RiderBodyModel, name: string): Promise<Object3D> {
  const material = new MeshStandardMaterial({ map: model.material.map, roughness: 0.72 });
  if (name.startsWith("rider_haut")) {
    material.map = await new TextureLoader().loadAsync(assetUrl(`models/${name}.jpg`));
    Object.assign(material.map, { flipY: false, colorSpace: model.material.map?.colorSpace });
  }
  const { object } = new RiderRig(model, { material, isFine: true });
  if (name.startsWith("helmet")) {
    const helmet = await load(name);
    helmet.position.copy(model.frame.head);
    object.add(helmet);
  }
  return object;
}

function look(caption: string, thing: Object3D, from: Vector3, at: Vector3, heightM: number, sizePx = 500): void {
  const camera = new PerspectiveCamera(
    (2 * Math.atan(heightM / 2 / from.distanceTo(at)) * 180) / Math.PI,
    1,
    0.05,
    500,
  );
  camera.position.copy(from);
  camera.lookAt(at);
  const scene = daylight(3, thing);
  addTile(caption, photograph(scene, camera, sizePx, sizePx));
  // Taken out before the scene is cleared, since bodies and bikes are shared.
  scene.remove(thing);
  clear(scene);
}

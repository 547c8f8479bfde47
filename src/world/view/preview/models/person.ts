import { AnimationMixer, Box3, type Object3D } from "three";
import { loadModelFile } from "../../../files/models/modelFile";

/** Somebody of 1.8 m who stands there, without a shadow that would fall on things. */
export async function loadPerson(): Promise<Object3D> {
  const { scene, animations } = await loadModelFile("hu_man_jacket");
  const idle = animations.find(({ name }) => /idle/i.test(name)) ?? animations[0];
  const mixer = new AnimationMixer(scene);
  mixer.clipAction(idle).play();
  mixer.update(0);
  scene.updateMatrixWorld(true);
  const { min, max } = new Box3().setFromObject(scene, true);
  scene.scale.multiplyScalar(1.8 / (max.y - min.y));
  return scene;
}

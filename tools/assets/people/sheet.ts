import { AnimationMixer, GridHelper, type Mesh, type Object3D, PerspectiveCamera } from "three";
import { MeshoptDecoder } from "three/addons/libs/meshopt_decoder.module.js";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { assetUrl } from "../../../src/world/files/assetUrl";
import { daylight, photograph } from "../look/studio";
import { addTile, type Sheet } from "../look/tiles";

const files = new GLTFLoader().setMeshoptDecoder(MeshoptDecoder);
const clips = [
  ["Idle", 1],
  ["Walk", 4],
  ["Run", 4],
  ["Clap", 1],
  ["Wave", 1],
  ["Sit", 1],
] as const;

/** Shows everybody in all that they do, over a grid of metres; the last figure is the simple form. */
export const sheet: Sheet = async (shown) => {
  for (const file of shown) {
    const name = file.replace(/^.*\/|\.\w+$/g, "");
    const moments = [
      ...clips.flatMap(([clip, count]) =>
        Array.from({ length: count }, (_, i) => ({ clip, share: i / count / 2, isLow: false })),
      ),
      { clip: "Idle", share: 0, isLow: true },
    ];
    const figures = await Promise.all(
      moments.map(async ({ clip, share, isLow }, i) => {
        const { scene, animations } = await files.loadAsync(assetUrl(`models/${name}.glb`));
        const moves = animations.find((animation) => animation.name === clip)!;
        const mixer = new AnimationMixer(scene);
        mixer.clipAction(moves).play();
        mixer.setTime(moves.duration * share);
        scene.position.x = i - (moments.length - 1) / 2;
        scene.rotation.y = clip === "Walk" || clip === "Run" ? 1.2 : 0.4;
        scene.traverse((part) => {
          part.frustumCulled = false;
          part.castShadow = (part as Mesh).isMesh;
          if ((part as Mesh).isMesh) part.visible = isBelowLow(part) === isLow;
        });
        return scene;
      }),
    );
    const grid = new GridHelper(20, 20, 0x445533, 0x667755).translateY(0.004);
    const camera = new PerspectiveCamera(11, 1500 / 290, 0.1, 100);
    camera.position.set(0, 1.5, 12.5);
    camera.lookAt(0, 0.98, 0);
    addTile(name, photograph(daylight(8, grid, ...figures), camera, 1500, 290));
  }
};

function isBelowLow(part: Object3D): boolean {
  return part.name.endsWith("_low") || (part.parent !== null && isBelowLow(part.parent));
}

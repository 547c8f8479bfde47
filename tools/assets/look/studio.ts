import {
  type Camera,
  CapsuleGeometry,
  Color,
  DirectionalLight,
  Group,
  HemisphereLight,
  Mesh,
  MeshStandardMaterial,
  NoToneMapping,
  type Object3D,
  PlaneGeometry,
  Scene,
  SphereGeometry,
  type ToneMapping,
  WebGLRenderer,
} from "three";

/** Vertical field of view of a ride, and the height of its picture. */
export const ride = { fovDegrees: 55, heightPx: 1080 };

const renderer = new WebGLRenderer({ antialias: true });
renderer.shadowMap.enabled = true;

/** Renders a scene into a canvas of its own: the renderer's canvas is used again for the next picture. */
export function photograph(
  scene: Scene,
  camera: Camera,
  width: number,
  height: number,
  toneMapping: ToneMapping = NoToneMapping,
): HTMLCanvasElement {
  renderer.toneMapping = toneMapping;
  renderer.setSize(width, height, false);
  renderer.render(scene, camera);
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  canvas.getContext("2d")!.drawImage(renderer.domElement, 0, 0);
  return canvas;
}

/** Afternoon light on a meadow; `reachM` is how far shadows are drawn. */
export function daylight(reachM: number, ...things: readonly Object3D[]): Scene {
  const scene = new Scene();
  scene.background = new Color(0xb9cde0);
  const sun = new DirectionalLight(0xfff0d8, 3);
  sun.position.set(0.6 * reachM, reachM, 0.7 * reachM);
  sun.castShadow = true;
  sun.shadow.mapSize.set(2048, 2048);
  sun.shadow.normalBias = reachM / 1000;
  Object.assign(sun.shadow.camera, { left: -reachM, right: reachM, top: reachM, bottom: -reachM, far: 4 * reachM });
  const ground = new Mesh(
    new PlaneGeometry(60 * reachM, 60 * reachM).rotateX(-Math.PI / 2),
    new MeshStandardMaterial({ color: 0x78894e, roughness: 1 }),
  );
  ground.receiveShadow = true;
  scene.add(sun, new HemisphereLight(0xcfe2ff, 0x6b6a4a, 1.3), ground, ...things);
  return scene;
}

/** Somebody of 1.8 m, to compare sizes with. */
export function passerBy(): Group {
  const paint = new MeshStandardMaterial({ color: 0xc2562d, roughness: 1 });
  const body = new Mesh(new CapsuleGeometry(0.2, 1.14), paint);
  body.position.y = 0.77;
  const head = new Mesh(new SphereGeometry(0.13), paint);
  head.position.y = 1.67;
  body.castShadow = head.castShadow = true;
  return new Group().add(body, head);
}

/** Frees what a scene was made of. */
export function clear(scene: Scene): void {
  scene.traverse((object) => {
    if (!(object instanceof Mesh)) return;
    (object as Mesh).geometry.dispose();
    for (const material of [(object as Mesh).material].flat()) material.dispose();
  });
}

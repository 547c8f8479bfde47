// Draws a road through a plain under the sky, lit as a ride's world is. Beside it stands what colours are judged by:
// snow, grass, plaster, red rock, grey and black.
import {
  BoxGeometry,
  CircleGeometry,
  Color,
  ConeGeometry,
  CustomToneMapping,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshStandardMaterial,
  PCFShadowMap,
  PerspectiveCamera,
  PMREMGenerator,
  Scene,
  SphereGeometry,
  Vector3,
  type WebGLRenderer,
} from "three";
import { EffectComposer } from "three/addons/postprocessing/EffectComposer.js";
import { OutputPass } from "three/addons/postprocessing/OutputPass.js";
import { RenderPass } from "three/addons/postprocessing/RenderPass.js";
import { Disposer } from "../../../core/disposer";
import type { WorldTime, WorldWeather } from "../../../core/settings";
import { loadEnvMap } from "../../files/assets";
import type { QualityLevel } from "../../quality/tiers";
import type { ThemePreset } from "../../records";
import { seededRandom } from "../../space/random";
import { addVignette } from "../air/vignette";
import { hazeGlow } from "../air/worldTexts";
import { buildBackdrop } from "../backdrop/buildBackdrop";
import { SceneLight } from "../light/sceneLight";
import { photoLight, skyScale } from "../light/themeLight";
import { createSky, themeSkies } from "../sky/createSky";
import { loadSkyPhoto } from "../sky/skyPhoto";
import { createWeather } from "../weather/createWeather";
import { directionFromAngles } from "../weather/directionFromAngles";

type Triple = readonly [number, number, number];

export interface View {
  theme: ThemePreset;
  time: WorldTime;
  weather: WorldWeather;
  quality: QualityLevel;
  /** Degrees from the direction of the light, and up. */
  turn: number;
  pitch: number;
  fov: number;
  city: boolean;
  computed: boolean;
  /** Whether it is drawn through post-processing passes, as on better graphics cards. */
  post: boolean;
  heightM: number;
}

/** Draws one frame and frees everything again. */
export async function drawPlain(renderer: WebGLRenderer, view: View): Promise<void> {
  const { theme, quality } = view;
  const { hdri } = theme.atmosphere;
  const owned = new Disposer();
  const scene = new Scene();
  renderer.toneMapping = CustomToneMapping;
  renderer.shadowMap.enabled = true;
  renderer.shadowMap.type = PCFShadowMap;

  const light = new SceneLight(renderer, scene, theme);
  const { sun, sunDir } = light;
  owned.own(sun);
  const sky = view.computed ? undefined : await loadEnvMap(hdri);
  const generator = owned.own(new PMREMGenerator(renderer));
  if (sky) {
    light.useOwn(photoLight(theme, sky));
    const photo = await loadSkyPhoto(hdri, quality === 2, 1);
    if (photo) {
      owned.defer(photo.dispose);
      light.showSky(photo.mesh, photo.intensity);
    } else {
      light.showBackground(sky.background, skyScale(sky.horizon));
    }
    scene.environment = owned.own(generator.fromEquirectangular(sky.texture)).texture;
  } else {
    const [computed, copy] = [1, 2].map(() => createSky(themeSkies[theme.id], sunDir));
    for (const { geometry, material } of [computed, copy]) {
      material.uniforms.uSkyScale.value = 0.6;
      owned.own(geometry);
      owned.own(material);
    }
    light.showSky(computed, computed.material.uniforms.uSkyScale);
    copy.scale.setScalar(1000);
    scene.environment = owned.own(generator.fromScene(new Scene().add(copy) as Scene, 0, 0.1, 2000)).texture;
  }

  const weather = createWeather(scene, {
    theme,
    baseY: 0,
    quality,
    city: view.city,
    time: view.time,
    weather: view.weather,
    seed: 7,
  });
  owned.own(weather);
  weather.bindLighting(light);

  const mountains = buildBackdrop(
    theme,
    0,
    scene.fog!.color as Color,
    quality === 0 ? 0 : 1,
    sunDir,
    hazeGlow(weather.lighting),
  );
  owned.defer(() => {
    mountains.geometry.dispose();
    (mountains.material as MeshStandardMaterial).dispose();
  });
  scene.add(mountains);
  const heading = (Math.atan2(sunDir.x, sunDir.z) * 180) / Math.PI + view.turn;
  addThings(scene, theme, heading, owned);

  const camera = new PerspectiveCamera(view.fov, renderer.domElement.width / renderer.domElement.height, 0.1, 9000);
  camera.position.set(0, view.heightM, 0);
  camera.lookAt(directionFromAngles(view.pitch, heading).add(camera.position));
  camera.updateMatrixWorld();

  const middle = new Vector3(0, 0, 0).addScaledVector(directionFromAngles(0, heading), 25);
  sun.castShadow = true;
  sun.shadow.mapSize.set(2048, 2048);
  sun.shadow.normalBias = 0.05;
  Object.assign(sun.shadow.camera, { left: -45, right: 45, top: 45, bottom: -45, near: 1, far: 400 });
  sun.position.copy(middle).addScaledVector(sunDir, 200);
  sun.target.position.copy(middle);

  for (let i = 0; i < 3; i++) weather.update(0.1, camera, 0, 0);
  if (view.post) {
    const composer = owned.own(new EffectComposer(renderer));
    composer.addPass(new RenderPass(scene, camera));
    const output = owned.own(new OutputPass());
    addVignette(output, 0.22);
    composer.addPass(output);
    composer.render();
  } else {
    renderer.render(scene, camera);
  }
  owned.dispose();
}

/** Adds a road that leads away from the camera, with trees around it and things beside it. */
function addThings(scene: Scene, theme: ThemePreset, headingDeg: number, owned: Disposer): void {
  const { ground, pine } = theme;
  const paint = (color: Color | number) => owned.own(new MeshStandardMaterial({ color, roughness: 0.95 }));
  const lit = <M extends Mesh>(mesh: M): M => Object.assign(mesh, { castShadow: true, receiveShadow: true });

  const land = lit(
    new Mesh(
      owned.own(new CircleGeometry(1600, 96).rotateX(-Math.PI / 2)),
      paint(ground.snowLine < 0 ? ground.snow : ground.grass),
    ),
  );
  const random = seededRandom(3);
  const trees = lit(
    owned.own(new InstancedMesh(owned.own(new ConeGeometry(2.2, 9, 9).translate(0, 4.5, 0)), paint(pine[0]), 900)),
  );
  for (let i = 0; i < trees.count; i++) {
    const [angle, away] = [2 * Math.PI * random(), 60 + 950 * random() ** 0.7];
    trees.setMatrixAt(
      i,
      new Matrix4()
        .makeScale(1, 0.7 + 0.6 * random(), 1)
        .setPosition(away * Math.cos(angle), 0, away * Math.sin(angle)),
    );
  }

  const wayside = new Group();
  wayside.rotation.y = (headingDeg * Math.PI) / 180;
  const box = (color: Color | number, [width, height, length]: Triple, [x, y, z]: Triple) =>
    wayside.add(
      lit(new Mesh(owned.own(new BoxGeometry(width, height, length).translate(x, y + height / 2, z)), paint(color))),
    );
  const [snow, asphalt, redRock] = [0xf2f4f8, new Color(0.158, 0.16, 0.167), new Color(0.42, 0.13, 0.06)];
  box(asphalt, [8, 0.02, 800], [0, 0, 395]);
  for (const x of [-3.6, 3.6]) box(0xd8d8d4, [0.15, 0.02, 800], [x, 0.02, 395]);
  box(snow, [7, 0.04, 14], [-8.5, 0, 10]);
  box(ground.grass, [7, 0.04, 14], [8.5, 0, 10]);
  box(redRock, [6, 8, 6], [-12, 0, 30]);
  box(0xe8e0d0, [6, 6, 6], [12, 0, 30]);
  box(0xc8201a, [0.5, 1.6, 0.5], [1.5, 0, 9]);
  box(0x222222, [0.5, 1.6, 0.5], [-1.5, 0, 9]);
  const ball = owned.own(new SphereGeometry(1, 32, 24).translate(0, 1, 12));
  for (const [x, color] of [
    [-6, snow],
    [6, 0x808080],
  ])
    lit(wayside.add(new Mesh(ball, paint(color))).children.at(-1) as Mesh).position.x = x;
  scene.add(land, trees, wayside);
}

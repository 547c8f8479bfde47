// A plain with a few trees and posts under the sky, lit as a ride's world is.
import {
  BoxGeometry, CircleGeometry, Color, ConeGeometry, CustomToneMapping, DirectionalLight, FogExp2, HemisphereLight, InstancedMesh, Matrix4, Mesh, MeshStandardMaterial,
  PCFShadowMap, PerspectiveCamera, PMREMGenerator, Scene, SphereGeometry, Vector3, type WebGLRenderer,
} from "three";
import { EffectComposer } from "three/addons/postprocessing/EffectComposer.js";
import { OutputPass } from "three/addons/postprocessing/OutputPass.js";
import { RenderPass } from "three/addons/postprocessing/RenderPass.js";
import { luminance, mixColours, linearColour, type LinearColour } from "../../../core/colour";
import { Disposer } from "../../../core/disposer";
import { clamp } from "../../../core/numbers";
import type { WorldTime, WorldWeather } from "../../../core/settings";
import { loadEnvMap } from "../../files/assets";
import type { QualityLevel } from "../../quality/tiers";
import type { ThemePreset } from "../../records";
import { seededRandom } from "../../space/random";
import { colorGradeFor } from "../air/colorGrade";
import { installFogChunks, restoreFogChunks } from "../air/fogChunks";
import { installToneMapping, restoreToneMapping } from "../air/toneMapping";
import { addVignette } from "../air/vignette";
import { buildBackdrop } from "../backdrop/buildBackdrop";
import { createSky, themeSkies } from "../sky/createSky";
import { loadSkyPhoto } from "../sky/skyPhoto";
import { createWeather } from "../weather/createWeather";
import { directionFromAngles } from "../weather/directionFromAngles";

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
  /** Through passes, as better graphics cards do it. */
  post: boolean;
  heightM: number;
}

/** Draws one frame and frees everything again. */
export async function drawPlain(renderer: WebGLRenderer, view: View): Promise<void> {
  const { theme, quality } = view;
  const { atmosphere, light } = theme;
  const owned = new Disposer();
  const scene = new Scene();
  renderer.toneMapping = CustomToneMapping;
  renderer.shadowMap.enabled = true;
  renderer.shadowMap.type = PCFShadowMap;
  installToneMapping(colorGradeFor(theme.id));
  owned.defer(restoreToneMapping);

  const sun = owned.own(new DirectionalLight(light.sun, light.sunIntensity));
  const hemi = owned.own(new HemisphereLight(light.hemiSky, light.hemiGround, 0));
  const sunDir = directionFromAngles(theme.sky.sunElev, theme.sky.sunAzim);
  scene.add(sun, sun.target, hemi);

  const sky = view.computed ? undefined : await loadEnvMap(atmosphere.hdri);
  const generator = owned.own(new PMREMGenerator(renderer));
  let fog: LinearColour = linearColour(theme.fog);
  if (sky) {
    const scale = 1 / luminance(sky.horizon);
    const photo = await loadSkyPhoto(atmosphere.hdri, quality === 2, 1);
    if (photo) {
      owned.defer(photo.dispose);
      scene.add(photo.mesh);
    } else {
      scene.background = sky.background;
      scene.backgroundIntensity = scale;
    }
    scene.environment = owned.own(generator.fromEquirectangular(sky.texture)).texture;
    scene.environmentIntensity = scale * 0.22 * (atmosphere.envGain ?? 1);
    fog = sky.horizon.map((channel) => channel * scale) as LinearColour;
    const up = clamp(Math.max(0.2, sky.sunDir.y), Math.sin((atmosphere.sunMin ?? 0) * Math.PI / 180), Math.sin(38 * Math.PI / 180));
    const level = Math.sqrt(1 - up ** 2) / Math.hypot(sky.sunDir.x, sky.sunDir.z);
    sunDir.set(sky.sunDir.x * level, up, sky.sunDir.z * level);
  } else {
    const computed = createSky(themeSkies[theme.id], sunDir);
    computed.material.uniforms.uSkyScale.value = 0.6;
    owned.defer(() => { computed.geometry.dispose(); computed.material.dispose(); });
    scene.add(computed);
    const copy = createSky(themeSkies[theme.id], sunDir);
    copy.scale.setScalar(1000);
    copy.material.uniforms.uSkyScale.value = 0.6;
    scene.environment = owned.own(generator.fromScene(new Scene().add(copy) as Scene, 0, 0.1, 2000)).texture;
    scene.environmentIntensity = 0.22;
  }
  if (atmosphere.hazeTint > 0) {
    const own = linearColour(theme.fog);
    fog = mixColours(fog, own.map((channel) => channel * luminance(fog) / luminance(own)) as LinearColour, atmosphere.hazeTint);
  }
  scene.fog = new FogExp2(new Color(...fog), atmosphere.fogDensity);

  const weather = createWeather(scene, { theme, baseY: 0, quality, city: view.city, time: view.time, weather: view.weather, seed: 7 });
  owned.own(weather);
  weather.bindLighting({ renderer, sun, hemi, sunDir, exposure: light.exposure });
  const glow = weather.lighting.replaceSky ? clamp(weather.lighting.daylight, 0, 1) : 1;
  installFogChunks({ baseY: atmosphere.fogBase, falloff: atmosphere.fogFalloff, edgeStart: 665, edgeEnd: 910, sunDir, sunGlow: glow });
  owned.defer(restoreFogChunks);

  const mountains = buildBackdrop(theme, 0, scene.fog.color as Color, quality === 0 ? 0 : 1, sunDir, glow);
  owned.defer(() => { mountains.geometry.dispose(); (mountains.material as MeshStandardMaterial).dispose(); });
  scene.add(mountains);
  addThings(scene, theme, owned);

  const camera = new PerspectiveCamera(view.fov, renderer.domElement.width / renderer.domElement.height, 0.1, 9000);
  camera.position.set(0, view.heightM, 0);
  const heading = Math.atan2(sunDir.x, sunDir.z) * 180 / Math.PI + view.turn;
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

function addThings(scene: Scene, theme: ThemePreset, owned: Disposer): void {
  const paint = (color: number, roughness = 0.95) => owned.own(new MeshStandardMaterial({ color, roughness }));
  const { ground, pine } = theme;
  const land = new Mesh(owned.own(new CircleGeometry(1600, 96).rotateX(-Math.PI / 2)), paint(ground.snowLine < 0 ? ground.snow : ground.grass));
  land.receiveShadow = true;
  const random = seededRandom(3);
  const trees = owned.own(new InstancedMesh(owned.own(new ConeGeometry(2.2, 9, 9).translate(0, 4.5, 0)), paint(pine[0]), 900));
  for (let i = 0; i < trees.count; i++) {
    const [angle, away] = [2 * Math.PI * random(), 22 + 950 * random() ** 0.7];
    trees.setMatrixAt(i, new Matrix4().makeScale(1, 0.7 + 0.6 * random(), 1).setPosition(away * Math.cos(angle), 0, away * Math.sin(angle)));
  }
  trees.castShadow = trees.receiveShadow = true;
  const post = owned.own(new BoxGeometry(0.3, 3, 0.3).translate(0, 1.5, 0));
  const ball = owned.own(new SphereGeometry(0.9, 32, 24).translate(0, 0.9, 0));
  for (let k = 0; k < 12; k++) {
    const angle = k / 12 * 2 * Math.PI;
    const thing = new Mesh(k % 2 ? post : ball, k % 2 ? paint(0xE8E4DA) : paint(0xB8B8B8, k % 4 ? 0.25 : 0.8));
    thing.position.set(11 * Math.cos(angle), 0, 11 * Math.sin(angle));
    thing.castShadow = thing.receiveShadow = true;
    scene.add(thing);
  }
  scene.add(land, trees);
}

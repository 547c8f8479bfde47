import { Color, type FogExp2, Group, type Scene, Vector2, Vector3 } from "three";
import { Disposer } from "../../../core/disposer";
import { clamp } from "../../../core/numbers";
import { horizonColour, shadeColour, sunColour } from "../air/lowSun";
import { NearLampLight } from "../lamps/nearLampLight";
import { weatherNoiseTexture } from "../sky/weatherNoise";
import { WeatherSkyDome } from "../sky/dome/weatherSkyDome";
import { CloudPuffs } from "../sky/puffs/cloudPuffs";
import { CameraVelocity } from "./cameraVelocity";
import { chooseConditions } from "./conditions";
import { directionFromAngles } from "./directionFromAngles";
import { isMorningSeaFog, lightingFor } from "./lightingFor";
import { particleBudgets, particleCountsFor } from "./particleCounts";
import type { ParticleCounts, WeatherLighting } from "./records";
import { SkyLight } from "./skyLight";
import { defaultSkyTrim } from "./themeWeather";
import { WeatherController } from "./weatherController";
import { makeWeatherParts } from "./weatherParts";
import type { WeatherOptions, WorldWeather } from "./worldWeather";

interface Countable {
  readonly count: number;
  setCount: (count: number) => void;
}

/**
 * Chooses the ride's weather and puts it into the scene, which must have the theme's own sky, light and fog by then.
 */
export function createWeather(scene: Scene, options: WeatherOptions): WorldWeather {
  const { theme, quality, city = false, seed = 4711 } = options;
  const qualityNow = typeof quality === "function" ? quality : () => quality;
  let level = qualityNow();
  const conditions = chooseConditions(theme.id, options.time, options.weather, options.random);
  const lighting = lightingFor(theme.id, conditions, { city });

  const owned = new Disposer();
  const group = new Group();
  group.name = "weather";
  const noise = owned.own(weatherNoiseTexture());
  const dome = lighting.replaceSky ? owned.own(new WeatherSkyDome(lighting, noise, level, { city, seed })) : undefined;
  if (dome) group.add(dome.mesh);
  const parts = makeWeatherParts(lighting, { theme, level, seed });
  const fields = [...parts.rain, ...parts.snow, ...parts.leaves, ...parts.motes];
  for (const effect of [...fields, ...parts.birds]) group.add(owned.own(effect).mesh);
  const puffs =
    lighting.cloudStyle === "none"
      ? undefined
      : owned.own(new CloudPuffs(puffOptions(scene, lighting, options), particleBudgets[level].puffs, noise, seed + 6));
  if (puffs) group.add(puffs.mesh);
  const lamps =
    level >= 2 && lighting.lampGlow > 0.5 ? new NearLampLight(scene, (city ? 0.4 : 1) * lighting.lampGlow) : undefined;
  if (lamps) group.add(lamps.group);
  scene.add(group);
  owned.defer(() => {
    scene.remove(group);
    group.clear();
  });
  const skyLight = owned.own(
    new SkyLight(scene, lighting, { theme, baseY: options.baseY, isRich: level >= 2, city, dome }),
  );
  const controller = owned.own(
    new WeatherController(lighting, {
      scene,
      group,
      parts,
      noise,
      dome,
      level,
      seed,
      surfaceAt: options.surfaceAt ?? (() => options.baseY),
      flash: (amount) => skyLight.flash(amount),
    }),
  );

  const counts: ParticleCounts = { rain: 0, snow: 0, leaves: 0, motes: 0, birds: 0, puffs: 0 };
  const applyQuality = () => {
    const wanted = particleCountsFor(lighting, level);
    controller.setStage(wanted, level);
    for (const [kind, effects] of Object.entries({ ...parts, puffs: puffs ? [puffs] : [] }) as [
      keyof ParticleCounts,
      readonly Countable[],
    ][]) {
      for (const effect of effects) effect.setCount(wanted[kind]);
      counts[kind] = effects[0]?.count ?? 0;
    }
  };
  applyQuality();

  const velocity = new CameraVelocity();
  const onRoad = new Vector3();
  let time = 0;
  let isDisposed = false;
  return {
    lighting,
    group,
    counts,
    update(stepS, camera, speedMs, roadY) {
      if (isDisposed) return;
      const step = clamp(stepS, 0, 0.1);
      const eye = camera.position;
      time += step;
      const wanted = qualityNow();
      if (wanted !== level) {
        level = wanted;
        applyQuality();
      }
      velocity.follow(step, eye, speedMs);
      dome?.update(time, eye);
      controller.update(step, time, camera, velocity, roadY);
      onRoad.set(eye.x, roadY ?? eye.y, eye.z);
      for (const field of fields) field.update(step, parts.leaves.includes(field) ? onRoad : eye, velocity);
      for (const flock of parts.birds) flock.update(step, camera, velocity);
      puffs?.update(step, camera);
      lamps?.update(step, camera, level >= 2);
    },
    bindLighting: (light, lamps) => skyLight.bind(light, lamps),
    showLampLight(isShown) {
      if (lamps) lamps.group.visible = isShown;
    },
    renewEnvironment: () => skyLight.renewEnvironment(),
    dispose() {
      isDisposed = true;
      owned.dispose();
    },
  };
}

function puffOptions(
  scene: Scene,
  lighting: WeatherLighting,
  { theme, baseY, waterLevel, surfaceAt }: WeatherOptions,
): ConstructorParameters<typeof CloudPuffs>[0] {
  const { replaceSky, sky, cloudStyle, wind, windDir } = lighting;
  const gain = replaceSky ? sky.gain : 1.15 * defaultSkyTrim(theme.id).horizon;
  const fog = scene.fog as FogExp2 | null;
  const towards = (windDir * Math.PI) / 180;
  const shade = new Color(...shadeColour(lighting.cloudShade, lighting)).multiplyScalar(gain);
  return {
    style: cloudStyle === "none" ? "mist" : cloudStyle,
    baseY: cloudStyle === "seafog" ? (waterLevel ?? baseY) : baseY,
    peaks: theme.mountains.height,
    alpine: theme.mountains.snow,
    // After sunset, banks of mist are as dark as the ground around them, while clouds high up still glow.
    lit:
      lighting.time === "dusk" && cloudStyle !== "peaks"
        ? shade
        : new Color(...sunColour(lighting.cloudLit, lighting)).multiplyScalar(gain),
    shade,
    haze: fog?.color ?? new Color(...horizonColour(lighting.fogColor, lighting)).multiplyScalar(sky.gain),
    lightDir: directionFromAngles(lighting.lightElev, lighting.lightAzim),
    wind: new Vector2(Math.sin(towards), Math.cos(towards)).multiplyScalar(0.6 + 2 * wind),
    opacity: isMorningSeaFog(lighting) ? 0.55 : 1,
    fogDensity: () => fog?.density ?? 0,
    isFog: lighting.weather === "fog",
    surfaceAt,
  };
}

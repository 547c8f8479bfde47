import { assetUrl } from "./assetUrl";
import { type EnvironmentMap, readEnvironmentMap } from "./environmentMap";
import { worldModelFiles } from "./models/worldModels";
import { SharedFiles } from "./sharedFiles";

const images = new SharedFiles(readImage);
const skies = new SharedFiles(readEnvironmentMap, ({ texture }) => texture.dispose());
let currentScene = "";

/** A photo of the worlds' textures, undefined when it is missing or broken. */
export function loadImage(file: string): Promise<HTMLImageElement | undefined> {
  return images.get(file);
}

/**
 * Loads a sky, with what its light needs to know; undefined when it is missing or broken. It stays shared: dispose its
 * texture only to take it off a graphics card.
 */
export function loadEnvMap(file: string): Promise<EnvironmentMap | undefined> {
  return skies.get(file);
}

/**
 * Has to run before a world is built: forgets what the last one loaded, except for these models and this sky. A world
 * of the same scene keeps everything.
 */
export function enterScene(scene: string, models: ReadonlySet<string>, envFile: string): void {
  if (scene === currentScene) return;
  currentScene = scene;
  worldModelFiles.keepOnly(models);
  skies.keepOnly(new Set([envFile]));
  images.keepOnly(new Set());
}

function readImage(file: string): Promise<HTMLImageElement> {
  return new Promise((done, fail) => {
    const image = new Image();
    image.decoding = "async";
    image.onload = () => done(image);
    image.onerror = fail;
    image.src = assetUrl(`textures/${file}`);
  });
}

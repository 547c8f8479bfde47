import { DataUtils, EquirectangularReflectionMapping, type DataTexture, type Vector3 } from "three";
import { HDRLoader } from "three/addons/loaders/HDRLoader.js";
import type { LinearColour } from "../../core/colour";
import { assetUrl } from "./assetUrl";
import { clearSkyColour, horizonColour, sunDirection } from "./skyLight";

/** A sky with its full range of light. */
export interface EnvironmentMap {
  /** Lights a scene as its environment. */
  texture: DataTexture;
  /** Picture that is shown behind the scene. */
  background: DataTexture;
  /** Colour just above the horizon. */
  horizon: LinearColour;
  /** Colour of the sky between the clouds, a little higher. */
  clear: LinearColour;
  sunDir: Vector3;
}

/** Reads a sky and its light. Fails when the file is missing or isn't such a sky. */
export async function readEnvironmentMap(file: string): Promise<EnvironmentMap> {
  const texture = await new HDRLoader().loadAsync(assetUrl(`hdri/${file}`));
  texture.mapping = EquirectangularReflectionMapping;
  const { width, height, data } = texture.image as { width: number; height: number; data: Uint16Array };
  const rows = Math.floor(height / 2);
  const sky = {
    width,
    rows,
    texels: Float32Array.from(data.subarray(0, 4 * width * rows), (half) => DataUtils.fromHalfFloat(half)),
  };
  return {
    texture,
    background: texture,
    horizon: horizonColour(sky),
    clear: clearSkyColour(sky),
    sunDir: sunDirection(sky),
  };
}

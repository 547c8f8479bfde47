import { FloatType, PerspectiveCamera, type Scene, WebGLRenderTarget, type WebGLRenderer } from "three";
import type { LinearColour } from "../../../core/colour";
import { colourBetweenClouds } from "../../files/skyLight";

const size = 8;
const headings = 6;

/** The colour just above the horizon of a scene that is nothing but sky. */
export function skyHorizon(renderer: WebGLRenderer, scene: Scene): LinearColour | undefined {
  const texels = readSky(renderer, scene, { heightDeg: 20, aspect: 1, up: 0.06 });
  if (!texels) return undefined;
  const sum: LinearColour = [0, 0, 0];
  for (let i = 0; i < texels.length; i += 4)
    for (let channel = 0; channel < 3; channel++) sum[channel] += texels[i + channel];
  return visible(sum.map((value) => (value / (texels.length / 4)) * 1.05) as LinearColour);
}

/** The colour between the clouds of a scene that is nothing but sky, 6° to 10° above the horizon. */
export function clearSky(renderer: WebGLRenderer, scene: Scene): LinearColour | undefined {
  const texels = readSky(renderer, scene, { heightDeg: 4, aspect: 12, up: 0.14 });
  return texels && visible(colourBetweenClouds(texels));
}

const visible = (colour: LinearColour): LinearColour | undefined => {
  const total = colour[0] + colour[1] + colour[2];
  return Number.isFinite(total) && total > 0 ? colour : undefined;
};

/**
 * Reads the texels of views all around. `up` is how far the middle of each rises for each metre ahead. Undefined when
 * the graphics card gives none.
 */
function readSky(
  renderer: WebGLRenderer,
  scene: Scene,
  { heightDeg, aspect, up }: { heightDeg: number; aspect: number; up: number },
): Float32Array | undefined {
  const target = new WebGLRenderTarget(size, size, { type: FloatType });
  const camera = new PerspectiveCamera(heightDeg, aspect, 0.1, 10_000);
  const texels = new Float32Array(headings * 4 * size * size);
  try {
    for (let k = 0; k < headings; k++) {
      const azimuth = (2 * Math.PI * k) / headings;
      camera.lookAt(Math.cos(azimuth), up, Math.sin(azimuth));
      renderer.setRenderTarget(target);
      renderer.render(scene, camera);
      renderer.readRenderTargetPixels(
        target,
        0,
        0,
        size,
        size,
        texels.subarray(k * 4 * size * size, (k + 1) * 4 * size * size),
      );
    }
    return texels;
  } catch {
    return undefined;
  } finally {
    renderer.setRenderTarget(null);
    target.dispose();
  }
}

import { FloatType, PerspectiveCamera, type Scene, WebGLRenderTarget, type WebGLRenderer } from "three";
import type { LinearColour } from "../../../core/colour";

const size = 8;
const headings = 6;

/** The colour just above the horizon of a scene that is nothing but sky. */
export function skyHorizon(renderer: WebGLRenderer, scene: Scene): LinearColour | undefined {
  const target = new WebGLRenderTarget(size, size, { type: FloatType });
  const camera = new PerspectiveCamera(20, 1, 0.1, 10_000);
  const sum: [number, number, number] = [0, 0, 0];
  const texels = new Float32Array(4 * size * size);
  try {
    for (let k = 0; k < headings; k++) {
      const azimuth = 2 * Math.PI * k / headings;
      camera.lookAt(Math.cos(azimuth), 0.06, Math.sin(azimuth));
      renderer.setRenderTarget(target);
      renderer.render(scene, camera);
      renderer.readRenderTargetPixels(target, 0, 0, size, size, texels);
      for (let i = 0; i < texels.length; i += 4) for (let channel = 0; channel < 3; channel++) sum[channel] += texels[i + channel];
    }
  } catch {
    return undefined;
  } finally {
    renderer.setRenderTarget(null);
    target.dispose();
  }
  const colour = sum.map((value) => value / (headings * size * size) * 1.05) as [number, number, number];
  const total = colour[0] + colour[1] + colour[2];
  return Number.isFinite(total) && total > 0 ? colour : undefined;
}

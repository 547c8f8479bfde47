import {
  BufferAttribute,
  BufferGeometry,
  FloatType,
  Mesh,
  MeshBasicMaterial,
  OrthographicCamera,
  WebGLRenderer,
  WebGLRenderTarget,
} from "three";
import { expect, it } from "vitest";
import { seededRandom } from "../../core/random";
import { patchVertexColours } from "./vertexColours";

/** The brightest value in a smoothed picture of thousands of needles, whose corners are at most 1. */
function brightest(): number {
  const random = seededRandom(3);
  const needles = 4000;
  const position = new Float32Array(9 * needles);
  for (let i = 0; i < needles; i++) {
    const [x, y, turn, length] = [2 * random() - 1, 2 * random() - 1, 6.3 * random(), 0.3 * random()];
    for (let corner = 0; corner < 3; corner++) {
      const along = length * random();
      position.set(
        [x + Math.cos(turn) * along + 0.0004 * random(), y + Math.sin(turn) * along + 0.0004 * random(), 0],
        9 * i + 3 * corner,
      );
    }
  }
  const geometry = new BufferGeometry().setAttribute("position", new BufferAttribute(position, 3)).setAttribute(
    "color",
    new BufferAttribute(
      Float32Array.from(position, () => random()),
      3,
    ),
  );
  const renderer = new WebGLRenderer();
  const target = new WebGLRenderTarget(128, 128, { samples: 4, type: FloatType });
  const material = new MeshBasicMaterial({ vertexColors: true, side: 2 });
  renderer.setRenderTarget(target);
  renderer.render(new Mesh(geometry, material), new OrthographicCamera(-1, 1, 1, -1, -1, 1));
  const pixels = new Float32Array(4 * 128 * 128);
  renderer.readRenderTargetPixels(target, 0, 0, 128, 128, pixels);
  for (const thing of [geometry, material, target, renderer]) thing.dispose();
  renderer.forceContextLoss();
  return pixels.reduce((most, value) => Math.max(most, value), 0);
}

it("never shows a thin triangle brighter than its corners", () => {
  expect(brightest()).toBeGreaterThan(3);
  const restore = patchVertexColours();
  // A graphics card may round a little.
  expect(brightest()).toBeLessThan(1.5);
  restore();
});

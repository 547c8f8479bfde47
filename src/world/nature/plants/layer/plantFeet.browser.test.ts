import { DirectionalLight, PerspectiveCamera, Scene, WebGLRenderer, WebGLRenderTarget } from "three";
import { expect, it } from "vitest";
import { cellKey } from "../../../space/cells";
import { plantFeetLayer } from "./plantFeet";

it("stays dark towards a low sun, where anything glossy shines", () => {
  const feet = plantFeetLayer(() => 0);
  feet.setTile(cellKey(0, 0), Float32Array.of(64, 0.05, 64, 0, 3, 0));
  feet.refresh(64, 74, 0, -1);
  const sun = new DirectionalLight(0xffffff, 10);
  sun.position.set(0, 0.15, -1);
  const camera = new PerspectiveCamera(60, 1, 0.1, 100);
  camera.position.set(64, 1.7, 74);
  camera.lookAt(64, 0, 64);
  camera.layers.enableAll();
  const px = 64;
  const target = new WebGLRenderTarget(px, px);
  const renderer = new WebGLRenderer();
  renderer.setRenderTarget(target);
  renderer.setClearColor(0x000000, 0);
  renderer.render(new Scene().add(feet.group, sun) as Scene, camera);
  const drawn = new Uint8Array(4 * px * px);
  renderer.readRenderTargetPixels(target, 0, 0, px, px, drawn);
  target.dispose();
  renderer.dispose();
  renderer.forceContextLoss();
  const brightest = (channel: number) =>
    drawn.reduce((most, value, i) => (i % 4 === channel ? Math.max(most, value) : most), 0);
  expect(brightest(3)).toBeGreaterThan(100);
  expect(brightest(0)).toBe(0);
});

import {
  BoxGeometry,
  Color,
  MeshStandardMaterial,
  OrthographicCamera,
  Scene,
  WebGLRenderer,
  WebGLRenderTarget,
} from "three";
import { expect, it } from "vitest";
import { cellKey } from "../../../space/cells";
import { thinningHash } from "./thinning";
import { VegetationLayer } from "./vegetationLayer";

const px = 128;

/** The first place along x whose plant is thinned out at about this share. */
const placeOf = (draw: number) =>
  Array.from({ length: 10_000 }, (_, i) => 0.01 * i).find((x) => Math.abs(thinningHash(x, 1) - draw) < 0.005)!;

it.each([0.3, 0.99])("lets what was thinned out at %d of all grow slowly as one comes nearer", (draw) => {
  const plant = placeOf(draw);
  const form = () => new BoxGeometry(1, 1, 1);
  const material = new MeshStandardMaterial({ vertexColors: true, color: 0, emissive: 0xffffff });
  const layer = new VegetationLayer({
    near: form(),
    far: form(),
    material,
    palette: [new Color(1, 1, 1)],
    nearR: 100,
    farR: 900,
    nearCapacity: 10,
    farCapacity: 10,
  });
  layer.setTile(cellKey(0, 0), Float32Array.of(plant, 0, 1, 0, 1, 0));
  const scene = new Scene().add(layer.group);
  const renderer = new WebGLRenderer();
  const target = new WebGLRenderTarget(px, px);
  renderer.setRenderTarget(target);
  const camera = new OrthographicCamera(-1, 1, 1, -1, 0, 1000);
  const pixels = new Uint8Array(4 * px * px);
  const seenAt = (awayM: number) => {
    camera.position.set(plant - awayM, 0, 1);
    camera.lookAt(plant, 0, 1);
    layer.refresh(camera.position.x, 1, 1, 0);
    renderer.render(scene, camera);
    renderer.readRenderTargetPixels(target, 0, 0, px, px, pixels);
    return Math.sqrt(pixels.filter((value, i) => i % 4 === 0 && value > 0).length) / (px / 2);
  };
  const sizes = Array.from({ length: 80 }, (_, i) => seenAt(900 - 10 * i));
  const growth = sizes.slice(1).map((size, i) => size - sizes[i]);
  expect(Math.max(...growth)).toBeLessThan(0.25);
  // Fully grown before the nearer form takes over.
  expect(sizes.at(-1)).toBeCloseTo(1, 1);
  for (const thing of [layer, material, target, renderer]) thing.dispose();
  renderer.forceContextLoss();
});

import {
  Color,
  DataTexture,
  OrthographicCamera,
  PerspectiveCamera,
  Scene,
  Texture,
  Vector2,
  Vector3,
  WebGLRenderer,
} from "three";
import { afterAll, expect, it } from "vitest";
import { ShaderCheck } from "../../../../tests/tools/shaderCheck";
import { unmirroredLayer } from "../../shaders/mirrors";
import { lightTunnel } from "../../shaders/tunnelLight";
import { BirdFlock } from "./birdFlock";
import { FogWisps } from "./fogWisps";
import { RainSplashes } from "./rainSplashes";
import { type ParticleFieldOptions, WeatherParticles } from "./weatherParticles";
import { WheelSpray } from "./wheelSpray";

const check = new ShaderCheck();
afterAll(() => check.dispose());

const usual: ParticleFieldOptions = {
  box: [28, 16, 28],
  boxOffset: [0, 0, 0],
  size: [0.02, 0.7],
  velocity: new Vector3(0, -9.5, 0),
  color: new Color(1, 1, 1),
  opacity: 1,
  additive: false,
};

it("compiles all that flies, falls and drifts", () => {
  const fields = (["rain", "snow", "leaves", "motes"] as const).map(
    (kind) => new WeatherParticles(kind, 4, { ...usual, lamps: true }, 1),
  );
  const others = [
    new RainSplashes(4, new Color(), 1, 1),
    new FogWisps(4, new Color(), new Texture(), 1, () => 0),
    new BirdFlock(4, new Color(), 1),
    new WheelSpray(4, new Color(), 1),
  ];
  expect(check.faults(() => [...fields, ...others].map(({ mesh }) => mesh))).toEqual([]);
});

/**
 * How far from upright the streaks are that somebody beside the road sees, in degrees; positive when their tops lean to
 * the right.
 */
function leanOfRain(cameraVelocity: Vector3): number {
  const size = 256;
  const renderer = new WebGLRenderer({ preserveDrawingBuffer: true });
  renderer.setSize(size, size);
  const rain = new WeatherParticles("rain", 100, { ...usual, size: [0.15, 3] }, 5);
  rain.setCount(100);
  // The camera stands beside a road that leads along z, to the right of the picture.
  const camera = new PerspectiveCamera(30, 1, 0.1, 100);
  camera.layers.enable(unmirroredLayer);
  camera.position.set(-12, 0, 0);
  camera.lookAt(0, 0, 0);
  for (let i = 0; i < 40; i++) rain.update(0.1, new Vector3(), cameraVelocity);
  renderer.render(new Scene().add(rain.mesh) as Scene, camera);
  const pixels = new Uint8Array(4 * size * size);
  renderer.getContext().readPixels(0, 0, size, size, 6408, 5121, pixels);
  rain.dispose();
  renderer.dispose();
  renderer.forceContextLoss();

  // The direction across which the picture changes most.
  let [xx, xy, yy] = [0, 0, 0];
  const at = (x: number, y: number) => pixels[4 * (y * size + x)];
  for (let y = 1; y < size - 1; y++) {
    for (let x = 1; x < size - 1; x++) {
      const [dx, dy] = [at(x + 1, y) - at(x - 1, y), at(x, y + 1) - at(x, y - 1)];
      xx += dx * dx;
      xy += dx * dy;
      yy += dy * dy;
    }
  }
  return (-0.5 * Math.atan2(2 * xy, xx - yy) * 180) / Math.PI;
}

it("lets rain lean towards whoever rides into it", () => {
  expect(leanOfRain(new Vector3())).toBeCloseTo(0, 0);
  expect(Math.abs(leanOfRain(new Vector3(0, 0, 10)) - 32)).toBeLessThan(4);
});

it("shows drops one after another, and none when the shower is over", () => {
  const rain = new WeatherParticles("rain", 100, usual, 1);
  const [eye, still] = [new Vector3(), new Vector3()];
  const drawnAfter = (seconds: number) => {
    for (let i = 0; i < 10 * seconds; i++) rain.update(0.1, eye, still);
    return rain.drawn;
  };
  expect([drawnAfter(1), rain.mesh.visible]).toEqual([0, false]);
  rain.setCount(1000);
  expect([rain.count, drawnAfter(1), drawnAfter(3)]).toEqual([100, 35, 100]);
  rain.setCount(0);
  expect([drawnAfter(1), drawnAfter(1), rain.mesh.visible]).toEqual([20, 0, false]);
  rain.dispose();
});

it("lets fog thin out before a tunnel's mouth, and none into it", () => {
  const renderer = new WebGLRenderer({ preserveDrawingBuffer: true });
  const mouth = 40;
  // A pixel for each metre.
  renderer.setSize(2 * mouth, 1);
  const noise = new DataTexture(new Uint8Array([255, 255, 255, 255]), 1, 1);
  noise.needsUpdate = true;
  const fog = new FogWisps(200, new Color(1, 1, 1), noise, 1, () => 0);
  fog.setCount(200);
  // Looks from the side, and only at what floats above the road.
  const camera = new OrthographicCamera(-mouth, mouth, 3, 1, 18, 32);
  camera.layers.enable(unmirroredLayer);
  camera.position.z = 25;
  fog.update(4, camera.position, new Vector2());
  const scene = new Scene().add(fog.mesh) as Scene;
  const draw = () => {
    renderer.render(scene, camera);
    const pixels = new Uint8Array(8 * mouth);
    renderer.getContext().readPixels(0, 0, 2 * mouth, 1, 6408, 5121, pixels);
    return pixels.filter((_, i) => i % 4 === 0);
  };

  const open = draw();
  lightTunnel({ start: { x: 0, y: 0, z: 0 }, end: { x: 100, y: 0, z: 0 } });
  const beside = draw();
  lightTunnel(undefined);
  expect(Math.min(...open.slice(mouth - 5, mouth + 5))).toBeGreaterThan(0);
  expect(beside.slice(0, mouth - 8)).toEqual(open.slice(0, mouth - 8));
  expect(Math.max(...beside.slice(mouth - 3))).toBe(0);
  fog.dispose();
  noise.dispose();
  renderer.dispose();
  renderer.forceContextLoss();
});

it("keeps rings on a road that rises, and off it from high above", () => {
  const splashes = new RainSplashes(10, new Color(), 1, 1);
  const { uSlope, uCenter } = splashes.mesh.material.uniforms as {
    uSlope: { value: Vector2 };
    uCenter: { value: Vector3 };
  };
  const camera = new PerspectiveCamera();
  camera.lookAt(0, -0.3, 1);
  splashes.setCount(10);
  for (let i = 0; i < 60; i++) {
    camera.position.set(0, 2 + 0.1 * i, i);
    splashes.update(0.1, camera, 0.1 * i, new Vector3(0, 1, 10));
  }
  expect([uSlope.value.x, uSlope.value.y, uCenter.value.z]).toEqual([
    expect.closeTo(0),
    expect.closeTo(0.1, 3),
    expect.closeTo(63.6),
  ]);
  expect(splashes.mesh.visible).toBe(true);
  camera.position.y += 12;
  splashes.update(0.1, camera, 5.9, new Vector3());
  expect(splashes.mesh.visible).toBe(false);
});

it("lets birds wheel ahead of the rider, on every side of a lap", () => {
  const birds = new BirdFlock(5, new Color(), 1);
  const { uCenter } = birds.mesh.material.uniforms as { uCenter: { value: Vector3 } };
  const camera = new PerspectiveCamera();
  camera.lookAt(1, 0, 0);
  camera.position.set(0, 100, 0);
  birds.update(0.1, camera, new Vector3());
  expect(uCenter.value.toArray()).toEqual([expect.closeTo(108), 138, expect.closeTo(0)]);
  const back = new Vector3(-10, 0, 0);
  for (let i = 0; i < 900; i++) birds.update(0.1, camera, back);
  expect(uCenter.value.x).toBeLessThan(-80);
  camera.position.x = 5000;
  birds.update(0.1, camera, back);
  expect(uCenter.value.x).toBeCloseTo(4892, 0);
});

import { PerspectiveCamera, Scene } from "three";
import { describe, expect, it } from "vitest";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { countingRenderer } from "../../../../tests/tools/countingRenderer";
import { seededRandom } from "../../../core/random";
import { keptParticle, ParticleBuffer } from "./particleBuffer";
import { RideParticles } from "./rideParticles";
import { SnowLayer } from "./snowLayer";
import { releaseSoftDot, softDotTexture } from "./softDotTexture";
import { trailRate, WheelTrail } from "./wheelTrail";

const pass = (buffer: ParticleBuffer, seconds: number) => {
  for (let t = 0; t < seconds - 1e-6; t += 0.05) buffer.update(0.05, t);
};

describe("a particle", () => {
  it("fades in, and out over the last third of its life", () => {
    const buffer = new ParticleBuffer(4);
    buffer.emit(keptParticle({ life: 2, a: 0.8 }));
    expect(buffer.rgba[3]).toBe(0);
    pass(buffer, 1);
    expect(buffer.rgba[3]).toBeCloseTo(0.8);
    pass(buffer, 0.65);
    expect(buffer.rgba[3]).toBeCloseTo(0.4);
    pass(buffer, 0.4);
    expect([buffer.rgba[3], buffer.alive, buffer.used]).toEqual([0, 0, 0]);
  });

  it("gives way when it is the oldest of too many", () => {
    const buffer = new ParticleBuffer(3.9);
    for (let x = 1; x <= 4; x++) buffer.emit(keptParticle({ x }));
    expect([buffer.alive, buffer.pos[0], buffer.pos[3]]).toEqual([3, 4, 2]);
    for (const life of [0, NaN, Infinity]) buffer.emit(keptParticle({ x: 9, life }));
    expect(buffer.pos[3]).toBe(2);
  });

  it("comes to rest on a road that climbs", () => {
    const buffer = new ParticleBuffer(1);
    buffer.setGround(0, 10, 0, 0.1, 0);
    buffer.emit(keptParticle({ x: 0, y: 12, vx: 2, life: 9, grav: 4, drag: 1.4, flutter: 1 }));
    pass(buffer, 4);
    const [x, y] = buffer.pos;
    expect(x).toBeGreaterThan(1);
    expect(y).toBeCloseTo(10.05 + 0.1 * x, 3);
    pass(buffer, 1);
    expect(buffer.pos[0]).toBe(x);
  });
});

it("shares one soft dot until its last user leaves", () => {
  const dot = softDotTexture();
  expect(softDotTexture()).toBe(dot);
  releaseSoftDot();
  expect(softDotTexture()).toBe(dot);
  releaseSoftDot();
  releaseSoftDot();
  const next = softDotTexture();
  releaseSoftDot();
  expect(next).not.toBe(dot);
});

it.each([
  [1.4, 14, 0],
  [10, 14 * 0.6, 71.4],
  [30, 14, 120],
])("at %s m/s, a wheel lifts drops", (speedMs, perMs, rate) => {
  expect(trailRate(speedMs, perMs, 120)).toBeCloseTo(rate);
});

it.each([
  { road: "dry gravel", isLoose: true, isSnow: false, wetness: 0, lifts: ["dust"] },
  { road: "gravel in the rain", isLoose: true, isSnow: false, wetness: 1, lifts: ["water"] },
  { road: "snow", isLoose: true, isSnow: true, wetness: 0.35, lifts: ["dust"] },
  { road: "wet asphalt between snow", isLoose: false, isSnow: true, wetness: 0.35, lifts: ["water"] },
  { road: "dry asphalt", isLoose: false, isSnow: false, wetness: 0.08, lifts: [] },
])("on $road, a wheel lifts $lifts", ({ isLoose, isSnow, wetness, lifts }) => {
  const [dust, water] = [new ParticleBuffer(99), new ParticleBuffer(99)];
  const trail = new WheelTrail(dust, water, [1, 1, 1], isSnow, seededRandom(1));
  for (let i = 0; i < 20; i++) trail.update(0.05, 0, 0, 0, 0, 1, 10, isLoose, wetness);
  expect([...(dust.alive > 0 ? ["dust"] : []), ...(water.alive > 0 ? ["water"] : [])]).toEqual(lifts);
});

it("keeps snow around the camera", () => {
  const snow = new SnowLayer(40, seededRandom(1));
  snow.amount = 0.5;
  for (let t = 0; t < 60; t += 0.05) snow.update(0.05, t, 0, 0, 0, 1, 0, 12);
  const { array } = snow.points.geometry.attributes.aPlace;
  expect(
    array.every((value, i) => (i % 3 === 1 ? value >= 0 && value <= SnowLayer.H : Math.abs(value) <= SnowLayer.HALF)),
  ).toBe(true);
  snow.dispose();
});

describe("a whole finish", () => {
  const here = { x: 0, y: 0, z: 0, dirX: 0, dirZ: 1, grade: 3 };
  const open = (random = seededRandom(3)) => {
    const particles = new RideParticles({ quality: 0, dustColour: 0xa89478, isSnow: false, random });
    const camera = new PerspectiveCamera();
    camera.layers.enable(1);
    let time = 0;
    const frame = () => {
      time += 1 / 60;
      const isDry = Math.floor(time) % 2 === 0;
      particles.trails(1 / 60, here, 12, isDry, isDry ? 0 : 1);
      particles.update(1 / 60, time, camera, here, 12);
    };
    const celebrate = () => {
      particles.confettiBurst(0, 7, 5, 0, 1, 2, 9, 1);
      particles.cannon(7, 1, 5, -1, 0, 50);
      particles.halo(0, 0, 0, 0xffc83a, 60, 0, 1, 8);
      for (let i = 0; i < 4; i++) particles.rockets.add(time + 0.2 * i);
    };
    return { particles, camera, frame, celebrate };
  };

  it("takes few draw calls and no new shaders, and leaves nothing behind", () => {
    const renderer = countingRenderer();
    const { particles, camera, frame, celebrate } = open();
    const scene = new Scene().add(particles.group);
    const calls = () => {
      renderer.info.reset();
      renderer.render(scene, camera);
      return renderer.info.render.calls;
    };
    renderer.compile(scene, camera);
    const linked = renderer.info.programs?.length;
    expect(calls()).toBe(0);
    celebrate();
    for (let i = 0; i < 100; i++) frame();
    expect(calls()).toBeGreaterThan(4);
    expect(calls()).toBeLessThanOrEqual(7);
    expect(renderer.info.programs?.length).toBe(linked);
    particles.dispose();
    expect([
      scene.children.length,
      renderer.info.memory.geometries,
      renderer.info.memory.textures,
      renderer.info.programs?.length,
    ]).toEqual([0, 0, 0, 0]);
  });

  it("leaves no garbage in its frames", () => {
    // A seeded random function would leave garbage of its own.
    const { particles, frame, celebrate } = open(Math.random);
    celebrate();
    expect(bytesPerCall(frame)).toBeLessThan(300);
    particles.dispose();
  });
});

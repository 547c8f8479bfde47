import {
  BoxGeometry,
  CustomToneMapping,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  WebGLRenderer,
} from "three";
import { afterAll, expect, it } from "vitest";
import { ShaderCheck } from "../../../../tests/tools/shaderCheck";
import { StepRunner } from "../../../core/steps";
import { createLamps } from "./createLamps";

const check = new ShaderCheck();
afterAll(() => check.dispose());

it("compiles all that shines", () => {
  const kit = createLamps({ groundAt: () => 0 });
  expect(check.faults(() => [kit.group!])).toEqual([]);
  kit.dispose();
});

it("lights the ground below the first lamp of a ride without a new shader", () => {
  const renderer = new WebGLRenderer({ preserveDrawingBuffer: true });
  renderer.setSize(64, 64);
  renderer.toneMapping = CustomToneMapping;
  const camera = new PerspectiveCamera(40, 1, 0.1, 100);
  camera.layers.enableAll();
  camera.position.set(0, 12, 12);
  camera.lookAt(0, 0, 0);
  const kit = createLamps({ groundAt: () => 0 });
  const ground = new Mesh(
    new PlaneGeometry(40, 40).rotateX(-Math.PI / 2),
    new MeshBasicMaterial({ color: 0x202020, toneMapped: false }),
  );
  const scene = new Scene().add(kit.group!, ground) as Scene;
  renderer.compile(scene, camera);
  const programs = renderer.info.programs!.length;

  const post = Object.assign(new InstancedMesh(new BoxGeometry(0.2, 4, 0.2), undefined, 1), { name: "lantern_post" });
  post.setMatrixAt(0, new Matrix4().setPosition(0, 2, 0));
  const run = new StepRunner(kit.ofGroup(new Group().add(post)));
  run.runUntil(Infinity);
  scene.add(run.result!.group);
  const pixel = new Uint8Array(4);
  /** Colour of the ground, 2 m beside the post. */
  const seen = (glow: number) => {
    kit.setGlow(glow);
    renderer.render(scene, camera);
    renderer.getContext().readPixels(40, 32, 1, 1, 6408, 5121, pixel);
    return Array.from(pixel.subarray(0, 3));
  };
  expect(seen(0)).toEqual([0x20, 0x20, 0x20]);
  const [red, green, blue] = seen(1);
  expect(red).toBeGreaterThan(50);
  expect([red > green, green > blue]).toEqual([true, true]);
  expect(renderer.info.programs).toHaveLength(programs);

  run.result!.dispose();
  kit.dispose();
  ground.geometry.dispose();
  expect(renderer.info.memory.geometries).toBe(0);
  renderer.dispose();
  renderer.forceContextLoss();
});

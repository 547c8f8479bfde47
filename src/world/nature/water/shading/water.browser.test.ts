import {
  BufferAttribute,
  Color,
  DataTexture,
  DataUtils,
  FloatType,
  FogExp2,
  Group,
  Mesh,
  MeshBasicMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  SphereGeometry,
  Vector4,
  WebGLRenderer,
  WebGLRenderTarget,
} from "three";
import { afterAll, beforeEach, expect, it } from "vitest";
import type { MirrorData } from "../../../shaders/mirrors";
import { materialPatch, shaderPatches } from "../../../shaders/shaderPatch";
import { PlanarMirror } from "./planarMirror";
import { sampleUniforms, sampleWater } from "./waterMaterial";

const renderer = new WebGLRenderer();
renderer.setSize(200, 100, false);
afterAll(() => {
  renderer.dispose();
  renderer.forceContextLoss();
});

it("gets rougher by the waves that are too small to be seen, and by rain", () => {
  const uniforms = sampleUniforms();
  uniforms.uWind.value = 0.5;
  uniforms.uWet.value = 1;
  const show = materialPatch("test roughness", {
    key: "-test",
    edit: ({ fragment }) =>
      fragment.after(
        "#include <dithering_fragment>",
        "gl_FragColor = vec4( vec3( waterRoughness( 0.05, 0.5 ) ), 1.0 );",
      ),
  });
  shaderPatches.pop();
  const material = show(sampleWater({ kind: "lake", layers: 3, mirror: false, lamps: false }, uniforms));
  const plane = new PlaneGeometry(9, 9);
  plane.setAttribute("aShore", new BufferAttribute(new Float32Array(4), 1));
  const camera = new PerspectiveCamera();
  camera.position.z = 2;
  const target = new WebGLRenderTarget(1, 1, { type: FloatType });
  renderer.setRenderTarget(target);
  renderer.render(new Scene().add(new Mesh(plane, material)), camera);
  renderer.setRenderTarget(null);
  const pixel = new Float32Array(4);
  renderer.readRenderTargetPixels(target, 0, 0, 1, 1, pixel);
  expect(pixel[0]).toBeCloseTo(0.295, 3);
  for (const thing of [material, plane, target]) thing.dispose();
});

it("a lake shows the far shore also where fog would hide the land", () => {
  const shore = new DataTexture(new Uint8Array([255, 0, 0, 255]), 1, 1);
  shore.needsUpdate = true;
  const uniforms = Object.assign(sampleUniforms(), { tMirror: { value: shore }, uMirrorOn: { value: 1 } });
  uniforms.uMirrorMat.value.set(0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 1);
  const material = sampleWater({ kind: "lake", layers: 3, mirror: true, lamps: false }, uniforms);
  const plane = new PlaneGeometry(2000, 2000).rotateX(-Math.PI / 2);
  plane.setAttribute("aShore", new BufferAttribute(new Float32Array(4).fill(100), 1));
  const foggy = new Scene().add(new Mesh(plane, material));
  foggy.fog = new FogExp2(0x0000ff, 1);
  const eye = new PerspectiveCamera(10, 1, 0.1, 1000);
  eye.position.y = 2;
  eye.lookAt(0, 0, -100);
  const target = new WebGLRenderTarget(1, 1, { type: FloatType });
  renderer.setRenderTarget(target);
  renderer.render(foggy, eye);
  renderer.setRenderTarget(null);
  const pixel = new Float32Array(4);
  renderer.readRenderTargetPixels(target, 0, 0, 1, 1, pixel);
  expect(pixel[0]).toBeGreaterThan(pixel[2]);
  for (const thing of [shore, material, plane, target]) thing.dispose();
});

const level = 5;
const scene = new Scene();
scene.background = new Color(0, 0, 1);
const ball = (colour: number, x: number, y: number) => {
  const mesh = new Mesh(new SphereGeometry(1), new MeshBasicMaterial({ color: colour }));
  mesh.position.set(x, y, -20);
  scene.add(mesh);
  return mesh;
};
const red = ball(0xff0000, 4, level + 3);
const green = ball(0x00ff00, -2, level - 3);
const water = new Group();
scene.add(water);
const camera = new PerspectiveCamera(60, 2, 0.1, 1000);

beforeEach(() => {
  camera.clearViewOffset();
  red.position.x = 4;
  camera.position.set(0, level + 3, 0);
  camera.updateMatrixWorld();
  // In a ride, the renderer has updated all matrices before the mirror is drawn.
  scene.updateMatrixWorld();
});

/** What a place on the water shows: red, green and blue. */
function seenAt(
  mirror: PlanarMirror,
  matrix: ReturnType<typeof sampleUniforms>["uMirrorMat"],
  x: number,
  z: number,
): number[] {
  const at = new Vector4(x, level, z, 1).applyMatrix4(matrix.value);
  const { width, height } = mirror.target;
  const pixel = new Uint16Array(4);
  renderer.readRenderTargetPixels(
    mirror.target,
    Math.floor((at.x / at.w) * width),
    Math.floor((at.y / at.w) * height),
    1,
    1,
    pixel,
  );
  return Array.from(pixel.subarray(0, 3), (half) => Math.round(DataUtils.fromHalfFloat(half)));
}

it.each([
  { picture: "whole", shiftPx: 0, x: 4 },
  // The picture shows what lies almost its own width further to the right.
  { picture: "shifted aside", shiftPx: 190, x: 44 },
])("shows what stands above the water, and nothing below it, in a picture that is $picture", ({ shiftPx, x }) => {
  camera.setViewOffset(200, 100, shiftPx, 0, 200, 100);
  red.position.x = x;
  green.position.x = x - 6;
  scene.updateMatrixWorld();
  const uniforms = sampleUniforms();
  const mirror = new PlanarMirror(uniforms, 1);
  mirror.render(renderer, scene, camera, level, water);
  // The red ball is seen halfway to it, as it is 3 m above the water like the camera.
  expect(seenAt(mirror, uniforms.uMirrorMat, x / 2, -10)).toEqual([1, 0, 0]);
  // Here one would look straight through the water at the green ball, but sees the sky.
  expect(seenAt(mirror, uniforms.uMirrorMat, x / 2 - 3, -10)).toEqual([0, 0, 1]);
  expect([
    uniforms.uMirrorOn.value,
    uniforms.uMirrorY.value,
    water.visible,
    renderer.getRenderTarget(),
    renderer.shadowMap.autoUpdate,
  ]).toEqual([1, level, true, null, true]);
  mirror.dispose();
  expect([uniforms.uMirrorOn.value, uniforms.tMirror.value]).toEqual([0, null]);
});

it.each<[string, MirrorData]>([
  ["knows", { withinM: 25 }],
  ["has bounds that show", {}],
])("leaves out what is nearer than the water, if it %s how near it is", (_, data) => {
  const uniforms = sampleUniforms();
  const mirror = new PlanarMirror(uniforms, 1);
  red.userData = data;
  const shown = [20, 30].map((fromM) => {
    mirror.render(renderer, scene, camera, level, water, fromM);
    return seenAt(mirror, uniforms.uMirrorMat, 2, -10);
  });
  expect([shown, red.visible]).toEqual([
    [
      [1, 0, 0],
      [0, 0, 1],
    ],
    true,
  ]);
  red.userData = {};
  mirror.dispose();
});

it("draws plainer forms, and is blank from below", () => {
  const uniforms = sampleUniforms();
  const mirror = new PlanarMirror(uniforms, 1);
  const own = red.geometry;
  const tiny = new SphereGeometry(0.001);
  red.userData = { mirrored: tiny } satisfies MirrorData;
  mirror.render(renderer, scene, camera, level, water);
  expect(seenAt(mirror, uniforms.uMirrorMat, 2, -10)).toEqual([0, 0, 1]);
  expect(red.geometry).toBe(own);
  red.userData = {};
  camera.position.y = level;
  camera.updateMatrixWorld();
  mirror.render(renderer, scene, camera, level, water);
  expect(uniforms.uMirrorOn.value).toBe(0);
  mirror.dispose();
  tiny.dispose();
});

it("is there again after the graphics card has forgotten everything", async () => {
  const uniforms = sampleUniforms();
  const mirror = new PlanarMirror(uniforms, 1);
  mirror.render(renderer, scene, camera, level, water);
  const happened = (event: string) =>
    new Promise((done) => {
      renderer.domElement.addEventListener(event, done, { once: true });
    });
  const lost = happened("webglcontextlost");
  renderer.forceContextLoss();
  await lost;
  const restored = happened("webglcontextrestored");
  // The browser refuses while it still tells of the loss.
  setTimeout(() => renderer.forceContextRestore(), 50);
  await restored;
  mirror.render(renderer, scene, camera, level, water);
  expect(seenAt(mirror, uniforms.uMirrorMat, 2, -10)).toEqual([1, 0, 0]);
  mirror.dispose();
});

import {
  AmbientLight,
  BufferAttribute,
  Mesh,
  MeshStandardMaterial,
  OrthographicCamera,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  Vector3,
  WebGLRenderer,
  WebGLRenderTarget,
} from "three";
import { expect, it } from "vitest";
import { surfaceKinds } from "../../files/models/surfaceKinds";
import { applyGroundPhotos, applyPhotoTextures, pavingKind } from "./photoSurface";
import { PhotoTexturePacks } from "./photoTexturePacks";

const px = 48;
/** Metres of roof in the picture: some rows of tiles. */
const shownM = 0.4;

it("rows of tiles run level on a roof, whichever way the house is turned", async () => {
  // Sixteen light and sixteen dark rows, from edge to edge of the photo.
  const packs = new PhotoTexturePacks("medium", false, undefined, (_file, size) =>
    Promise.resolve(
      Uint8ClampedArray.from({ length: 4 * size * size }, (_, i) =>
        Math.floor(((i / 4 / size) * 32) / size) % 2 ? 190 : 60,
      ),
    ),
  );
  await packs.ready();
  const material = new MeshStandardMaterial({ roughness: 1 });
  applyPhotoTextures(material, packs, surfaceKinds.ziegel);
  const renderer = new WebGLRenderer();
  const target = new WebGLRenderTarget(px, px);
  renderer.setRenderTarget(target);

  const spreads = [0, 0.5, 2.2, -1.1].map((heading) => {
    const roof = new Mesh(new PlaneGeometry(4, 4).rotateX(-0.8).rotateY(heading), material);
    roof.position.set(3000, 200, -1700);
    const out = new Vector3(0, Math.sin(0.8), Math.cos(0.8)).applyAxisAngle(new Vector3(0, 1, 0), heading);
    const camera = new OrthographicCamera(-shownM / 2, shownM / 2, shownM / 2, -shownM / 2, 0.1, 10);
    camera.position.copy(roof.position).add(out);
    camera.lookAt(roof.position);
    renderer.render(new Scene().add(roof, new AmbientLight(0xffffff, 2)) as Scene, camera);
    const drawn = new Uint8Array(4 * px * px);
    renderer.readRenderTargetPixels(target, 0, 0, px, px, drawn);
    const at = (x: number, y: number) => drawn[4 * (y * px + x)];
    const spread = (line: (i: number) => number) => {
      const values = Array.from({ length: px }, (_, i) => line(i));
      return Math.max(...values) - Math.min(...values);
    };
    const all = Array.from({ length: px }, (_, i) => i);
    // Where two rows meet, a line of pixels may waver.
    return {
      levelLines: all.filter((y) => spread((x) => at(x, y)) < 12).length,
      fallLine: spread((y) => at(px / 2, y)),
    };
  });
  renderer.dispose();
  renderer.forceContextLoss();
  packs.dispose();
  for (const { levelLines, fallLine } of spreads) {
    expect(levelLines).toBeGreaterThan(0.7 * px);
    expect(fallLine).toBeGreaterThan(60);
  }
});

it("riders see the stones of a square beside the road", async () => {
  // Stones of half a metre with dark joints between them.
  const packs = new PhotoTexturePacks("medium", false, undefined, (_file, size) =>
    Promise.resolve(
      Uint8ClampedArray.from({ length: 4 * size * size }, (_, i) => {
        const [x, y] = [Math.floor(i / 4) % size, Math.floor(i / 4 / size)];
        return Math.min(x % (size / 8), y % (size / 8)) < size / 80 ? 60 : 130;
      }),
    ),
  );
  await packs.ready();
  const material = new MeshStandardMaterial({ roughness: 1 });
  applyGroundPhotos(material, packs);
  const floor = new PlaneGeometry(12, 12).rotateX(-Math.PI / 2);
  floor.setAttribute("aSurf", new BufferAttribute(new Uint8Array(4).fill(pavingKind), 1));
  const camera = new PerspectiveCamera(8, 1, 0.1, 100);
  camera.position.set(0, 2, 13);
  camera.lookAt(0, 0, 0);
  const renderer = new WebGLRenderer();
  const target = new WebGLRenderTarget(2 * px, 2 * px);
  renderer.setRenderTarget(target);
  renderer.render(new Scene().add(new Mesh(floor, material), new AmbientLight(0xffffff, 2)) as Scene, camera);
  const drawn = new Uint8Array(4 * 2 * px);
  renderer.readRenderTargetPixels(target, 0, px, 2 * px, 1, drawn);
  target.dispose();
  renderer.dispose();
  renderer.forceContextLoss();
  packs.dispose();
  const line = Array.from({ length: 2 * px }, (_, i) => drawn[4 * i]);
  expect(Math.max(...line) - Math.min(...line)).toBeGreaterThan(60);
});

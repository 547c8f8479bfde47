import { readFile } from "node:fs/promises";
import {
  DataTexture,
  DirectionalLight,
  type Mesh,
  PerspectiveCamera,
  Scene,
  type ShaderMaterial,
  type SkinnedMesh,
  Vector3,
} from "three";
import { expect, it, vi } from "vitest";
import { countingRenderer } from "../../../../tests/tools/countingRenderer";
import { hillyLoop } from "../../../../tests/tools/hillyWorld";
import { riderBodies } from "../../../../tests/tools/riderBodies";
import { shaderLookups } from "../../../../tests/tools/shaderLookups";
import type { BikeType } from "../../../core/settings";
import { qualityPreset } from "../../quality/preset";
import type { AvatarPose, MotionState, RiderSnapshot } from "../../records";
import { RouteIndex } from "../../routes/routeIndex";
import { ViewRiders } from "../../view/riders/viewRiders";
import { pickBikeType } from "../bikeCatalog";
import { BikeBuildCache } from "../bikes/cache/bikeBuildCache";
import { bikeModelFiles } from "../bikes/models/bikeModelFiles";
import { ghostMaterial } from "../figure/ghostMaterial";
import { botLooks, defaultLook } from "../looks";
import { RiderAvatar } from "./riderAvatar";
import { stillPose } from "./stillPose";

// Models come from the disk. Without a `body` in the answer, the loader reads it at once and tells no progress.
vi.stubGlobal("document", { baseURI: "http://tarnwell/" });
vi.stubGlobal(
  "Request",
  class {
    constructor(readonly url: string) {}
  },
);
vi.stubGlobal("fetch", async ({ url }: { url: string }) => {
  const { buffer } = new Uint8Array(await readFile(`assets/world/${url.slice(url.indexOf("models/"))}`));
  return { status: 200, arrayBuffer: async () => buffer };
});
const [bodies] = await Promise.all([riderBodies(), bikeModelFiles.loadBikeModels()]);
const road = hillyLoop();

it.each([
  ["low", 55, 140_000],
  ["medium", 90, 270_000],
  ["high", 130, 450_000],
] as const)("draws ten riders and a ghost on %s", (tier, mostCalls, mostTriangles) => {
  const preset = qualityPreset(tier, false);
  const renderer = countingRenderer();
  const [scene, ghost, blob, bikes] = [
    new Scene(),
    ghostMaterial(),
    new DataTexture(new Uint8Array(4)),
    new BikeBuildCache({ schedule: null }),
  ];
  const riders = new ViewRiders(
    scene,
    {
      create: (look, { isGhost, ...options }) =>
        RiderAvatar.steps(look, { ...options, ...(isGhost && { ghost }) }, { bodies, bikes }),
      dispose() {},
    },
    blob,
    () => {},
    new RouteIndex(road),
  );
  const names = ["self", "ghost", "Lena", "Jonas", "Mara", "Tarek", "Mia", "Paul", "Nina", "Ben", "Eva"];
  const snaps = new Map<string, RiderSnapshot>();
  for (const [i, name] of names.entries()) {
    riders.add(
      name,
      i === 0 ? "self" : i === 1 ? "ghost" : "bot",
      i < 2 ? defaultLook : botLooks[i % 4],
      name,
      undefined,
      i < 2 ? undefined : pickBikeType(name, "land"),
    );
    snaps.set(name, {
      distM: 100 + 3 * i,
      lateralM: (i % 3) - 1,
      speedMs: 9,
      cadenceRpm: 85,
      powerW: 200,
      finished: false,
      visible: true,
    });
  }
  while (bikes.stats.queued > 0) bikes.pump(1000);
  const camera = new PerspectiveCamera(60, 1.6, 0.1, 1000);
  const { x, z, dirX, dirZ, alt } = road.pointAt(100);
  camera.position.set(x - 5 * dirX, alt + 2.2, z - 5 * dirZ);
  camera.lookAt(x + 10 * dirX, alt + 1, z + 10 * dirZ);
  // Shadow cameras as the ride's view places them.
  for (const [size, r] of [
    [preset.shadowMapSize, preset.shadowNearR],
    [preset.shadowFarSize, preset.shadowFarR],
  ]) {
    if (size === 0) continue;
    const sun = new DirectionalLight();
    sun.castShadow = true;
    sun.position.set(x + 30, alt + 60, z);
    sun.target.position.set(x + 0.4 * r * dirX, alt, z + 0.4 * r * dirZ);
    sun.target.updateMatrixWorld();
    Object.assign(sun.shadow.camera, { left: -r, right: r, top: r, bottom: -r, near: 1, far: 200 });
    scene.add(sun);
  }
  renderer.shadowMap.enabled = preset.shadowMapSize > 0;
  // It takes a few frames until each bike is as fine or plain as its distance asks.
  for (let i = 0; i < 12; i++) {
    riders.update(
      snaps,
      "self",
      road,
      { crankRad: 0, wheelRad: 0, standing: false, drops: 0, tuck: 0 } as MotionState,
      camera,
      false,
      0.02,
    );
    riders.rankBikes(preset.hdRiders - 1, renderer.shadowMap.enabled && preset.shadowFarSize > 0);
  }
  renderer.info.reset();
  renderer.render(scene, camera);
  const { calls, triangles } = renderer.info.render;
  expect.soft(calls).toBeLessThanOrEqual(mostCalls);
  expect.soft(triangles).toBeLessThanOrEqual(mostTriangles);
  const lookups = shaderLookups(scene);
  renderer.render(scene, camera);
  expect.soft(lookups()).toBe(0);
  riders.dispose();
  for (const thing of [bikes, ghost, blob]) thing.dispose();
});

/** How far the left hand moves, in metres. */
function handMoves(bikeType: BikeType, change: Partial<AvatarPose>): number {
  const bikes = new BikeBuildCache({ schedule: null });
  const figure = new RiderAvatar(botLooks[0], { label: "Jonas", bikeType }, { bodies, bikes });
  const hand = (figure.root.getObjectsByProperty("isSkinnedMesh", true) as SkinnedMesh[])
    .flatMap(({ skeleton }) => skeleton.bones)
    .find(({ name }) => name === "hand_l")!;
  const place = (pose: Partial<AvatarPose>) => {
    for (let i = 0; i < 100; i++)
      figure.update({ ...stillPose(), cadenceRpm: 80, crankRad: 0, standing: false, ...pose }, 0.1);
    return new Vector3().setFromMatrixPosition(hand.matrixWorld);
  };
  const moved = place({}).distanceTo(place(change));
  figure.dispose();
  bikes.dispose();
  return moved;
}

it.each<[BikeType, string, Partial<AvatarPose>, number, number]>([
  ["road", "into the drops", { drops: 1 }, 0.1, 0.3],
  ["gravel", "to the middle", { tuck: 1 }, 0.05, 0.3],
  ["road", "nowhere while standing", { drops: 1, tuck: 1, standing: true }, 0, 0.01],
  ["cruiser", "nowhere on an upright bike", { drops: 1, tuck: 1 }, 0, 0.001],
  ["stadtrad", "with the bar", { barRad: 0.3 }, 0.05, 0.2],
])("moves hands on %s %s", (bikeType, _, change, least, most) => {
  const moved = handMoves(bikeType, change);
  expect(moved).toBeGreaterThanOrEqual(least);
  expect(moved).toBeLessThan(most);
});

it("draws a ghost in its own light alone, with one's own figure, and without any shadow", () => {
  const [ghost, bikes] = [ghostMaterial(), new BikeBuildCache({ schedule: null })];
  const figure = new RiderAvatar(defaultLook, { ghost, blob: new DataTexture(new Uint8Array(4)) }, { bodies, bikes });
  figure.setBikeShadow(true);
  const meshes = figure.root.getObjectsByProperty("isMesh", true) as Mesh[];
  // The depth of a ghost's body is drawn first (render order 4), and then its light (5).
  expect(
    meshes.map(({ material, castShadow, renderOrder }) => [
      (material as ShaderMaterial).uniforms?.uTime === ghost.uniforms.uTime,
      castShadow,
      renderOrder,
    ]),
  ).toEqual(meshes.map(({ material }) => [true, false, (material as ShaderMaterial).colorWrite ? 5 : 4]));
  expect([figure.bikeLevel, figure.setBikeLevel("medium")]).toEqual(["low", false]);
  for (const thing of [figure, bikes, ghost]) thing.dispose();
});

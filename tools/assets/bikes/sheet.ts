import {
  CanvasTexture,
  EquirectangularReflectionMapping,
  type Object3D,
  PerspectiveCamera,
  SRGBColorSpace,
  Vector3,
} from "three";
import { bikeModelFiles } from "../../../src/world/riders/bikes/models/bikeModelFiles";
import { buildBikeNow } from "../../../src/world/riders/bikes/models/buildBike";
import { BikeBuildCache } from "../../../src/world/riders/bikes/cache/bikeBuildCache";
import { loadRiderModels } from "../../../src/world/riders/body/loadRiderModels";
import { RiderAvatar } from "../../../src/world/riders/avatar/riderAvatar";
import { stillPose } from "../../../src/world/riders/avatar/stillPose";
import { botLooks } from "../../../src/world/riders/looks";
import { clear, daylight, photograph, ride } from "../look/studio";
import { addTile, type Sheet } from "../look/tiles";
import type { BikeName } from "./layout";
import { saddleMovesM } from "./saddleRoom";

const paints: Record<BikeName, number> = {
  aero: 0xc8281e,
  gravel: 0x3e6b4f,
  cruiser: 0xe8a21c,
  stadtrad: 0x22303f,
  mamachari: 0xa9c8d8,
  beach: 0x2fa6a0,
};

/**
 * Shows each bike from all sides and close by, in its simple forms, with the saddle where the shortest and the tallest
 * rider have it, with riders, and from 40 m away.
 */
export const sheet: Sheet = async (files) => {
  const [bodies] = await Promise.all([loadRiderModels(), bikeModelFiles.loadBikeModels()]);
  const real = bodies && { bodies, bikes: new BikeBuildCache() };
  for (const name of new Set(files.map((file) => file.replace(/^.*bike_|(_lod\d)?\.glb$/g, "") as BikeName))) {
    const anchors = bikeModelFiles.bike(name)!.anchors;
    const modelM = anchors.saddle.distanceTo(anchors.pedalAxis);
    const build = (detail: string, movedM = 0) =>
      buildBikeNow(name, { color: paints[name], detail, saddleHeight: modelM + movedM });
    const show = (
      caption: string,
      bike: Object3D,
      from: readonly [number, number, number],
      [up, ahead, heightM] = [0.6, 0, 1.5],
      size = [860, 600],
    ) => {
      look(caption, bike, new Vector3(...from), new Vector3(0, up, ahead), heightM, size);
    };
    const { root, triangles } = build("high");
    show(`${name}: ${triangles} triangles`, root, [-5, 0.9, 0]);
    for (const from of [
      [2.2, 1.3, 2.4],
      [-1.9, 1.5, -2.6],
      [0.4, 1.2, 3.4],
      [-0.5, 1.5, -3],
    ] as const)
      show(name, build("high").root, from, undefined, [620, 560]);
    for (const [part, from, at] of [
      ["drive", [-1.3, 0.7, -0.9], [0.33, -0.25, 0.5]],
      ["bar", [1.1, 1.7, -0.5], [1, 0.35, 0.55]],
      ["saddle", [1, 1.4, -1.2], [0.85, -0.35, 0.5]],
      ["front", [1.2, 0.7, 1.4], [0.5, 0.45, 0.62]],
    ] as const)
      show(part, build("high").root, from, [...at], [620, 500]);
    for (const [detail, level] of [
      ["medium", "lod1"],
      ["low", "lod2"],
    ]) {
      const bike = build(detail);
      show(`${level}: ${bike.triangles} triangles`, bike.root, [-3.6, 1.4, -3], undefined, [620, 480]);
    }
    for (const movedM of saddleMovesM[name])
      show(
        `saddle moved by ${Math.round(100 * movedM)} cm`,
        build("high", movedM).root,
        [-3, 1.1, -1.5],
        [0.75, -0.2, 0.9],
        [460, 480],
      );
    // A woman and a man on the bike. The pictures before have shown where the shortest and the tallest rider have the
    // saddle.
    for (const [label, drops, from] of [
      ["Lena", 0, [-4, 1.2, 0.6]],
      ["Tarek", 0, [-2, 1.7, -3.6]],
      ["Lena", 1, [2.4, 1.5, 3]],
    ] as const) {
      const rider = new RiderAvatar(botLooks[0], { label, bikeType: name }, real);
      while (real && real.bikes.pump(100));
      rider.setBikeLevel("medium");
      for (let i = 0; i < 60; i++)
        rider.update({ ...stillPose(), cadenceRpm: 80, powerW: 150, crankRad: 0.5, drops }, 0.1);
      show(`${name}, ridden by ${label}`, rider.root, from, [0.85, 0, 1.95], [620, 640]);
      rider.dispose();
    }
    // Pixels per metre at a distance of 40 m, as in a ride.
    const perMetre = ride.heightPx / 2 / Math.tan((ride.fovDegrees * Math.PI) / 360) / 40;
    show("at 40 m", build("medium").root, [-40, 1.5, 0], undefined, [2 * perMetre, 1.4 * perMetre].map(Math.round));
  }
};

/** What paint and chrome mirror: sky above and meadow below. */
const surroundings = new CanvasTexture(
  Object.assign(document.createElement("canvas"), { width: 64, height: 32 }),
  EquirectangularReflectionMapping,
);
surroundings.colorSpace = SRGBColorSpace;
const mirrored = (surroundings.image as HTMLCanvasElement).getContext("2d")!;
const shades = mirrored.createLinearGradient(0, 0, 0, 32);
for (const [at, shade] of [
  [0, "#7fa6d2"],
  [0.46, "#dfe8ef"],
  [0.5, "#8f9a6a"],
  [1, "#4c5a33"],
] as const)
  shades.addColorStop(at, shade);
mirrored.fillStyle = shades;
mirrored.fillRect(0, 0, 64, 32);

function look(
  caption: string,
  bike: Object3D,
  from: Vector3,
  at: Vector3,
  heightM: number,
  [width, height]: readonly number[],
): void {
  const camera = new PerspectiveCamera(
    (2 * Math.atan(heightM / 2 / from.distanceTo(at)) * 180) / Math.PI,
    width / height,
    0.05,
    500,
  );
  camera.position.copy(from);
  camera.lookAt(at);
  bike.traverse((part) => {
    part.castShadow = true;
  });
  const scene = daylight(2.5, bike);
  scene.environment = surroundings;
  scene.environmentIntensity = 0.7;
  addTile(caption, photograph(scene, camera, width, height));
  // Taken out before the scene is cleared: all bikes share their materials.
  scene.remove(bike);
  clear(scene);
}

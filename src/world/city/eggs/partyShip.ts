import { Color, Group, MeshBasicMaterial, MeshStandardMaterial } from "three";
import { capFace, ringFaces } from "../../mesh/solids";
import type { GroundPoint } from "../mesh/atlasMeshBuilder";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { partyShipSpot, partyShipX, partyShipYaw, partyShipZ } from "../sites/eggs";
import {
  type BuildCityEgg,
  eggColors,
  eggInstances,
  eggMesh,
  instancePose,
  lcgRandom,
  ownedMaterial,
} from "./eggScene";

const { red, white, blue, green, pink } = eggColors;
const yellow = 0xe8c22a;
const pennants = [red, yellow, blue, green, pink, white];
const shirts = [0xe03a3a, 0xf0c040, 0x3a8ad0, 0x40b060, 0xe060a0, 0xf4f1ea, 0x8a4ad0, 0x20c0c0];
const deckY = 4.45;
/** Distance in metres beyond which lights and dancers are too small to be seen. */
const farM = 600;

/** A ship with music, lights and dancers that goes up and down the river. */
export const buildPartyschiff: BuildCityEgg = function* (site, ctx) {
  const { w, kit, heightAt, roaming, disposables, late } = ctx;
  const isLow = kit.isPlain;
  const level = w.field.riverAt(site.x, site.z)?.alt ?? heightAt(site.x, site.z);
  const ship = Object.assign(new Group(), { name: "city-ei-partyschiff" });
  ship.userData.sight = null;
  roaming.group.add(ship);
  disposables.push({ dispose: () => ship.removeFromParent() });
  eggMesh(ctx, ship, (to) => addShip(to, isLow), kit.plain, "schiff", true);
  if (late()) yield;

  const shine = ownedMaterial(ctx, new MeshBasicMaterial({ name: "city-party-licht", vertexColors: true }));
  const lights = eggMesh(
    ctx,
    ship,
    (to) => {
      const bulbs = isLow ? 20 : 40;
      for (let i = 0; i < bulbs; i++) {
        const x = -13 + (24 * i) / bulbs;
        for (const [y, z] of [
          [5.42, -3.3],
          [5.42, 3.3],
          [3.95, 3.42],
        ])
          to.box(x - 0.05, y - 0.05, z - 0.05, x + 0.05, y + 0.05, z + 0.05, 0xffffff);
      }
    },
    shine,
    "lichter",
  );
  const mirror = ownedMaterial(
    ctx,
    new MeshStandardMaterial({
      color: 0xe8e8f0,
      metalness: 1,
      roughness: 0.15,
      emissive: 0xffffff,
      emissiveIntensity: 0.1,
    }),
  );
  const ball = eggMesh(
    ctx,
    ship,
    (to) => {
      to.ring(0, 0, -0.45, 0, 0.02, 0.45, 10, 0xffffff, { keepDown: true });
      to.ring(0, 0, 0, 0.45, 0.45, 0, 10, 0xffffff);
    },
    mirror,
    "discokugel",
  );
  ball.position.set(3, 8.9, 0);

  const random = lcgRandom(Math.round(site.d));
  const dancers = Array.from({ length: isLow ? 6 : 30 }, () => ({
    x: -12 + 18 * random(),
    z: -2.8 + 5.6 * random(),
    yaw: 2 * Math.PI * random(),
    phase: 6 * random(),
  }));
  const crowd = eggInstances(ctx, ship, kit.person, kit.tint, "menge", dancers.length);
  const colour = new Color();
  dancers.forEach((_, i) => crowd.setColorAt(i, colour.setHex(shirts[i % shirts.length])));

  const party = [lights, ball, crowd];
  const { place, angles, put } = instancePose();
  let shown = -1;
  const mover = {
    update(t: number) {
      const x = partyShipX(site, t);
      const z = partyShipZ(site, t);
      ship.position.set(x, level + 0.06 * Math.sin(0.8 * t), z);
      ship.rotation.set(0.012 * Math.sin(0.6 * t), partyShipYaw(t), 0);
      partyShipSpot.x = x;
      partyShipSpot.z = z;
      partyShipSpot.gesetzt = true;
      const isNear = (kit.cam.x - x) ** 2 + (kit.cam.z - z) ** 2 <= farM * farM;
      for (const part of party) part.visible = isNear || kit.cam.y < -10_000;
      if (!isNear) return;
      ball.rotation.y = 1.4 * t;
      const isNight = kit.night.value > 0.3;
      // By day, the lights keep one colour.
      const step = isNight ? Math.floor(2.1 * t) : -2;
      if (step !== shown) {
        shown = step;
        if (isNight) shine.color.setHSL((0.17 * step) % 1, 0.9, 0.6);
        else shine.color.setRGB(0.9, 0.8, 0.6);
      }
      mirror.emissiveIntensity = isNight ? 0.3 + 0.3 * Math.abs(Math.sin(6 * t)) : 0.1;
      for (let i = 0; i < dancers.length; i++) {
        const { x, z: across, yaw, phase } = dancers[i];
        place.set(x, deckY + 0.18 * Math.abs(Math.sin(2 * Math.PI * t + phase)), across);
        angles.set(0, yaw + 0.6 * Math.sin(0.7 * t + phase), 0.08 * Math.sin(Math.PI * t + phase));
        put(crowd, i);
      }
      crowd.instanceMatrix.needsUpdate = true;
    },
  };
  mover.update(0);
  roaming.movers.add(mover);
  disposables.push({
    dispose: () => {
      roaming.movers.delete(mover);
    },
  });
  yield;
};

const outline: readonly GroundPoint[] = [
  [-17, -3.2],
  [-17, 3.2],
  [12, 3.5],
  [17.5, 2],
  [20.5, 0],
  [17.5, -2],
  [12, -3.5],
];

function addShip(to: ColorMeshBuilder, isLow: boolean): void {
  const slice = (y0: number, y1: number, color: number, grow = 1, top?: number) => {
    const at = (y: number, scale: number) =>
      outline.map(([x, z]) => [x < 15 ? x : 15 + (x - 15) * scale, y, z * grow] as const);
    const n = outline.length;
    to.hull([...at(y0, 0.6), ...at(y1, 1)], [capFace(n, n), ...ringFaces(n, false)], color, { top });
  };
  slice(-0.9, 1.9, white, 1, 0xc9b48e);
  slice(0.9, 1.25, 0x1d3a6a, 1.01);
  to.box(-13, 1.9, -3, 11, 4.3, 3, white, { skipDown: true });
  to.box(-12.6, 2.7, -3.05, 10.6, 3.8, 3.05, 0x243848, { skipDown: true });
  to.box(-13.2, 4.3, -3.3, 11.2, deckY, 3.3, 0xc9b48e);
  for (const z of [-3.3, 3.3]) to.box(-13.2, deckY, z - 0.03, 11.2, 5.4, z + 0.03, white);
  for (const x of [-13.2, 11.2]) to.box(x - 0.03, deckY, -3.3, x + 0.03, 5.4, 3.3, white);
  to.box(7, deckY, -1.2, 9, 5.5, 1.2, 0x1b1b1d);
  to.box(7.3, 5.5, -0.8, 7.9, 5.58, 0.8, 0x6a6c70);
  for (const z of [-2, 2]) to.box(8, deckY, z - 0.45, 9, 6, z + 0.45, 0x242428);
  to.ring(3, 0, deckY, 9.5, 0.08, 0.05, 6, 0xdadada);
  addPennants(to, [-16.5, 2.2], [3, 9.3], isLow ? 7 : 14);
  addPennants(to, [3, 9.3], [19.5, 2.4], isLow ? 6 : 12);
}

function addPennants(
  to: ColorMeshBuilder,
  from: readonly [x: number, y: number],
  end: readonly [x: number, y: number],
  count: number,
): void {
  const at = (share: number) =>
    [from[0] + (end[0] - from[0]) * share, from[1] + (end[1] - from[1]) * share - 2.4 * share * (1 - share)] as const;
  for (let i = 0; i < count; i++) {
    const [a, b] = [at(i / count), at((i + 0.7) / count)];
    for (const way of [-1, 1])
      to.panel(
        [
          [a[0], a[1], 0],
          [b[0], b[1], 0],
          [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2 - 0.55, 0],
        ],
        pennants[i % pennants.length],
        [0, 0, way],
      );
    const next = at((i + 1) / count);
    to.beam([a[0], a[1], 0], [next[0], next[1], 0], 0.02, 0.02, 0x4a4a4e);
  }
}

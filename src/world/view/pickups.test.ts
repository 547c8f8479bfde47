import type { InstancedMesh } from "three";
import { expect, it } from "vitest";
import { hillyLoop } from "../../../tests/tools/hillyWorld";
import type { Pickup } from "../records";
import { PickupRings } from "./pickupRings";
import { SparkBursts } from "./sparkBursts";

const ring = (id: number, distM: number, more: Partial<Pickup> = {}): Pickup => ({
  id,
  distM,
  latM: 0,
  kind: "ring",
  taken: false,
  ...more,
});

it("shows the next eight rings and boosts, lets a taken ring flip away, and none on a side road", () => {
  const rings = new PickupRings(hillyLoop());
  const counts = (pickups: Pickup[], distM: number | null, time = 0) => {
    rings.update(pickups, 0, distM, time, 320);
    return rings.group.children.map((mesh) => (mesh as InstancedMesh).count);
  };
  const close = Array.from({ length: 12 }, (_, i) => ring(i, 1000 + 20 * i));
  expect(counts(close, 990)).toEqual([8, 0, 0, 0]);
  expect([counts([ring(0, 1000)], 1006), counts([ring(0, 1000)], 1007)]).toEqual([
    [1, 0, 0, 0],
    [0, 0, 0, 0],
  ]);
  const taken = close.map((pickup) => ({ ...pickup, taken: true, takenAt: 5 }));
  expect([counts(taken, 1010, 5.5), counts(taken, 1010, 6.31), counts(close, null)]).toEqual([
    [0, 4, 0, 0],
    [0, 0, 0, 0],
    [0, 0, 0, 0],
  ]);
  const boosts = [ring(0, 1000, { kind: "boost" }), ring(1, 1020, { kind: "boost", taken: true, takenAt: 5 })];
  expect(counts(boosts, 990, 5.5)).toEqual([0, 0, 1, 1]);
  rings.dispose();
});

it("lets sparks die", () => {
  const sparks = new SparkBursts(() => 0.5);
  sparks.spawn(0, 1, 0, 0xffd23a, 300);
  sparks.update(0.1);
  expect(sparks.points.visible).toBe(true);
  for (let i = 0; i < 10; i++) sparks.update(0.1);
  expect(sparks.points.visible).toBe(false);
  sparks.dispose();
});

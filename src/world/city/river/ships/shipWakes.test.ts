import { Vector3 } from "three";
import { expect, it } from "vitest";
import { bytesPerCall } from "../../../../../tests/tools/bytesPerCall";
import { emptyPlace } from "./shipLane";
import { ShipWakes, type WakingShip } from "./shipWakes";

const radiusM = 300;
/** A ship that goes round and round in a circle. */
const circling: WakingShip = {
  halfM: 20,
  beamM: 4,
  v: 3,
  at(timeS, out) {
    const angle = (3 * timeS) / radiusM;
    out.x = radiusM * Math.cos(angle);
    out.z = radiusM * Math.sin(angle);
    out.kurs = angle + Math.PI / 2;
    return out;
  },
};
const still: WakingShip = { ...circling, at: (_, out) => Object.assign(out, { x: 0, z: 0, kurs: 0 }) };

function foamOf(ship: WakingShip, camera = new Vector3()) {
  const wakes = new ShipWakes([ship], { value: 0 });
  wakes.update(1000, camera);
  const { position, color } = wakes.mesh.geometry.attributes;
  const place = new Vector3();
  const foam = Array.from({ length: position.count }, (_, i) => ({
    share: color.getW(i),
    fromMiddleM: place.fromBufferAttribute(position, i).applyMatrix4(wakes.mesh.matrix).length(),
  }));
  return { isShown: wakes.mesh.visible, foam: foam.filter(({ share }) => share > 0.01) };
}

it("a wake follows its ship's way around a bend, and is gone where it ends", () => {
  const { foam } = foamOf(circling);
  expect(foam.length).toBeGreaterThan(30);
  // A straight wake of that length would lie 25 m aside.
  const middle = foam.reduce((sum, { fromMiddleM }) => sum + fromMiddleM, 0) / foam.length;
  expect(Math.abs(middle - radiusM)).toBeLessThan(3);
});

it("a ship that lies still or is far away has none", () => {
  expect(foamOf(still).foam).toEqual([]);
  expect(foamOf(circling, new Vector3(5000, 0, 0)).isShown).toBe(false);
});

it("a wake fades before it is gone", () => {
  const strongest = (awayM: number) =>
    Math.max(...foamOf(circling, new Vector3(awayM, 0, 0)).foam.map(({ share }) => share));
  const { x } = circling.at(1000, emptyPlace());
  expect(strongest(x + 690)).toBeLessThan(0.1);
  expect(strongest(x + 400)).toBeGreaterThan(0.5);
});

it("wakes leave no garbage", () => {
  const wakes = new ShipWakes([circling, circling], { value: 0 });
  const camera = new Vector3();
  let timeS = 0;
  expect(bytesPerCall(() => wakes.update((timeS += 0.02), camera))).toBeLessThan(400);
});

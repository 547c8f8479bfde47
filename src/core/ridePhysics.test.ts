import { expect, it } from "vitest";
import {
  airDensity,
  cornerSpeed,
  dragGradeOffset,
  integrateSpeed,
  leanAngle,
  resistiveForce,
  rollingGradeOffset,
  speedForPower,
} from "./ridePhysics";
import { defaultRiderModel, dragArea, ridingPosition, rollingResistance } from "./riderModel";

const rider = defaultRiderModel;

it.each([
  { ride: "250 W on the flat", powerW: 250, gradePct: 0, kmh: 36.86 },
  { ride: "250 W up 5 %", powerW: 250, gradePct: 5, kmh: 17.63 },
  { ride: "60 W up 10 %", powerW: 60, gradePct: 10, kmh: 2.5 },
  { ride: "rolling down 8 %", powerW: 0, gradePct: -8, kmh: 69.5 },
  { ride: "no power on the flat", powerW: 0, gradePct: 0, kmh: 0 },
])("$ride settles at $kmh km/h", ({ powerW, gradePct, kmh }) => {
  expect(speedForPower(rider, powerW, gradePct) * 3.6).toBeCloseTo(kmh, kmh === 69.5 ? 1 : 2);
  const settledMs = integrateSpeed(rider, 5, powerW, gradePct, 600);
  expect(settledMs * 3.6).toBeCloseTo(kmh, 1);
});

it.each([
  { speedMs: 6.9, gradePct: 0, cdaM2: 0.4, position: "hoods" },
  { speedMs: 8.9, gradePct: 0, cdaM2: 0.32, position: "drops" },
  { speedMs: 18.1, gradePct: 0, cdaM2: 0.32, position: "drops" },
  { speedMs: 18.1, gradePct: -3, cdaM2: 0.295, position: "drops" },
  { speedMs: 18.1, gradePct: -4, cdaM2: 0.27, position: "tuck" },
])("at $speedMs m/s on $gradePct % the rider sits in the $position", ({ speedMs, gradePct, cdaM2, position }) => {
  expect(dragArea(rider, speedMs, gradePct)).toBeCloseTo(cdaM2, 6);
  expect(ridingPosition(speedMs, gradePct)).toBe(position);
  expect(dragArea({ ...rider, posture: "fixed", cdaM2: 0.5 }, speedMs, gradePct)).toBe(0.5);
});

it("starts, rolls and brakes without creeping or running away", () => {
  const after = (speedMs: number, gradePct: number, stepS: number, brake = 0, powerW = 0) =>
    integrateSpeed(rider, speedMs, powerW, gradePct, stepS, 0, brake);
  expect(after(0, 0, 10)).toBe(0);
  // Weak riders soon reach what they can hold: their legs may rest for a moment every few seconds.
  expect(after(0, 10, 3, 0, 60)).toBeCloseTo(0.69, 2);
  // Nobody gets going more slowly than somebody weaker.
  const starts = [60, 80, 90, 150, 250].map((powerW) => after(0, 10, 5, 0, powerW));
  expect(starts).toEqual(starts.toSorted((a, b) => a - b));
  // From 1.5 m/s on, riders start with the force that their power has at 1 m/s.
  expect(after(0, 10, 1, 0, 130)).toBeCloseTo(0.5, 1);
  // A trainer at rest may report this much.
  expect(after(0, 10, 10, 0, 4)).toBe(0);
  expect(after(0, -3, 1)).toBeGreaterThan(0.2);
  expect(after(40, 0, 0)).toBe(33);
  expect(after(10, 0, 1) - after(10, 0, 1, 1)).toBeCloseTo(5, 0);
  expect(after(0, -3, 0.05, 1)).toBeGreaterThan(0);
  expect([after(10, 0, 1, NaN, NaN), after(10, 0, 1, 0, -50)]).toEqual([after(10, 0, 1), after(10, 0, 1)]);
});

it("lets turning parts slow the start, and weigh nothing", () => {
  const heavyWheels = { ...rider, rotKg: 20 };
  expect(integrateSpeed(heavyWheels, 0, 250, 0, 5)).toBeLessThan(integrateSpeed(rider, 0, 250, 0, 5) - 0.2);
  expect(resistiveForce(heavyWheels, 5, 8)).toBe(resistiveForce(rider, 5, 8));
});

it("turns thin air and rough ground into grade", () => {
  expect([airDensity(-1000), airDensity(20_000)]).toEqual([airDensity(-500), airDensity(9000)]);
  expect(airDensity(2000) / airDensity(0)).toBeCloseTo(0.8217, 3);
  expect(dragGradeOffset(rider, 10, 0, 0.7)).toBeCloseTo(-0.722, 3);
  expect(Object.values(rollingResistance).map((crr) => rollingGradeOffset(crr))).toEqual([0, 0.6, 0.4, 1.5]);
});

it("takes corners no faster than 45° of lean allow", () => {
  expect([0, -5, NaN, Infinity].map((radiusM) => cornerSpeed(radiusM))).toEqual([0, 0, 0, Infinity]);
  expect(leanAngle(cornerSpeed(20), 1 / 20)).toBeCloseTo(Math.PI / 4);
  expect(leanAngle(30, -1 / 20)).toBe(-Math.PI / 4);
});

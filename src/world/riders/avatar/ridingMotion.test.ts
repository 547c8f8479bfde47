import { expect, it } from "vitest";
import type { AvatarPose } from "../../records";
import { RidingMotion } from "./ridingMotion";
import { stillPose } from "./stillPose";

const riding: AvatarPose = { ...stillPose(), cadenceRpm: 80, speedMs: 8 };
const degree = Math.PI / 180;

function after(seconds: number, ride: Partial<AvatarPose>, motion = new RidingMotion("Lena", false)) {
  for (let i = 0; i < 20 * seconds; i++) motion.advance({ ...riding, ...ride }, { wheelRadius: 0.34 }, 0.05);
  return motion.pose;
}

it("leaves the saddle for hard work, takes the hands out of the drops for it, and rocks the bike below an upright body", () => {
  const motion = new RidingMotion("Lena", false);
  expect(after(4, { powerW: 339, cadenceRpm: 70, drops: 1, tuck: 0.5 }, motion)).toMatchObject({
    stand: 0,
    drops: 1,
    tuck: 0.5,
    rockRad: 0,
  });
  const pose = after(4, { powerW: 340, cadenceRpm: 70, crankRad: Math.PI / 2, drops: 1, tuck: 0.5 }, motion);
  expect(pose.stand).toBeCloseTo(1, 3);
  expect([pose.drops, pose.tuck]).toEqual([expect.closeTo(0, 3), expect.closeTo(0, 3)]);
  expect(pose.rockRad).toBeCloseTo(0.09, 3);
  expect(pose.rockRad + pose.swayRad).toBeLessThan(0.05);
  expect(after(4, { powerW: 300, cadenceRpm: 70, drops: 1 }, motion).stand).toBeCloseTo(0, 3);
});

it("rests when nobody pedals, and breathes harder the harder they work", () => {
  const breaths = (powerW: number, cadenceRpm: number) => {
    const motion = new RidingMotion("Lena", false);
    after(10, { powerW, cadenceRpm, standing: false }, motion);
    let [deepest, count, before] = [0, 0, 0];
    let isRising = false;
    for (let i = 0; i < 1200; i++) {
      const { breath } = after(0.05, { powerW, cadenceRpm, standing: false }, motion);
      if (isRising && breath < before) count++;
      isRising = breath > before;
      deepest = Math.max(deepest, (before = breath));
    }
    return { deepest, count };
  };
  expect(breaths(450, 5)).toEqual({ deepest: expect.closeTo(0.6, 2), count: expect.closeTo(15, -1) as number });
  expect(breaths(450, 80)).toEqual({ deepest: expect.closeTo(1, 2), count: expect.closeTo(36, -1) as number });
  expect(after(4, { powerW: 450, cadenceRpm: 5, standing: false, crankRad: 1 }).swayRad).toBe(0);
});

it("lets others look about now and then, each at a moment of their own", () => {
  const looks = (name: string, looksAbout: boolean) => {
    const motion = new RidingMotion(name, looksAbout);
    return Array.from({ length: 1200 }, () => ({ ...after(0.5, {}, motion) })).map(({ headYaw, headPitch }) => [
      headYaw / degree,
      headPitch / degree,
    ]);
  };
  const [lena, jonas, own] = [looks("Lena", true), looks("Jonas", true), looks("Lena", false)];
  for (const seen of [lena, jonas]) {
    const glancing = seen.filter(([yaw, pitch]) => yaw !== 0 || pitch !== 0);
    expect(glancing.length / seen.length).toBeGreaterThan(0.01);
    expect(glancing.length / seen.length).toBeLessThan(0.4);
    expect(Math.max(...seen.map(([yaw]) => Math.abs(yaw)))).toBeLessThanOrEqual(12);
    expect(Math.max(...seen.map(([, pitch]) => pitch))).toBeLessThanOrEqual(8);
  }
  expect(lena).not.toEqual(jonas);
  expect(own.flat().every((angle) => angle === 0)).toBe(true);
});

import { expect, it } from "vitest";
import { seededRandom } from "../../../core/random";
import { ParticleBuffer } from "./particleBuffer";
import { Rockets } from "./rockets";

it("burst where the camera looks, also when it turns round while they rise", () => {
  const sky = new ParticleBuffer(300);
  const rockets = new Rockets(new ParticleBuffer(300), sky, new ParticleBuffer(6), seededRandom(1));
  const heard: number[] = [];
  rockets.onLaunch = (burstInS) => {
    heard.push(burstInS);
  };
  for (let i = 0; i < 5; i++) rockets.add(0.1 * i);
  for (let time = 0; time < 2; time += 0.05) rockets.update(time, 0, 2, 0, 0, time < 0.7 ? 1 : -1, 0, 0, 0, 0);
  expect(heard.length).toBe(5);
  const aheadM = Array.from({ length: sky.used }, (_, i) => -sky.pos[3 * i + 2]);
  expect([aheadM.length, Math.min(...aheadM) > 20]).toEqual([300, true]);
});

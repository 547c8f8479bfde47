import { expect, it } from "vitest";
import { leg, mountains, shoreLength, woods } from "./lakeShapes";

it.each([
  { name: "mountains", land: mountains() },
  { name: "woods", land: woods() },
])("passes by without a seam: $name", ({ land }) => {
  const heights = new Map([...land.matchAll(/L(\S+) ([\d.]+)/g)].map(([, x, y]) => [Number(x), y]));
  expect(heights.size).toBeGreaterThan(200);
  for (const [x, y] of heights) expect(heights.get((x + shoreLength) % (2 * shoreLength)) ?? y).toBe(y);
  expect(heights.get(2 * shoreLength)).toBe(heights.get(0));
});

it("bends the knee forwards and never stretches a leg", () => {
  for (let turn = 0; turn < 1; turn += 0.05) {
    const [hip, knee, pedal] = leg(turn);
    expect(Math.hypot(knee.x - hip.x, knee.y - hip.y)).toBeCloseTo(41);
    expect(Math.hypot(pedal.x - knee.x, pedal.y - knee.y)).toBeCloseTo(46);
    const shareDown = (knee.y - hip.y) / (pedal.y - hip.y);
    expect(knee.x).toBeGreaterThan(hip.x + shareDown * (pedal.x - hip.x));
  }
});

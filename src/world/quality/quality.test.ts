import { describe, expect, it } from "vitest";
import { deviceTier, fitTierToScreen, type DeviceInfo } from "./deviceTier";
import { cleanRendererName, gpuTierFromName } from "./gpuName";
import { qualityPreset } from "./preset";
import { RenderScaler, type ScalerAction } from "./renderScaler";
import { capPixelRatio, resolveTier } from "./tiers";

it.each([
  ["AMD Radeon RX 580", "high"],
  ["AMD Radeon RX 7600", "ultra"],
  ["Adreno (TM) 650", "high"],
  ["Adreno (TM) 619", "medium"],
  ["Adreno (TM) 506", "low"],
  ["Mali-G57", "medium"],
  ["Mali-G710", "high"],
  ["Apple M2 Max", "ultra"],
  ["Apple GPU", "high"],
  ["Intel(R) Iris(R) Xe Graphics", "high"],
  ["Intel(R) UHD Graphics 620", "medium"],
  ["llvmpipe (LLVM 15)", "low"],
  ["AMD Radeon 780M", "high"],
  ["", undefined],
  ["Something new", undefined],
])("rates %s as %s", (renderer, tier) => {
  expect(gpuTierFromName(renderer)).toBe(tier);
});

it("names a chip as people do", () => {
  expect(
    cleanRendererName("ANGLE (NVIDIA, NVIDIA GeForce RTX 3060 (0x00002504) Direct3D11 vs_5_0 ps_5_0, D3D11)"),
  ).toBe("NVIDIA GeForce RTX 3060");
  expect(cleanRendererName("ANGLE (Intel, Mesa Intel(R) UHD Graphics 620 (KBL GT2), OpenGL 4.6)")).toBe(
    "Mesa Intel UHD Graphics 620 (KBL GT2)",
  );
});

it("lets the weakest part of a machine decide, and a large screen ask for more", () => {
  const desktop: DeviceInfo = { renderer: "", mobile: false, cores: 8, memoryGb: undefined, benchMs: undefined };
  expect(deviceTier(desktop)).toBe("high");
  expect(deviceTier({ ...desktop, benchMs: 0.5 })).toBe("ultra");
  expect(deviceTier({ ...desktop, benchMs: 0.5, memoryGb: 4 })).toBe("medium");
  expect(fitTierToScreen("high", 6, 1280, 720, 1, false)).toBe("medium");
  expect(fitTierToScreen("ultra", 0.5, 3840, 2160, 2, false)).toBe("high");
  expect(capPixelRatio(2, 1920, 1080, 3)).toBeCloseTo(1.2, 2);
  expect([resolveTier(2, "ultra", "low"), resolveTier(1, "ultra", "low"), resolveTier("auto", "low", "ultra")]).toEqual(
    ["ultra", "medium", "low"],
  );
});

it("hands out presets that can be changed without harm, plainer on phones", () => {
  qualityPreset("high", false).veg.grass = 0;
  expect(qualityPreset("high", false).veg.grass).toBe(56);
  expect(qualityPreset("ultra", true)).toMatchObject({
    ao: false,
    shadowNearR: 18,
    waterReflections: true,
    pixelRatioMax: 1.5,
    veg: { shadowR: 100 },
  });
});

describe("the render scaler", () => {
  /** Runs a scaler and returns its actions with the second in which they came. `frameMs` may depend on the scale. */
  function run(
    scaler: RenderScaler,
    seconds: number,
    frameMs: (scale: number) => number,
    canUp = true,
  ): [at: number, ScalerAction][] {
    const actions: [number, ScalerAction][] = [];
    for (let time = 0; time < seconds;) {
      const dt = frameMs(scaler.scale) / 1000;
      time += dt;
      const action = scaler.push(dt, time, true, canUp);
      if (action) actions.push([Math.round(time), action]);
    }
    return actions;
  }

  it("climbs step by step while there is room", () => {
    const scaler = new RenderScaler();
    scaler.scale = 0.7;
    expect(run(scaler, 28, () => 1000 / 128)).toEqual([
      [7, { kind: "scale", scale: 0.8 }],
      [11, { kind: "scale", scale: 0.9 }],
      [15, { kind: "scale", scale: 1 }],
      [27, { kind: "tier", step: 1 }],
    ]);
  });

  it("draws fewer pixels as long as that helps", () => {
    const scales = run(new RenderScaler(), 25, (scale) => 40 * scale ** 2).map(
      ([, action]) => action.kind === "scale" && action.scale,
    );
    expect(scales.slice(0, 2)).toEqual([0.85, 0.72]);
  });

  it("takes back what didn't help, and tries a plainer tier then", () => {
    expect(run(new RenderScaler(), 16, () => 40).map(([, action]) => action)).toEqual([
      { kind: "scale", scale: 0.85 },
      { kind: "scale", scale: 1 },
      { kind: "tier", step: -1 },
      { kind: "tier", step: 1 },
    ]);
  });

  it("forgives a single hitch", () => {
    const scaler = new RenderScaler({ warmupS: 0 });
    for (let i = 0; i < 60; i++) scaler.push(i === 30 ? 0.2 : 0.016, i, true, true);
    expect(scaler.lastAvgMs).toBeCloseTo(16, 5);
  });
});

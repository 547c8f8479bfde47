import { DirectionalLight, RedFormat, Vector3, WebGLRenderTarget } from "three";
import { expect, it } from "vitest";
import { qualityPreset } from "../../quality/preset";
import { cascadeExtent, lightMarginM, shadowCascadeSpec } from "./cascadeSpec";
import { SunShadowCascades } from "./sunShadowCascades";

it("sizes its maps by the tier", () => {
  expect(shadowCascadeSpec(qualityPreset("low", false))).toBeUndefined();
  expect(shadowCascadeSpec(qualityPreset("medium", false))).toEqual({
    near: { size: 2048, r: 48, ahead: expect.closeTo(19.2, 5), h: 16, every: 1, soft: 2.2 },
  });
  expect(shadowCascadeSpec(qualityPreset("ultra", false))).toMatchObject({
    near: { size: 4096, r: 22, soft: expect.closeTo(3.51, 2) },
    far: { r: 150, ahead: 90, every: 2 },
  });
});

it("reaches further for a low sun", () => {
  expect([lightMarginM(0.9), lightMarginM(0.01)]).toEqual([expect.closeTo(53.3, 1), 340]);
  expect(cascadeExtent({ x: 0, y: 1, z: 0 }, 18, 8)).toEqual({ hx: 18, hy: 18, depth: 8 });
});

it("says when materials need other programs, and stays on whole texels", () => {
  const sun = new DirectionalLight();
  const cascades = new SunShadowCascades(sun);
  const use = (tier: "low" | "medium" | "high" | "ultra") =>
    cascades.configure(shadowCascadeSpec(qualityPreset(tier, false)));
  expect([use("medium"), use("high"), use("ultra"), use("high"), use("low")]).toEqual([true, true, false, false, true]);
  use("high");
  const sunDir = new Vector3(0.3, 0.5, 0.4).normalize();
  const across = new Vector3(0, 1, 0).cross(sunDir).normalize();
  const texelM = 36 / 2048;
  for (const x of [0, 0.004, 0.3, 7.77]) {
    cascades.update(new Vector3(x, 1, 2), new Vector3(1, 0, 0), sunDir);
    const texels = sun.target.position.dot(across) / texelM;
    expect(Math.abs(texels - Math.round(texels))).toBeLessThan(1e-4);
  }
});

it("lets three.js make maps with one byte of colour for each texel", () => {
  const sun = new DirectionalLight();
  const cascades = new SunShadowCascades(sun);
  for (const { shadow } of [sun, cascades.far]) {
    shadow.map = new WebGLRenderTarget(4, 4);
    expect(shadow.map.texture.format).toBe(RedFormat);
  }
});

import { PerspectiveCamera } from "three";
import { afterEach, expect, it, vi } from "vitest";
import { StepRunner } from "../../core/steps";
import type { BuildSite } from "../landscape/buildSite";
import { buildWorldLayout } from "../landscape/worldLayout";
import { qualityPreset } from "../quality/preset";
import { bakedStyles } from "../riders/crowd/bake/bakedStyles";
import { routeCatalog } from "../routes/catalog";
import { createCity } from "./createCity";

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

it("stands after 12 s where a slow line brings its people later", async () => {
  const layout = buildWorldLayout(routeCatalog.find(({ city }) => city)!);
  vi.spyOn(bakedStyles, "get").mockReturnValue(new Promise(() => {}));
  vi.useFakeTimers();
  const site = {
    layout,
    camera: new PerspectiveCamera(),
    preset: qualityPreset("medium", true),
    heightAt: () => 0,
    groundAt: () => 0,
  } as unknown as BuildSite;
  const building = new StepRunner(createCity(site), () => 0);
  let waitedMs = 0;
  for (; !building.runUntil(1) && waitedMs < 60_000; waitedMs += 100) await vi.advanceTimersByTimeAsync(100);
  expect(building.result?.group?.children.length).toBeGreaterThan(0);
  expect(waitedMs).toBeLessThan(13_000);
  building.result?.dispose();
});

import { expect, it } from "vitest";
import type { Span } from "../records";
import { SurfaceSampler, type SurfaceSource } from "./surfaceSampler";

const bridge: Span = [300, 340];
const country: SurfaceSource = {
  length: 1000,
  loop: true,
  shoulder: "gravel",
  deck: "concrete",
  tunnels: [[500, 600]],
  cobble: [[0, 50]],
  bridges: (from, to) => (to >= bridge[0] && from <= bridge[1] ? [bridge] : []),
  extra: [
    { span: [40, 100], kind: "gravel" },
    { span: [90, 120], kind: "wood" },
  ],
};
const city: SurfaceSource = { ...country, shoulder: "curb", deck: "metal" };

it.each([
  ["asphalt", country, 200, false, "asphalt", false, false],
  ["beside it", country, 200, true, "gravel", false, false],
  ["on a city's pavement", city, 200, true, "cobble", false, false],
  ["cobbles before all else", country, 45, false, "cobble", false, false],
  ["of two other surfaces the first", country, 95, false, "gravel", false, false],
  ["past the lap's end", country, 1110, false, "wood", false, false],
  ["past the end of a road that doesn't come back", { ...country, loop: false }, 1010, false, "asphalt", false, false],
  ["a bridge's edge", country, 340, true, "asphalt", true, false],
  ["near a bridge", country, 340.5, true, "gravel", false, false],
  ["a city's bridge", city, 300, false, "metal", true, false],
  ["in a tunnel", country, 600, false, "asphalt", false, true],
  ["on a side road", country, null, false, "asphalt", false, false],
  ["beside a side road", country, NaN, true, "gravel", false, false],
] as const)("knows what tyres roll on: %s", (_, source, distM, offRoad, surface, deck, tunnel) => {
  expect(new SurfaceSampler(source).at(distM, offRoad)).toEqual({ surface, deck, tunnel });
});

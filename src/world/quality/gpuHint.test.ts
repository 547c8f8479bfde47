import { expect, it } from "vitest";
import { FakeStorage } from "../../../tests/tools/fakeStorage";
import { TextStore } from "../../core/storage";
import {
  browserProgram,
  closeGpuHint,
  gpuBannerState,
  isIntegratedGpu,
  rememberGuideStart,
  type GpuBrowser,
} from "./gpuHint";

const chrome = "Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/138.0.0.0 Safari/537.36";
const weak: GpuBrowser = { agent: chrome, renderer: "AMD Radeon 780M" };
const strong: GpuBrowser = { agent: chrome, renderer: "AMD Radeon RX 7600" };

it.each([
  ["Intel(R) Arc(TM) A770", false],
  ["Intel Arc Pro B50", false],
  ["Intel(R) Arc(TM) Graphics", true],
  ["Intel(R) Iris(R) Xe Graphics", true],
  ["AMD Radeon 780M", true],
  ["AMD Radeon(TM) Graphics", true],
  ["AMD Radeon(TM) Vega 8 Graphics", true],
  ["AMD Radeon RX Vega 64", false],
  ["AMD Radeon RX 7600", false],
  ["AMD Radeon HD 7700M", false],
  ["NVIDIA GeForce RTX 3060", false],
  ["", false],
])("%s shares the processor's chip: %s", (renderer, expected) => {
  expect(isIntegratedGpu(renderer)).toBe(expected);
});

it.each([
  [`${chrome} Edg/138.0.0.0`, "Microsoft Edge", true],
  [`${chrome} OPR/120.0.0.0`, "Opera", false],
  [chrome, "Google Chrome", true],
  ["Mozilla/5.0 (Windows NT 10.0) Gecko/20100101 Firefox/140.0", "Firefox", true],
  ["Other", undefined, false],
])("%s is %s", (agent, name, hasFile) => {
  expect([browserProgram(agent)?.name, browserProgram(agent)?.file !== undefined]).toEqual([name, hasFile]);
});

it("offers help, and looks whether it did", () => {
  const store = new TextStore(() => new FakeStorage());
  const state = (browser: GpuBrowser, atS = 0) => gpuBannerState(browser, atS * 1000, store);
  expect([
    state(weak),
    state(strong),
    state({ ...weak, agent: `${chrome} Electron/37.0.0` }),
    state({ ...weak, agent: "Mozilla/5.0 (X11; Linux x86_64) Chrome/138.0" }),
  ]).toEqual(["hint", undefined, undefined, undefined]);
  rememberGuideStart(weak, 0, store);
  expect([
    state(weak, 119),
    state(weak, 120),
    state(weak, 121),
    state(strong, 1),
    state({ ...strong, renderer: "" }, 121),
  ]).toEqual(["hint", "hint", "still", "done", undefined]);
  closeGpuHint(store);
  expect([state(weak, 121), state(strong, 121)]).toEqual([undefined, undefined]);
});

it.each(["null", "7", "{", '{"renderer":"AMD Radeon 780M"}', '{"renderer":1,"at":0}'])(
  "takes a stored guide start of %s for none",
  (text) => {
    const store = new TextStore(() => new FakeStorage({ "tarnwell.gpuGuide.start": text }));
    expect(gpuBannerState(weak, 1e12, store)).toBe("hint");
  },
);

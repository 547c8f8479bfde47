import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { setLanguage } from "../../i18n/translate";
import { runBackHandlers } from "../../ui/navigation/backStack";
import { GpuBanner } from "./GpuBanner";
import { GpuSettingsRow } from "./GpuSettingsRow";
import "../../ui/styles/index.css";

const edge = "Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/138.0.0.0 Safari/537.36 Edg/138.0.0.0";
const weak = {
  agent: edge,
  renderer: "ANGLE (Intel, Intel(R) Iris(R) Xe Graphics (0x00009A49) Direct3D11 vs_5_0 ps_5_0, D3D11)",
};
const strong = {
  agent: edge,
  renderer: "ANGLE (NVIDIA, NVIDIA GeForce RTX 3060 (0x00002504) Direct3D11 vs_5_0 ps_5_0, D3D11)",
};

let root: Root;
const show = (screen: React.ReactNode) => flushSync(() => root.render(screen));
const button = (name: string) => page.getByRole("button", { name, exact: true });
const link = (name: string) => page.getByRole("link", { name, exact: true });

beforeEach(() => {
  setLanguage("de");
  root = createRoot(document.body.appendChild(document.createElement("div")));
});

afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
  localStorage.clear();
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
  setLanguage("system");
});

it("leads through the switch, and says at the next visit that it worked", async () => {
  const copied = vi.spyOn(navigator.clipboard, "writeText").mockResolvedValue();
  show(<GpuBanner browser={weak} />);
  await button("Anleitung").click();
  await expect.element(link("Einstellungen öffnen")).toHaveFocus();
  await button("Kopieren").click();
  await expect.element(button("Kopiert")).toBeVisible();
  expect(copied).toHaveBeenCalledWith("C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe");
  flushSync(() => {
    expect(runBackHandlers()).toBe(true);
  });
  expect(page.getByRole("dialog").query()).toBeNull();
  expect(runBackHandlers()).toBe(false);

  show(<GpuBanner key="restarted" browser={strong} />);
  await expect
    .element(page.getByRole("status"))
    .toHaveTextContent("Geschafft: Die Radwelt läuft jetzt auf NVIDIA GeForce RTX 3060.");
  await button("OK").click();
  show(<GpuBanner key="later" browser={weak} />);
  expect(page.getByRole("status").query()).toBeNull();
});

it("shows everybody their chip in the settings, and help only to those whom it helps", async () => {
  vi.stubEnv("VITE_WINDOWS_SETUP", "https://tarnwell.test/setup.exe");
  show(<GpuSettingsRow browser={weak} />);
  await expect.element(page.getByText("Intel Iris Xe Graphics")).toBeVisible();
  await expect.element(link("Windows-App laden")).toHaveAttribute("href", "https://tarnwell.test/setup.exe");
  show(<GpuSettingsRow key="desktop" browser={{ ...weak, agent: `${edge} Electron/37.0.0` }} />);
  await expect.element(page.getByText("Intel Iris Xe Graphics")).toBeVisible();
  expect([...document.querySelectorAll("button, a")]).toEqual([]);
  show(<GpuSettingsRow key="unknown" browser={{ agent: edge, renderer: "" }} />);
  expect(document.body.textContent).toBe("");
});

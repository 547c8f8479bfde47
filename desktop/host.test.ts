import { once } from "node:events";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import type { Page } from "playwright";
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { SimulatedRadio } from "../tests/tools/bleRadio";
import { app, BrowserWindow, opened, protocol, session } from "../tests/tools/electronShim";
import { startHost } from "./host";

const site = mkdtempSync(join(tmpdir(), "tarnwell-site-"));
writeFileSync(
  join(site, "index.html"),
  `<!doctype html><title>Home</title>
  <a href="https://example.org/here">here</a> <a href="http://example.org/plain">plain</a> <a href="app://tarnwell.example.org/">longer</a>
  <a href="https://example.org/new" target="_blank">new</a> <a href="ms-settings:bluetooth" target="_blank">system</a>
  <button>Connect</button><script src="page.js"></script>`,
);
writeFileSync(
  join(site, "page.js"),
  `
  globalThis.links = [];
  addEventListener("tarnwell-link", ({ detail }) => links.push(detail));
  document.querySelector("button").onclick = () => navigator.bluetooth.requestDevice({ acceptAllDevices: true })
    .then(({ name }) => { document.title = name; }, (error) => { document.title = error; });`,
);

let window: BrowserWindow;
let page: Page;

async function start(...args: string[]): Promise<void> {
  startHost(site, args);
  await vi.waitUntil(() => BrowserWindow.getAllWindows().length === 1, { timeout: 20_000 });
  [window] = BrowserWindow.getAllWindows();
  page = await window.webContents.page;
  await page.getByRole("button").waitFor();
}
beforeAll(() => {
  vi.stubEnv("VITE_ACCOUNT_SERVICE", "https://ride.example/konto/v1");
  vi.stubEnv("VITE_GROUP_SERVICE", "ws://ride.example/live");
  return start("Tarnwell.exe", "tarnwell://group/ABC-123/");
});
afterAll(async () => {
  await app.forget();
  rmSync(site, { recursive: true });
});

it("opens the page of a link that starts the program, and hands over those that come later", async () => {
  expect(await page.evaluate(() => location.hash)).toBe("#g=ABC-123");
  window.minimize();
  for (const link of [
    "tarnwell://friend/abcdef/",
    "tarnwell://strava?strava=1&key='\"</script>",
    "tarnwell://strava",
    "tarnwell://friend/abc",
  ]) {
    app.emit("second-instance", {}, ["Tarnwell.exe", link]);
  }
  await expect
    .poll(() => page.evaluate("links"))
    .toEqual(["tarnwell://friend/abcdef", "strava=1&key='%22%3C/script%3E", ""]);
  expect(window.isMinimized()).toBe(false);
});

it("turns F11 into full screen, without the page", async () => {
  await page.evaluate(() => {
    addEventListener("keydown", ({ key }) => {
      document.title = key;
    });
  });
  const press = (type: "keyDown" | "keyUp", keyCode: string) => window.webContents.sendInputEvent({ type, keyCode });
  await press("keyDown", "F11");
  await press("keyUp", "F11");
  expect([window.isFullScreen(), await page.title()]).toEqual([true, "Home"]);
  await press("keyDown", "F10");
  expect([window.isFullScreen(), await page.title()]).toEqual([true, "F10"]);
});

it("lets the rider choose among the Bluetooth devices, and pairs without a PIN only", async () => {
  const radio = new SimulatedRadio(await page.context().browser()!.newBrowserCDPSession(), async () =>
    page.mainFrame(),
  );
  await radio.start();
  await radio.add({ address: "AA:00:00:00:00:01", name: "Trainer", services: {} });
  await page.getByText("Connect").click();
  await expect.poll(() => BrowserWindow.getAllWindows()).toHaveLength(2);
  const [, picker] = BrowserWindow.getAllWindows();
  const preferences = BrowserWindow.getAllWindows().map(({ options }) => ({ ...options.webPreferences, preload: "" }));
  const asAnyPage = { preload: "", contextIsolation: true, sandbox: true, nodeIntegration: false, spellcheck: false };
  expect(preferences).toEqual([{ ...asAnyPage, disableBlinkFeatures: "WebShare" }, asAnyPage]);
  // The emulation leaves the name out until a page has chosen. The window may be gone before the mouse is released.
  await (
    await picker.webContents.page
  )
    .getByText("Unbekanntes Gerät")
    .click()
    .catch(() => {});
  await expect.poll(() => page.title()).toBe("Trainer");
  await radio.stop();

  const pairs = (["confirm", "confirmPin", "providePin"] as const).map((pairingKind) => {
    let isConfirmed: boolean | undefined;
    session.defaultSession.pairingHandler?.({ deviceId: "1", pairingKind, frame: null }, ({ confirmed }) => {
      isConfirmed = confirmed;
    });
    return isConfirmed;
  });
  expect(pairs).toEqual([true, false, false]);
});

it("keeps its windows to its own pages, and sends only https out to the browser", async () => {
  // Waits until the host has heard of each click: the next one would otherwise break off its navigation.
  for (const name of ["here", "plain"])
    await Promise.all([once(window.webContents, "will-navigate"), page.getByText(name).click()]);
  for (const name of ["longer", "new", "system"]) await page.getByText(name).click();
  await expect.poll(() => opened).toEqual(["https://example.org/here", "https://example.org/new"]);
  expect(page.url()).toMatch(/#g=ABC-123$/);
});

it("lets its page reach the services of this build, and none without encryption beyond this machine", async () => {
  const policy = await page.evaluate(() => fetch("/").then(({ headers }) => headers.get("content-security-policy")));
  expect(policy).toContain("; connect-src 'self' blob: https://ride.example https://www.strava.com; ");
});

it.each([
  { permission: "notifications", from: "app://tarnwell/#g=ABC234", allowed: true },
  { permission: "screen-wake-lock", from: "app://tarnwell/", allowed: true },
  { permission: "geolocation", from: "app://tarnwell/", allowed: false },
  { permission: "notifications", from: "app://picker/", allowed: false },
  { permission: "notifications", from: "app://tarnwell.example.org/", allowed: false },
] as const)("answers $from that asks for $permission with $allowed", ({ permission, from, allowed }) => {
  const { permissionCheck, permissionRequest } = session.defaultSession;
  const details = { isMainFrame: true, requestingUrl: from };
  let isGranted: boolean | undefined;
  permissionRequest?.(
    undefined as never,
    permission,
    (granted) => {
      isGranted = granted;
    },
    details,
  );
  expect([permissionCheck?.(null, permission, from, details), isGranted]).toEqual([allowed, allowed]);
});

it("tells the system who it is and which links are its own, also when it is started from its sources", async () => {
  expect(app.registered).toEqual({ userModelId: "app.tarnwell", isSandboxed: true, linkScheme: ["tarnwell"] });
  expect(protocol.schemes).toEqual([
    { scheme: "app", privileges: { standard: true, secure: true, supportFetchAPI: true, stream: true } },
  ]);
  await app.end();
  Object.assign(process, { defaultApp: true });
  await start("electron.exe", "desktop");
  Reflect.deleteProperty(process, "defaultApp");
  expect(app.registered.linkScheme).toEqual(["tarnwell", process.execPath, resolve("desktop")]);
});

it("ends with its window, and leaves a start to the program that runs already", async () => {
  window.close();
  await once(app, "quit");
  app.isSecondStart = true;
  startHost(site, ["Tarnwell.exe", "tarnwell://group/ABC234"]);
  app.isSecondStart = false;
  expect([BrowserWindow.getAllWindows(), app.registered.linkScheme]).toEqual([[], undefined]);
});

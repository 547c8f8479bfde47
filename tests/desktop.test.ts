import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright";
import { build } from "vite";
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { startHost } from "../desktop/host";
import { servicePath } from "../src/account/client/protocol";
import { goodPassword } from "./tools/accountCalls";
import { SimulatedRadio } from "./tools/bleRadio";
import { blePageScript, simulatedTrainer } from "./tools/bleTrainer";
import { app, BrowserWindow } from "./tools/electronShim";
import { startService } from "./tools/service";

const site = mkdtempSync(join(tmpdir(), "tarnwell-desktop-"));
let online: Awaited<ReturnType<typeof startService>>;
const faults: string[] = [];

beforeAll(async () => {
  online = await startService();
  const { port } = new URL(online.url);
  vi.stubEnv("VITE_ACCOUNT_SERVICE", `http://localhost:${port}${servicePath}`);
  vi.stubEnv("VITE_GROUP_SERVICE", `ws://localhost:${port}/api/groups/live`);
  await build({
    mode: "host",
    logLevel: "error",
    // Chromium's window shows the page at an address that looks like the web's.
    define: { "globalThis.location.protocol": '"app:"' },
    // Pictures in several sizes would take a third of the time.
    plugins: [
      { name: "one-size", load: { order: "pre", filter: { id: /\?copies$/ }, handler: () => "export default ''" } },
    ],
    build: { outDir: site, minify: false, reportCompressedSize: false, chunkSizeWarningLimit: Infinity },
  });
});
afterAll(async () => {
  await app.forget();
  await online.close();
  rmSync(site, { recursive: true });
});

async function start(...args: string[]): Promise<Page> {
  startHost(site, ["Tarnwell.exe", ...args]);
  await expect.poll(() => BrowserWindow.getAllWindows()).toHaveLength(1);
  const page = await BrowserWindow.getAllWindows()[0].webContents.page;
  page.on("pageerror", (error) => {
    faults.push(error.message);
  });
  page.on("console", (message) => {
    if (/Content Security Policy|WebSocket/.test(message.text())) faults.push(message.text());
  });
  // Anything that a test does to the empty page before this would be lost.
  await page.waitForURL("https://**");
  return page;
}
const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true }).first();
const friendScreen = (page: Page) => page.getByRole("heading", { name: "Freund hinzufügen" });

it("follows a link through the sign-in, which lasts over the next start, and rides with the trainer that the rider picks", async () => {
  const first = await start("tarnwell://friend/ABC234");
  await button(first, "Neues Konto").click();
  for (const [label, text] of Object.entries({ Name: "Ada", "E-Mail": "ada@tarnwell.test", Passwort: goodPassword })) {
    await first.getByLabel(label, { exact: true }).fill(text);
  }
  await button(first, "Konto anlegen").click();
  await friendScreen(first).waitFor();
  // The worker that makes pictures for worlds has started.
  await expect.poll(() => first.workers()[0]?.evaluate(() => typeof onmessage)).toBe("function");
  await app.end();

  const page = await start();
  const radio = new SimulatedRadio(await page.context().browser()!.newBrowserCDPSession(), async () =>
    page.mainFrame(),
  );
  await radio.start();
  await radio.add(simulatedTrainer);
  await page.evaluate(await blePageScript());
  await page.evaluate((address) => {
    globalThis.blePage!.picked = address;
  }, simulatedTrainer.address);
  await button(page, /^Geräte:/).click();
  await button(page, "Verbinden").click();
  await expect.poll(() => BrowserWindow.getAllWindows()).toHaveLength(2);
  const picker = await BrowserWindow.getAllWindows()[1].webContents.page;
  // The emulation leaves the name out until a page has chosen. The window may be gone before the button is released.
  await picker
    .getByText("Unbekanntes Gerät")
    .click()
    .catch(() => {});
  await button(page, "Trennen").waitFor();
  await page.keyboard.press("Escape");
  await button(page, /^Training/).click();
  await button(page, /ERG-Fahrt/).click();
  // The trainer holds the rider's watts.
  await expect.poll(() => radio.writes.at(-1)?.bytes[0]).toBe(5);
  await page.keyboard.press("Escape");
  await button(page, "Fahrt beenden").click();
  await button(page, "Fertig").click();
  await button(page, /ERG-Fahrt/).waitFor();
  await page.keyboard.press("Escape");
  await button(page, "Einstellungen").click();
  await page.getByText("Lizenztexte").click();
  await page.getByText("MIT License").first().waitFor();
  await page.keyboard.press("Escape");
  await button(page, /^Geräte:/).waitFor();
  app.emit("second-instance", {}, ["Tarnwell.exe", "tarnwell://friend/ABC234"]);
  await friendScreen(page).waitFor();
  expect(faults).toEqual([]);
});

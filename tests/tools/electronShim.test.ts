import { once } from "node:events";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright";
import { afterAll, beforeAll, expect, it } from "vitest";
import { SimulatedRadio } from "./bleRadio";
import { app, BrowserWindow, opened } from "./electronShim";
import { start } from "./fixtures/host/main";
import type { Note } from "./fixtures/host/preload";

declare const note: Note;

let window: BrowserWindow;
let page: Page;

async function startHost(): Promise<void> {
  await start();
  [window] = BrowserWindow.getAllWindows();
  page = await window.webContents.page;
}

beforeAll(startHost);
afterAll(() => app.forget());

it("serves the page over the private scheme", async () => {
  expect(await window.webContents.executeJavaScript("document.title")).toBe("Ready #start");
});

it("carries the page's questions to the host, which keeps an encrypted file", async () => {
  expect(await page.evaluate(async () => [await note.save("geheim"), await note.load()])).toEqual([true, "geheim"]);
  expect(readFileSync(join(app.getPath("userData"), "note.bin")).includes("geheim")).toBe(false);
});

it("tells the host which page asks", async () => {
  await page.evaluate(() => note.openChild());
  await expect.poll(() => BrowserWindow.getAllWindows()).toHaveLength(2);
  const child = BrowserWindow.getAllWindows()[1];
  await once(child.webContents, "did-finish-load");
  // The child has the same bridge, but its page comes from a file.
  expect(await child.webContents.executeJavaScript("note.save('changed')")).toBe(false);
});

it("lets the host send links to the system's browser while the page stays", async () => {
  await page.getByText("here").click();
  await page.getByText("new").click();
  await expect.poll(() => opened).toEqual(["https://example.org/here", "https://example.org/new"]);
  expect(await page.title()).toBe("Ready #start");
});

it("shows keys to the host first", async () => {
  await window.webContents.sendInputEvent({ type: "keyDown", keyCode: "F11" });
  expect(window.isFullScreen()).toBe(true);
});

it("lets the host choose the page's Bluetooth device", async () => {
  const radio = new SimulatedRadio(await page.context().browser()!.newBrowserCDPSession(), async () =>
    page.mainFrame(),
  );
  await radio.start();
  await radio.add({ address: "AA:00:00:00:00:01", name: "Trainer", services: {} });
  await page.getByText("Connect").click();
  await expect.poll(() => page.title()).toBe("Found Trainer");
  await radio.stop();
});

it("delivers the link of a second start", async () => {
  app.emit("second-instance", {}, ["host.exe", "tarnwell://group/ABC234"]);
  await expect.poll(() => page.title()).toBe("tarnwell://group/ABC234");
});

it("ends with its main window, and finds its file at the next start", async () => {
  const [, child] = BrowserWindow.getAllWindows();
  const browser = page.context().browser();
  window.close();
  await once(app, "quit");
  expect([window.isDestroyed(), child.isDestroyed(), browser?.isConnected()]).toEqual([true, true, false]);

  await startHost();
  expect(await page.evaluate(() => note.load())).toBe("geheim");
});

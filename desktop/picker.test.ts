import { once } from "node:events";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { BluetoothDevice, BrowserWindow as RuntimeWindow } from "electron";
import type { Page } from "playwright";
import { afterAll, afterEach, beforeAll, expect, it } from "vitest";
import { app, BrowserWindow, protocol } from "../tests/tools/electronShim";
import { answerFile } from "./files";
import { pickerPolicy } from "./pages";
import { showPicker } from "./picker";

let parent: BrowserWindow;
let answers: string[] = [];

const found = (...names: string[]): BluetoothDevice[] =>
  names.map((deviceName, i) => ({ deviceId: `id-${i}`, deviceName }));
const report = (...names: string[]) =>
  showPicker(parent as unknown as RuntimeWindow, found(...names), (id) => {
    answers.push(id);
  });
const pickers = () => BrowserWindow.getAllWindows().filter((window) => window !== parent);
/** A window that answers may be gone before the key or the mouse is released. */
const answering = async (press: Promise<void> | void) => press?.catch(() => {});
/** Windows take their time on a busy machine. */
const soon = <T>(value: () => T) => expect.poll(value, { timeout: 20_000 });

async function openPicker(...names: string[]): Promise<{ window: BrowserWindow; page: Page }> {
  answers = [];
  report(...names);
  const [window] = pickers();
  await once(window.webContents, "did-finish-load");
  const page = await window.webContents.page;
  await soon(() => page.locator("li").allTextContents()).toEqual(names.map((name) => name || "Unbekanntes Gerät"));
  return { window, page };
}

beforeAll(async () => {
  protocol.handle("app", (request) => answerFile(join(import.meta.dirname, "picker"), request, pickerPolicy));
  parent = new BrowserWindow();
  await parent.webContents.page;
});
/** A window that has answered may still be closing. */
afterEach(() => soon(pickers).toHaveLength(0));
afterAll(() => app.forget());

it("shows what was found while the page was still loading", async () => {
  report();
  report("Trainer");
  const { page, window } = await openPicker("Trainer", "");
  expect(pickers()).toHaveLength(1);
  expect(await page.getByRole("status").textContent()).toBe("Gerät anklicken zum Verbinden. Die Suche läuft weiter.");
  window.close();
  await soon(pickers).toHaveLength(0);
});

it("ends each request once, however its window closes", async () => {
  const ways: { close: (page: Page, window: BrowserWindow) => Promise<void> | void; answer: string }[] = [
    { close: (page) => page.getByText("Strap").click(), answer: "id-1" },
    { close: (page) => page.keyboard.press("Enter"), answer: "id-0" },
    { close: (page) => page.keyboard.press("Escape"), answer: "" },
    { close: (page) => page.getByText("Abbrechen").click(), answer: "" },
    { close: (_page, window) => window.close(), answer: "" },
  ];
  for (const { close, answer } of ways) {
    const { page, window } = await openPicker("Trainer", "Strap");
    await answering(close(page, window));
    await soon(pickers).toHaveLength(0);
    expect(answers).toEqual([answer]);
  }
});

it("opens the next window while the last one is still closing", async () => {
  const { page } = await openPicker("Trainer");
  await answering(
    page.evaluate(() => {
      Reflect.get(globalThis, "picker").choose("id-0");
    }),
  );
  await soon(() => answers).toEqual(["id-0"]);
  report("Strap");
  await soon(pickers).toHaveLength(1);
  expect(answers).toEqual(["id-0"]);
  pickers()[0].close();
  await soon(() => answers).toEqual(["id-0", ""]);
});

it("takes only what stands in the list", async () => {
  const { page } = await openPicker("Trainer");
  await page.evaluate(() => {
    for (const id of ["id-1", "", undefined, { id: "id-0" }]) Reflect.get(globalThis, "picker").choose(id);
  });
  expect(answers).toEqual([]);
  await answering(page.getByText("Trainer").click());
  await soon(() => answers).toEqual(["id-0"]);
});

it("keeps each button under pointer and focus while the list grows", async () => {
  const { page } = await openPicker("", "Strap");
  const focused = () => page.evaluate(() => document.activeElement?.textContent);
  expect(await focused()).toBe("Unbekanntes Gerät");
  await page.keyboard.press("ArrowDown");
  await page.getByText("Strap").hover();
  await page.mouse.down();
  // The runtime sorts by address, so that a new device may stand before the others.
  showPicker(
    parent as unknown as RuntimeWindow,
    [{ deviceId: "a", deviceName: "New" }, ...found("Trainer", "Strap")],
    (id) => {
      answers.push(id);
    },
  );
  await soon(() => page.locator("li").allTextContents()).toEqual(["Trainer", "Strap", "New"]);
  expect(await focused()).toBe("Strap");
  await answering(page.mouse.up());
  await soon(() => answers).toEqual(["id-1"]);
});

it("wears the program's colours at night, which it can't load", () => {
  const [page, theme] = ["picker/index.html", "../src/ui/styles/theme.css"].map((file) =>
    readFileSync(join(import.meta.dirname, file), "utf8"),
  );
  const markOfTheFocus = "#ff5a2e";
  expect(page.match(/#[0-9a-f]{6}/g)!.filter((colour) => !theme.includes(colour))).toEqual([markOfTheFocus]);
});

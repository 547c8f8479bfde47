import { readdirSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { app, ipcMain, safeStorage } from "../tests/tools/electronShim";
import { keepVault } from "./vault";

const folder = app.getPath("userData");
const file = join(folder, "konto-sitzung.bin");
const ourPage = { url: "app://tarnwell/#g=ABC123", parent: null };
const ask = (channel: string, token?: unknown, senderFrame: { url: string; parent: object | null } = ourPage) =>
  ipcMain.answer({ sender: undefined as never, senderFrame }, channel, [token]);
const warn = vi.spyOn(console, "warn").mockImplementation(() => {});

beforeAll(keepVault);
beforeEach(() => {
  rmSync(file, { recursive: true, force: true });
  Object.assign(safeStorage, { isAvailable: true, shouldReEncrypt: false });
  warn.mockClear();
});
afterAll(() => app.forget());

it("keeps a token that only this user can read, until it is cleared", async () => {
  expect(await ask("konto-load")).toBe(null);
  expect(await ask("konto-save", "first")).toBe(true);
  expect(await ask("konto-save", "second")).toBe(true);
  expect(await ask("konto-load")).toBe("second");
  expect(readFileSync(file).includes("second")).toBe(false);
  if (process.getuid) expect(statSync(file).mode & 0o777).toBe(0o600);
  expect(readdirSync(folder)).toEqual(["konto-sitzung.bin"]);

  expect(await ask("konto-clear")).toBe(true);
  expect(await ask("konto-clear")).toBe(true);
  expect(await ask("konto-load")).toBe(null);
  expect(warn).not.toHaveBeenCalled();
});

it.each([
  { what: "4096 characters", token: "t".repeat(4096), isKept: true },
  { what: "4097 characters", token: "t".repeat(4097), isKept: false },
  { what: "something else than a text", token: { length: 3 }, isKept: false },
])("keeps $what: $isKept", async ({ token, isKept }) => {
  expect(await ask("konto-save", token)).toBe(isKept);
  expect(await ask("konto-load")).toBe(isKept ? token : null);
});

it.each([
  { page: "the picker", url: "app://picker/", parent: null },
  { page: "a longer name", url: "app://tarnwell.example/", parent: null },
  { page: "a page inside of ours", url: "app://tarnwell/", parent: {} },
])("tells $page nothing, and lets it change nothing", async (frame) => {
  await ask("konto-save", "ours");
  expect([
    await ask("konto-load", undefined, frame),
    await ask("konto-save", "theirs", frame),
    await ask("konto-clear", undefined, frame),
  ]).toEqual([null, false, false]);
  expect(await ask("konto-load")).toBe("ours");
});

it("keeps nothing where the system can't encrypt", async () => {
  safeStorage.isAvailable = false;
  expect([await ask("konto-save", "token"), await ask("konto-load")]).toEqual([false, null]);
  expect(readdirSync(folder)).toEqual([]);
  expect(warn).not.toHaveBeenCalled();
});

it("starts without a token when the file is broken, says why, and replaces it with the next one", async () => {
  writeFileSync(file, "half a tok");
  expect(await ask("konto-load")).toBe(null);
  expect(warn).toHaveBeenCalledExactlyOnceWith("Konto-Sitzung unlesbar:", expect.any(String));
  await ask("konto-save", "new");
  expect(await ask("konto-load")).toBe("new");
});

it("encrypts anew once the system has a newer key", async () => {
  await ask("konto-save", "token");
  const before = readFileSync(file);
  safeStorage.shouldReEncrypt = true;
  expect(await ask("konto-load")).toBe("token");
  expect(readFileSync(file).equals(before)).toBe(false);
  expect(await ask("konto-load")).toBe("token");
});

it("says that a token couldn't be written, and goes on", async () => {
  const profile = vi.spyOn(app, "getPath").mockReturnValue(join(folder, "missing"));
  await expect(ask("konto-save", "token")).rejects.toThrow("ENOENT");
  profile.mockRestore();
  expect(await ask("konto-save", "token")).toBe(true);
});

it("stays signed out although the last token was still being written", async () => {
  await Promise.all([ask("konto-save", "token"), ask("konto-clear")]);
  expect(await ask("konto-load")).toBe(null);
});

it("leaves no token behind when cleared after a crash", async () => {
  await ask("konto-save", "token");
  writeFileSync(`${file}.new`, "the next one");
  expect(await ask("konto-clear")).toBe(true);
  expect(readdirSync(folder)).toEqual([]);
});

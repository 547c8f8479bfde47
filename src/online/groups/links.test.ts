import { afterEach, expect, it, vi } from "vitest";
import { shareLink } from "./links";

afterEach(() => { vi.unstubAllGlobals(); });

it("keeps an invitation through the reload with which another account signs in", async () => {
  const kept = new Map<string, string>();
  vi.stubGlobal("window", {});
  vi.stubGlobal("addEventListener", () => {});
  vi.stubGlobal("history", { replaceState: (_: unknown, __: string, path: string) => vi.stubGlobal("location", { pathname: path, hash: "" }) });
  vi.stubGlobal("location", { pathname: "/g/abc234", hash: "" });
  vi.stubGlobal("sessionStorage", { getItem: (key: string) => kept.get(key) ?? null, setItem: (key: string, text: string) => kept.set(key, text), removeItem: (key: string) => kept.delete(key) });
  const load = async () => {
    vi.resetModules();
    const page = await import("./links");
    page.installLinkListener();
    return page;
  };
  await load();
  expect((await load()).takePendingLink()).toEqual({ kind: "ride", code: "ABC234" });
  expect((await load()).hasPendingLink()).toBe(false);
});

const failing = (name: string) => ({ share: () => Promise.reject(new DOMException("", name)) });

it.each([
  { sheet: "shows up", share: { share: async () => {} }, outcome: "shared", copied: 0 },
  { sheet: "is dismissed", share: failing("AbortError"), outcome: "failed", copied: 0 },
  { sheet: "breaks", share: failing("NotAllowedError"), outcome: "copied", copied: 1 },
  { sheet: "doesn't take links", share: { share: async () => {}, canShare: () => false }, outcome: "copied", copied: 1 },
  { sheet: "is missing", share: {}, outcome: "copied", copied: 1 },
])("an invitation when the share sheet $sheet: $outcome", async ({ share, outcome, copied }) => {
  const writeText = vi.fn(async () => {});
  vi.stubGlobal("navigator", { clipboard: { writeText } });
  expect(await shareLink("Tarnwell", "Fahr mit:", "https://tarnwell.test/g/ABC234", share)).toBe(outcome);
  expect(writeText.mock.calls).toEqual(Array(copied).fill(["Fahr mit: https://tarnwell.test/g/ABC234"]));
});

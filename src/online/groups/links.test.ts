import { afterEach, expect, it, vi } from "vitest";
import { parseAppLink, shareLink } from "./links";

afterEach(() => {
  vi.unstubAllGlobals();
});

it("keeps an invitation through the reload with which another account signs in", async () => {
  const kept = new Map<string, string>();
  vi.stubGlobal("window", {});
  vi.stubGlobal("addEventListener", () => {});
  vi.stubGlobal("history", {
    replaceState: (_: unknown, __: string, path: string) => vi.stubGlobal("location", { pathname: path, hash: "" }),
  });
  vi.stubGlobal("location", { pathname: "/g/abc234", hash: "" });
  vi.stubGlobal("sessionStorage", {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => kept.set(key, text),
    removeItem: (key: string) => kept.delete(key),
  });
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

it.each([
  ["tarnwell://group/ABC234/?from=mail", "ride ABC234"],
  ["tarnwell://friend/abc-234", "friend ABC234"],
  ["https://tarnwell.test/f/abc234", "friend ABC234"],
  ["/g/ABC234#top", "ride ABC234"],
  ["/app/#g=abc234", "ride ABC234"],
  ["/F/ABC234", undefined],
  ["TARNWELL://group/ABC234", undefined],
  ["https://tarnwell.test/en/g/ABC234", undefined],
  ["/g/ABC23O", undefined],
  // The first form that fits decides.
  ["tarnwell://group/ABCD234#g=ABC234", undefined],
])("reads the link %s as %s", (text, read) => {
  const link = parseAppLink(text);
  expect(link && `${link.kind} ${link.code}`).toBe(read);
});

const failing = (name: string) => ({ share: () => Promise.reject(new DOMException("", name)) });

it.each([
  { sheet: "shows up", share: { share: async () => {} }, outcome: "shared", copied: 0 },
  { sheet: "is dismissed", share: failing("AbortError"), outcome: "failed", copied: 0 },
  { sheet: "breaks", share: failing("NotAllowedError"), outcome: "copied", copied: 1 },
  {
    sheet: "doesn't take links",
    share: { share: async () => {}, canShare: () => false },
    outcome: "copied",
    copied: 1,
  },
  { sheet: "is missing", share: {}, outcome: "copied", copied: 1 },
])("an invitation when the share sheet $sheet: $outcome", async ({ share, outcome, copied }) => {
  const writeText = vi.fn(async () => {});
  vi.stubGlobal("navigator", { clipboard: { writeText } });
  expect(await shareLink("Tarnwell", "Fahr mit:", "https://tarnwell.test/g/ABC234", share)).toBe(outcome);
  expect(writeText.mock.calls).toEqual(Array(copied).fill(["Fahr mit: https://tarnwell.test/g/ABC234"]));
});

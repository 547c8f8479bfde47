import { afterEach, expect, it, vi } from "vitest";
import { shareLink } from "./links";

afterEach(() => { vi.unstubAllGlobals(); });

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

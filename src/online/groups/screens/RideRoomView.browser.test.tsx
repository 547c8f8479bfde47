import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { setLanguage } from "../../../i18n/translate";
import { groupStore, updateGroupStore } from "../client/groupStore";
import { RideRoomView } from "./RideRoomView";

const ride = {
  code: "RYDE22",
  title: 1,
  route: "spiegelsee",
  start: Date.now() + 3_600_000,
  laps: 1,
  pace: { m: "t" },
  org: "Ben",
  riders: [],
  chat: [],
};
let root: Root;
let asked: { path: string; answer: (fields: object) => void; cancel: () => void }[];

beforeEach(() => {
  setLanguage("de");
  root = createRoot(document.body.appendChild(document.createElement("div")));
  asked = [];
  vi.stubGlobal(
    "fetch",
    (url: string) =>
      new Promise((resolve) => {
        asked.push({
          path: new URL(url).pathname,
          answer: (fields) => resolve(new Response(JSON.stringify({ ride: { ...ride, ...fields } }))),
          cancel: () => resolve(Response.json({ error: "gone" }, { status: 404 })),
        });
      }),
  );
});
afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  updateGroupStore({ rides: [] });
  setLanguage("system");
});

it("doesn't take a rider back into a ride that they have just left", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const nothing = () => {};
  flushSync(() => root.render(<RideRoomView code={ride.code} onList={nothing} onNote={nothing} onStart={nothing} />));
  asked[0].answer({ joined: true });
  await expect.element(page.getByRole("button", { name: "Verlassen" })).toBeVisible();
  vi.advanceTimersByTime(30_000);
  await page.getByRole("button", { name: "Verlassen" }).click();
  const [, poll, leave] = asked;
  expect([poll.path, leave.path]).toEqual(["/api/groups/ride/RYDE22", "/api/groups/ride/RYDE22/leave"]);
  leave.answer({ joined: false });
  await expect.element(page.getByRole("button", { name: "Beitreten" })).toBeVisible();
  // This older answer was under way for longer.
  poll.answer({ joined: true });
  await new Promise((resolve) => {
    requestAnimationFrame(() => requestAnimationFrame(resolve));
  });
  await expect.element(page.getByRole("button", { name: "Beitreten" })).toBeVisible();
  expect(groupStore().rides).toEqual([]);
});

it("lets a rider press the same message again, sends each once, and forgets a ride that was cancelled meanwhile", async () => {
  const nothing = () => {};
  flushSync(() => root.render(<RideRoomView code={ride.code} onList={nothing} onNote={nothing} onStart={nothing} />));
  asked[0].answer({ joined: true });
  const phrase = page.getByRole("button", { name: "Bin bereit" });
  await phrase.click();
  await userEvent.keyboard("{Enter}");
  await new Promise((resolve) => {
    requestAnimationFrame(() => requestAnimationFrame(resolve));
  });
  await expect.element(phrase).toHaveFocus();
  expect(asked.map(({ path }) => path).slice(1)).toEqual(["/api/groups/ride/RYDE22/chat"]);
  expect(groupStore().rides).toHaveLength(1);
  asked[1].cancel();
  await expect.poll(() => groupStore().rides).toEqual([]);
});

it("gives screen readers whole minutes until the start, so that they don't talk each second", async () => {
  const nothing = () => {};
  flushSync(() => root.render(<RideRoomView code={ride.code} onList={nothing} onNote={nothing} onStart={nothing} />));
  asked[0].answer({ start: Date.now() + 150_000 });
  await expect.element(page.getByRole("timer")).toHaveTextContent(/^02:/);
  const heard = page.getByRole("timer").element().cloneNode(true) as Element;
  for (const hidden of heard.querySelectorAll("[aria-hidden=true]")) hidden.remove();
  expect(heard.textContent).toBe("3min bis zum Start");
});

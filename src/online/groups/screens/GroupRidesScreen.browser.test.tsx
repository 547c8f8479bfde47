import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { setLanguage } from "../../../i18n/translate";
import "../../../ui/styles/index.css";
import { listRides } from "../client/groupCalls";
import { AddFriendView } from "./CodeViews";
import { CreateRideForm } from "./CreateRideForm";
import { GroupRidesScreen } from "./GroupRidesScreen";

let root: Root;
/** Functions that end one waiting request each, as if it had taken too long. */
let calls: (() => void)[];
const nothing = () => {};
const hearClock = (aheadMs: number) => {
  vi.stubGlobal("fetch", () => Promise.resolve(Response.json({ rides: [], now: Date.now() + aheadMs })));
  return listRides("", []);
};

beforeEach(() => {
  setLanguage("de");
  root = createRoot(document.body.appendChild(document.createElement("div")));
  calls = [];
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", (url: string) =>
    url.includes("/api/groups/")
      ? new Promise((_, reject) => {
          calls.push(() => reject(new DOMException("", "TimeoutError")));
        })
      : fetch(url),
  );
});
afterEach(async () => {
  vi.useRealTimers();
  root.unmount();
  document.body.replaceChildren();
  // Measures the service's clock anew, for all later tests. Time stands still meanwhile, because a slow answer would
  // leave that clock a little behind.
  vi.setSystemTime(Date.now());
  await hearClock(0);
  vi.useRealTimers();
  vi.unstubAllGlobals();
  setLanguage("system");
});

it("leaves riders what they have opened when the list behind it comes too late", async () => {
  flushSync(() => root.render(<GroupRidesScreen onExit={nothing} />));
  await expect.poll(() => calls.length).toBe(1);
  await page.getByRole("button", { name: "Neue Fahrt" }).click();
  calls[0]();
  await new Promise((resolve) => {
    requestAnimationFrame(() => requestAnimationFrame(resolve));
  });
  await expect.element(page.getByLabelText("Titel")).toBeVisible();
  await page.getByRole("button", { name: "Abbrechen" }).click();
  await expect.poll(() => calls.length).toBe(2);
  calls[1]();
  await expect.element(page.getByText("Gerade keine Verbindung")).toBeVisible();
});

it("shows friends where they stay once the service has answered", async () => {
  const answers: ((answer: Response) => void)[] = [];
  vi.stubGlobal(
    "fetch",
    () =>
      new Promise<Response>((answer) => {
        answers.push(answer);
      }),
  );
  flushSync(() => root.render(<GroupRidesScreen onExit={nothing} />));
  const friends = document.querySelector(".gr-people")!;
  const place = () => [friends.getBoundingClientRect().top, getComputedStyle(friends).opacity];
  const [top, opacity] = place();
  expect(opacity).toBe("0");
  await expect.poll(() => answers.length).toBe(1);
  answers[0](Response.json({ error: "rate" }, { status: 429 }));
  await expect.element(page.getByText("Noch keine Fahrten")).toBeVisible();
  expect(place()).toEqual([top, "1"]);
});

it("keeps the code of an invitation whose friend wasn't found in time", async () => {
  flushSync(() => root.render(<AddFriendView code="BEN234" onNote={nothing} onDone={nothing} />));
  await expect.poll(() => calls.length).toBe(1);
  calls[0]();
  await page.getByRole("button", { name: "Suchen" }).click();
  await expect.poll(() => calls.length).toBe(2);
});

it("proposes a start by the service's clock, and takes a pace with a comma", async () => {
  await hearClock(7_200_000);
  flushSync(() => root.render(<CreateRideForm onCreated={nothing} onCancel={nothing} onNote={nothing} />));
  expect(Date.parse(document.querySelector<HTMLInputElement>("#gr-start")!.value)).toBeGreaterThan(
    Date.now() + 3_600_000,
  );

  await page.getByText("Tempo-Spanne").click();
  await page.getByLabelText("Von (W/kg)").click();
  await userEvent.keyboard("{End},5");
  await expect.element(page.getByLabelText("Von (W/kg)")).toHaveValue(2.5);
});

it("keeps a half-typed start when the minute changes, and learns the earliest one when the service answers", async () => {
  // A summer's day, since a field's text may mean either of two hours when clocks have just gone back.
  vi.useFakeTimers({ now: new Date(2026, 6, 1), toFake: ["Date", "setInterval", "clearInterval"] });
  await hearClock(0);
  flushSync(() => root.render(<CreateRideForm onCreated={nothing} onCancel={nothing} onNote={nothing} />));
  const field = document.querySelector<HTMLInputElement>("#gr-start")!;
  const { min } = field;
  field.focus();
  await userEvent.keyboard("{Delete}");
  flushSync(() => vi.advanceTimersByTime(61_000));
  expect([field.validity.badInput, field.min]).toEqual([true, min]);

  await hearClock(-7_200_000);
  flushSync(() => vi.advanceTimersByTime(1000));
  expect(Date.parse(min) - Date.parse(field.min)).toBe(7_200_000);
});

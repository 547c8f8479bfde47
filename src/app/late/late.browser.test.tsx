import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { setLanguage } from "../../i18n/translate";
import { FaultGuard } from "../../ui/FaultGuard";
import { FailedScreen } from "./FailedScreen";
import { lateScreen, type Screen } from "./lateScreen";
import "../../ui/styles/index.css";

let root: Root;
beforeEach(() => {
  setLanguage("de");
  // React reports each fault that it has caught.
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.spyOn(console, "warn").mockImplementation(() => {});
  root = createRoot(document.body.appendChild(document.createElement("div")));
});
afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
  vi.restoreAllMocks();
  vi.useRealTimers();
  setLanguage("system");
});

const Devices: Screen = () => <p>Trainer</p>;
const sorry = page.getByText("Dieser Bereich lässt sich gerade nicht öffnen.");

it("has its title and a way back while it comes, and opens the next time, with its looks, when its files were missing", async () => {
  const answers: ((screen: Screen | Promise<never>) => void)[] = [];
  const { Screen } = lateScreen(
    "Geräte",
    () =>
      new Promise((answer) => {
        answers.push(answer);
      }),
  );
  const onExit = vi.fn();
  const open = () => flushSync(() => root.render(<Screen onExit={onExit} />));

  open();
  await expect.element(page.getByText("Geräte")).toBeVisible();
  await expect.poll(() => answers.length).toBe(1);
  const sheet = Object.assign(document.createElement("link"), { rel: "stylesheet", href: "data:text/css," });
  document.head.append(sheet);
  sheet.dispatchEvent(new Event("error"));
  answers[0](Promise.reject(new TypeError("Failed to fetch")));
  await expect.element(sorry).toBeVisible();
  await page.getByRole("button", { name: "Zurück" }).click();
  expect(onExit).toHaveBeenCalledOnce();

  flushSync(() => root.render(null));
  open();
  await expect.poll(() => answers.length).toBe(2);
  expect(sheet.isConnected).toBe(false);
  answers[1](Devices);
  await expect.element(page.getByText("Trainer")).toBeVisible();
  flushSync(() => root.render(null));
  open();
  // The screen is there at once, without the loading screen in between.
  expect([document.body.textContent?.trim(), answers.length]).toEqual(["Trainer", 2]);
});

it("says so when a screen fails later on", async () => {
  const { Screen } = lateScreen("Geräte", async () => () => {
    throw new Error("no such trainer");
  });
  root.render(<Screen onExit={() => {}} />);
  await expect.element(sorry).toBeVisible();
});

it("loads the page anew only from a service that answers", async () => {
  const answer = vi
    .spyOn(globalThis, "fetch")
    .mockRejectedValueOnce(new TypeError("Failed to fetch"))
    .mockResolvedValueOnce(new Response(null, { status: 502 }));
  const reload = vi.fn();
  root.render(<FailedScreen title="Geräte" reload={reload} />);
  const retry = page.getByRole("button", { name: "Erneut versuchen" });
  for (const asked of [1, 2]) {
    await retry.click();
    await expect.element(page.getByText("Tarnwell antwortet noch nicht.")).toBeVisible();
    expect([answer.mock.calls.length, reload.mock.calls.length]).toEqual([asked, 0]);
  }
  answer.mockResolvedValueOnce(new Response());
  await retry.click();
  await expect.poll(() => reload.mock.calls.length).toBe(1);
});

it("draws a part of a ride anew that failed for a moment, and leaves the rest alone", async () => {
  let isBroken = true;
  const Chart = () => {
    if (isBroken) throw new RangeError("Invalid array length");
    return <p>Verlauf</p>;
  };
  root.render(
    <>
      <FaultGuard>
        <Chart />
      </FaultGuard>
      <p>200 W</p>
    </>,
  );
  await expect.element(page.getByText("200 W")).toBeVisible();
  expect(document.body.textContent).toBe("200 W");
  isBroken = false;
  await expect.element(page.getByText("Verlauf")).toBeVisible();
});

import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { setLanguage } from "../../i18n/translate";
import type { RideRecord } from "../records";
import { summarizeRide } from "./samples";
import { UnsavedRide } from "./UnsavedRide";
import { useStored } from "./useStored";

const sample = { powerW: 200, cadenceRpm: 90, heartRateBpm: 140, speedMs: 8, gradePct: 0, altM: 0, gear: 9 };
const ride = summarizeRide(
  { id: "1", kind: "free", title: "Freie Fahrt", startedAt: new Date(2026, 0, 2, 18, 30).getTime(), ftpW: 250 },
  Array.from({ length: 90 }, (_, s) => ({ ...sample, s, distanceM: s * 8 })),
);

/** A summary with only what this test needs. */
function Summary({ saved, save }: { saved: Promise<boolean>; save: (ride: RideRecord) => Promise<boolean> }) {
  const [isStored, onStored] = useStored(saved);
  return (
    <>
      {isStored === false && <UnsavedRide ride={ride} onStored={onStored} save={save} />}
      <output>{String(isStored)}</output>
    </>
  );
}

let root: Root;
beforeEach(() => {
  setLanguage("de");
  root = createRoot(document.body.appendChild(document.createElement("div")));
});
afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
  setLanguage("system");
  vi.restoreAllMocks();
});

const button = (name: string) => page.getByRole("button", { name, exact: true });

it("keeps a ride that could not be stored, by another try or as a file", async () => {
  const tries: ((isStored: boolean) => void)[] = [];
  const save = vi.fn(
    () =>
      new Promise<boolean>((resolve) => {
        tries.push(resolve);
      }),
  );
  const files: string[] = [];
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function download(this: HTMLAnchorElement) {
    files.push(this.download);
  });
  const saved = Promise.resolve(false);
  flushSync(() => root.render(<Summary saved={saved} save={save} />));

  await expect.element(page.getByRole("alert")).toHaveTextContent("Fahrt konnte nicht gespeichert werden.");
  await expect.element(button("Erneut versuchen")).toHaveFocus();
  await button("Als Datei speichern").click();
  await expect.element(page.getByText("Datei gespeichert.")).toBeVisible();
  expect(files).toEqual(["Tarnwell_2026-01-02_1830.fit"]);

  await button("Erneut versuchen").click();
  // A slow disk hasn't said anything yet, and is asked once however often the rider presses.
  await userEvent.keyboard("{Enter}{Enter}");
  await expect.element(button("Bitte warten ...")).toHaveFocus();
  tries[0](false);
  await expect.element(page.getByText("Das hat nicht geklappt.")).toBeVisible();
  await button("Erneut versuchen").click();
  await expect.element(page.getByText("Das hat nicht geklappt.")).not.toBeInTheDocument();
  tries[1](true);
  await expect.element(page.getByText("true")).toBeVisible();
  expect([save.mock.calls, page.getByRole("alert").query()]).toEqual([[[ride], [ride]], null]);
});

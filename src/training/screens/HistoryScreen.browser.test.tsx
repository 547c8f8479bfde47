import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { setLanguage } from "../../i18n/translate";
import { runBackHandlers } from "../../ui/navigation/backStack";
import { installNavigation } from "../../ui/navigation/navigation";
import { progressStore } from "../progress/progressStore";
import { write } from "../record/rideDatabase";
import { deleteSavedRide, listSavedRides, saveRide } from "../record/rideHistory";
import { summarizeRide } from "../record/samples";
import { HistoryScreen } from "./HistoryScreen";
import "../../ui/styles/index.css";

let root: Root;
const rows = () => document.querySelectorAll(".ride-row").length;
const button = (name: string | RegExp) =>
  page.getByRole("button", typeof name === "string" ? { name, exact: true } : { name });
const forgetRides = async () => {
  for (const { id } of await listSavedRides()) await deleteSavedRide(id);
};

async function show(rides: number) {
  for (let i = 0; i < rides; i++) {
    const startedAt = Date.now() - i * 86_400_000;
    const samples = Array.from({ length: 90 }, (_, s) => ({
      s,
      powerW: 200 - i,
      cadenceRpm: 90,
      heartRateBpm: null,
      speedMs: 8,
      distanceM: s * 8,
      gradePct: 0,
      altM: 0,
      gear: 9,
    }));
    await saveRide(
      summarizeRide(
        { id: String(startedAt), kind: i % 2 ? "workout" : "free", title: `Runde ${i + 1}`, startedAt, ftpW: 0 },
        samples,
      ),
    );
  }
  flushSync(() => root.render(<HistoryScreen onExit={() => {}} />));
}

beforeEach(async () => {
  setLanguage("de");
  await forgetRides();
  root = createRoot(document.body.appendChild(Object.assign(document.createElement("div"), { id: "root" })));
});

afterEach(async () => {
  root.unmount();
  document.body.replaceChildren();
  setLanguage("system");
  await forgetRides();
});

it("keeps its place while one of many rides is looked at", async () => {
  await show(30);
  await expect.element(page.getByText("12 von 30")).toBeVisible();
  expect(rows()).toBe(12);
  await button("Workout").click();
  await expect.element(page.getByText("12 von 15")).toBeVisible();
  await button("Alle").click();
  await button("Mehr zeigen").click();
  expect(rows()).toBe(30);
  await expect.element(button("Mehr zeigen")).not.toBeInTheDocument();

  await button(/^Runde 25/).click();
  await expect.element(page.getByText("Auswertung")).toBeVisible();
  expect(scrollY).toBe(0);
  expect(runBackHandlers()).toBe(true);
  await expect.element(button(/^Runde 25/)).toBeInViewport();
});

it("shows and opens rides from before any field was there", async () => {
  const id = String(new Date(2024, 4, 1, 12).getTime());
  await write((store) => {
    store("rideMeta").put({ id });
    store("rideData").put({ id, samples: [] });
  });
  await show(1);
  await expect.element(page.getByText("Fahrten (2)")).toBeVisible();
  await button(/1\. Mai/).click();
  await expect.element(page.getByText("Auswertung")).toBeVisible();
});

it("begins a ride that is opened by key at its top, and goes back to it in the list", async () => {
  const stopNavigation = installNavigation();
  try {
    await show(12);
    const ride = button(/^Runde 11/);
    (await ride.findElement()).focus();
    await userEvent.keyboard("{ArrowDown}{ArrowUp}{Enter}");
    await expect.element(button("Zurück")).toHaveFocus();
    expect(scrollY).toBe(0);
    await userEvent.keyboard("{Enter}");
    await expect.element(ride).toHaveFocus();
  } finally {
    stopNavigation();
  }
});

it("deletes a ride only when it is gone for certain", async () => {
  await show(2);
  await button(/^Runde 1/).click();
  // The ride beats the other one at two durations, and was too short for longer ones.
  await expect.poll(() => document.querySelectorAll(".best-values .new").length).toBe(2);
  const refused = vi.spyOn(IDBObjectStore.prototype, "delete").mockImplementation(() => {
    throw new DOMException("full", "QuotaExceededError");
  });
  const remove = async () => {
    await button("Fahrt löschen").click();
    await button("Löschen").click();
  };
  await remove();
  await expect
    .element(page.getByRole("alert"))
    .toHaveTextContent("Das hat nicht geklappt. Bitte noch einmal versuchen.");
  refused.mockRestore();
  await remove();
  await expect.element(page.getByText("Fahrten (1)")).toBeVisible();
  expect((await listSavedRides()).map(({ title }) => title)).toEqual(["Runde 2"]);
});

it("names new bests also when only the points of another device's ride have come along", async () => {
  const before = progressStore.data;
  progressStore.adopt({
    ...before,
    ledger: {
      laptop: {
        id: "laptop",
        at: 1,
        kind: "free",
        title: "",
        durationS: 600,
        distM: 5000,
        ascentM: 0,
        pts: 5,
        done: {},
      },
    },
  });
  try {
    await show(2);
    await button(/^Runde 1/).click();
    await expect.element(page.getByText("Neuer Bestwert", { exact: true }).first()).toBeVisible();
    await expect
      .element(page.getByLabelText("Beschreibung"))
      .toHaveValue(expect.stringContaining("Neue Bestwerte: 5 s 200 W, 1 min 200 W"));
  } finally {
    progressStore.adopt(before);
    localStorage.clear();
  }
});

it("leaves the rider's own words alone when the title changes", async () => {
  await show(1);
  await button(/^Runde 1/).click();
  const text = page.getByLabelText("Beschreibung");
  await expect.element(text).toHaveValue(expect.stringContaining("Neue Bestwerte: 5 s 200 W, 1 min 200 W"));
  await text.fill("Endlich!");
  const preview = page.getByAltText("Vorschau des Bildes");
  await expect.element(preview).toBeVisible();
  const before = preview.element().getAttribute("src");
  await page.getByLabelText("Titel", { exact: true }).fill("Feierabend");
  await expect.poll(() => preview.element().getAttribute("src") !== before).toBe(true);
  await expect.element(text).toHaveValue("Endlich!");
});

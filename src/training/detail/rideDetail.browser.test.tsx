import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { page } from "vitest/browser";
import { setLanguage } from "../../i18n/translate";
import { analyzeRide } from "../analysis/rideAnalysis";
import { summarizeRide } from "../record/samples";
import type { RideRecord } from "../records";
import { RideCourse } from "./RideCourse";
import { RideFigures } from "./RideFigures";
import { ShareCard } from "./ShareCard";

let root: Root;
beforeEach(() => {
  setLanguage("de");
  root = createRoot(document.body.appendChild(document.createElement("div")));
});
afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
  vi.restoreAllMocks();
  setLanguage("system");
});

/** Makes up a ride of 700 seconds that begins with 100 seconds without pedalling. */
function rideOf(laterW: number): RideRecord {
  const samples = Array.from({ length: 700 }, (_, s) => ({
    s,
    powerW: s < 350 ? 100 : laterW,
    cadenceRpm: s < 100 ? 0 : 97,
    heartRateBpm: 140,
    speedMs: 8,
    distanceM: s * 8,
    gradePct: 0,
    altM: 0,
    gear: 9,
  }));
  return summarizeRide({ id: "1", kind: "free", title: "", startedAt: 1, ftpW: 200 }, samples);
}

function show(laterW: number): string {
  const ride = rideOf(laterW);
  flushSync(() =>
    root.render(
      <>
        <RideFigures analysis={analyzeRide(ride, 200)} ftpW={200} />
        <RideCourse ride={ride} />
      </>,
    ),
  );
  return document.body.textContent;
}

it("names one mean cadence, which standstill doesn't lower, and draws the stop", () => {
  const text = show(100);
  expect(text).toContain("Ø Trittfrequenz97");
  expect(text).toContain("TrittfrequenzØ 97 · max 97 U/min");
  expect(document.querySelector(".series-cadence .curve")!.getAttribute("d")).toMatch(/^M0\.0 100\.0L/);
});

it.each([
  { drift: "-74,0 %", laterW: 174, verdict: undefined },
  { drift: "-4,0 %", laterW: 104, verdict: "unter 5 %: Puls und Leistung blieben gut im Gleichklang" },
  { drift: "6,0 %", laterW: 94, verdict: "über 5 %: der Puls stieg bei gleicher Leistung deutlich an" },
])("says of a pulse drift of $drift: $verdict", ({ drift, laterW, verdict }) => {
  const text = show(laterW);
  expect(text).toContain(drift);
  expect(/Puls-Drift ([^.]*)\./.exec(text)?.[1]).toBe(verdict);
});

it("hands over what each button names", async () => {
  const handed: string[] = [];
  const extension = (name: string) => name.replace(/.*\./, "");
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (this: HTMLAnchorElement) {
    handed.push(extension(this.download));
  });
  Object.assign(navigator, {
    canShare: () => true,
    share: async ({ files: [file] }: { files: File[] }) => {
      handed.push(`shared ${extension(file.name)}`);
    },
  });
  onTestFinished(() => {
    for (const name of ["canShare", "share"]) Reflect.deleteProperty(navigator, name);
  });
  const ride = rideOf(100);
  flushSync(() =>
    root.render(<ShareCard ride={ride} analysis={analyzeRide(ride, 200)} ftpW={200} newDurations={[]} />),
  );
  await page.getByText("Weitere Formate").click();
  for (const name of ["Speichern", "Teilen", "Anderes Format (TCX)", "Bild speichern"])
    await page.getByRole("button", { name, exact: true }).click();
  await expect.poll(() => handed).toEqual(["fit", "shared fit", "tcx", "png"]);
});

import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it } from "vitest";
import { page } from "vitest/browser";
import { setLanguage } from "../../../i18n/translate";
import { summarizeRide } from "../../record/samples";
import { TrainingSummary } from "./TrainingSummary";

const sample = { powerW: 200, cadenceRpm: 90, heartRateBpm: 140, speedMs: 8, gradePct: 0, altM: 0, gear: 9 };
const ride = summarizeRide(
  {
    id: "never-stored",
    kind: "free",
    title: "Freie Fahrt",
    startedAt: new Date(2026, 0, 2, 18, 30).getTime(),
    ftpW: 250,
  },
  Array.from({ length: 90 }, (_, s) => ({ ...sample, s, distanceM: s * 8 })),
);

let root: Root;
beforeEach(() => {
  setLanguage("de");
  root = createRoot(document.body.appendChild(document.createElement("div")));
});
afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
  setLanguage("system");
});

it("cheers for a ride that is stored, and leads to another try with one that isn't", async () => {
  const cheering = page.getByAltText("Radfahrer jubelt nach dem Training");
  const show = (isStored: boolean) =>
    flushSync(() =>
      root.render(<TrainingSummary result={{ ride, saved: Promise.resolve(isStored) }} onDone={() => {}} />),
    );
  show(true);
  await expect.element(cheering).toBeInTheDocument();
  expect(page.getByRole("button", { name: "Erneut versuchen" }).query()).toBeNull();
  show(false);
  await expect.element(page.getByRole("button", { name: "Erneut versuchen" })).toHaveFocus();
  expect(cheering.query()).toBeNull();
});

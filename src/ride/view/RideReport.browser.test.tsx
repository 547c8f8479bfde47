import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { expect, it } from "vitest";
import { page } from "vitest/browser";
import { setLanguage } from "../../i18n/translate";
import { summarizeRide } from "../../training/record/samples";
import { RideReport } from "./RideReport";
import "../../ui/styles/index.css";
import "./ride.css";

it("keeps the way back, which has the focus, in sight while somebody scrolls through the evaluation", async () => {
  setLanguage("de");
  const ride = summarizeRide(
    { id: "1", kind: "world", title: "Spiegelseerunde", startedAt: 0, ftpW: 240 },
    Array.from({ length: 120 }, (_, s) => ({
      s,
      powerW: 200,
      cadenceRpm: 90,
      heartRateBpm: 140,
      speedMs: 9,
      distanceM: 9 * s,
      gradePct: 1,
      altM: s / 10,
      gear: 9,
    })),
  );
  const root = createRoot(
    document.body.appendChild(Object.assign(document.createElement("div"), { className: "rx-stage" })),
  );
  flushSync(() => root.render(<RideReport ride={ride} isStored={false} onBack={() => {}} />));
  const report = page.getByRole("dialog").element();
  report.scrollTop = report.scrollHeight;
  await expect.poll(() => report.scrollTop).toBeGreaterThan(innerHeight);
  await expect.element(page.getByRole("button", { name: "Zurück", exact: true })).toBeInViewport({ ratio: 1 });
  root.unmount();
  document.body.replaceChildren();
  setLanguage("system");
});

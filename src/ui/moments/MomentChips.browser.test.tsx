import { StrictMode } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { FxLevel } from "../../core/feedback/fxLevel";
import type { RideMoment } from "../../core/feedback/rideMoment";
import { setLanguage } from "../../i18n/translate";
import { MomentChips } from "./MomentChips";

let root: Root;
const sprint: RideMoment = { id: 1, kind: "sprint", title: "Sprintwertung", sub: "0:38,2\u00a0· -1,4 s", pts: 12 };
const draft: RideMoment = { id: 2, kind: "draft", title: "Im Windschatten", sub: "" };

const show = (props: { moments?: RideMoment[]; moment?: RideMoment; level?: FxLevel; held?: boolean }) =>
  flushSync(() =>
    root.render(
      <StrictMode>
        <MomentChips level="full" {...props} />
      </StrictMode>,
    ),
  );
const pass = (ms: number) => flushSync(() => vi.advanceTimersByTime(ms));
const chips = () =>
  [...document.querySelectorAll(".moment")].map(
    ({ classList: [, form], textContent }) => `${form.replace("moment-", "")}: ${textContent}`,
  );

beforeEach(() => {
  setLanguage("de");
  vi.useFakeTimers();
  root = createRoot(document.body.appendChild(document.createElement("div")));
});

afterEach(() => {
  root.unmount();
  vi.useRealTimers();
  document.body.replaceChildren();
  setLanguage("system");
});

it("celebrates once what is told twice, and counts its points up", () => {
  show({ moments: [sprint], moment: sprint });
  expect(chips()).toEqual(["card: Sprintwertung0:38,2+0 Punkte-1,4\u00a0s"]);
  pass(1400);
  expect(chips()).toEqual(["card: Sprintwertung0:38,2+12 Punkte-1,4\u00a0s"]);
  pass(1000);
  show({ moments: [sprint, { ...draft, pts: 1 }] });
  expect(chips()).toEqual(["hint: Im Windschatten+0 Punkt"]);
});

it.each([
  { level: "full", form: "card", flashes: true },
  { level: "calm", form: "band", flashes: false },
  { level: "off", form: undefined, flashes: false },
] as const)("makes of a sprint at $level: $form", ({ level, form, flashes }) => {
  show({ moment: sprint, level });
  expect([chips().at(0)?.split(":")[0], document.querySelector(".moment-flash") !== null]).toEqual([form, flashes]);
});

it("leaves the screen at once to a card, and for good when nothing is to be celebrated", () => {
  show({ moment: sprint });
  show({ moment: sprint, held: true });
  expect(chips()).toEqual([]);
  show({ moment: sprint });
  expect(chips().length).toBe(1);
  show({ moment: sprint, level: "off" });
  pass(0);
  show({ moment: sprint });
  expect(chips()).toEqual([]);
});

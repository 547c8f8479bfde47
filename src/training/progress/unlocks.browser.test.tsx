import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { setLanguage } from "../../i18n/translate";
import { badgeCatalog } from "./badges";
import { levelInfo } from "./points";
import { ProgressSummary } from "./ProgressSummary";
import { ProgressToast } from "./ProgressToast";
import { progressStore } from "./progressStore";

let root: Root;
const pass = (ms: number) => flushSync(() => vi.advanceTimersByTime(ms));
const shown = (selector: string) => document.querySelector(selector)?.textContent;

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

it("names what a ride unlocked, one after the other", () => {
  flushSync(() => root.render(<ProgressToast />));
  const [first, second] = badgeCatalog;
  flushSync(() => {
    for (const badge of [first, second]) progressStore.unlocked.emit({ type: "badge", badge });
    progressStore.unlocked.emit({ type: "level", level: 2 });
  });
  const names = [0, 4199, 1, 4200, 4200].map((ms) => {
    pass(ms);
    return shown(".progress-toast b");
  });
  expect(names).toEqual(["Erste Fahrt", "Erste Fahrt", "Angekommen", "Level 2 erreicht!", undefined]);
});

it("counts the points up, and names the new level once the bar has gone over its end", () => {
  flushSync(() =>
    root.render(
      <ProgressSummary
        award={{
          points: 379,
          parts: [],
          before: levelInfo(300),
          after: levelInfo(679),
          badges: [],
          segs: [],
          holders: [],
        }}
      />,
    ),
  );
  const texts = [0, 1940, 20].map((ms) => {
    pass(ms);
    return shown(".progress-summary .row");
  });
  expect(texts).toEqual(["+0 PunkteLevel 2", "+379 PunkteLevel 2", "+379 PunkteLevel 3 erreicht!"]);
});

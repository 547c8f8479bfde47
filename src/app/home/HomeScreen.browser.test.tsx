import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { FakeController, FakeStrap, FakeTrainer } from "../../../tests/tools/fakeDrivers";
import { trainerHub } from "../../core/trainerHub";
import { setLanguage } from "../../i18n/translate";
import { updateGroupStore } from "../../online/groups/client/groupStore";
import { installNavigation } from "../../ui/navigation/navigation";
import { HomeScreen } from "./HomeScreen";
import "../../ui/styles/index.css";

let root: Root;
let opened: string[];
const live = { ...trainerHub.live };
const show = (onEvents?: () => void) =>
  flushSync(() =>
    root.render(
      <HomeScreen
        go={(screen) => {
          opened.push(screen);
        }}
        onEvents={onEvents}
      />,
    ),
  );
const frame = () =>
  new Promise((next) => {
    requestAnimationFrame(next);
  });
const banner = page.getByRole("button", { name: /^Verbinde dein Rad/ });

beforeEach(() => {
  setLanguage("de");
  opened = [];
  const host = document.body.appendChild(document.createElement("div"));
  host.id = "root";
  root = createRoot(host);
});

afterEach(async () => {
  root.unmount();
  document.body.replaceChildren();
  trainerHub.setTrainer(null);
  trainerHub.setHeartRate(null);
  for (const one of trainerHub.controllers) await trainerHub.removeController(one);
  Object.assign(trainerHub.live, live);
  setLanguage("system");
  await page.viewport(414, 896);
});

it("asks to connect until the trainer is connected, and shows how each device is doing", async () => {
  const trainer = new FakeTrainer();
  trainer.state = "connecting";
  const strap = new FakeStrap();
  strap.state = "error";
  show();
  trainerHub.setTrainer(trainer);
  trainerHub.setHeartRate(strap);
  trainerHub.addController(new FakeController());
  const status = page.getByRole("button", { name: /^Geräte:/ });
  await expect.element(status).toHaveTextContent("Trainer Controller 1/2 Puls");
  const dots = () => [...status.element().querySelectorAll(".dot")].map((dot) => dot.className);
  expect(dots()).toEqual(["dot warn", "dot warn", "dot bad"]);
  await banner.click();
  expect(opened).toEqual(["devices"]);

  trainer.become("connected");
  await expect.element(banner).not.toBeInTheDocument();
  expect(dots()[0]).toBe("dot ok");
});

it("begins with the ride, by keys alone", async () => {
  show(() => {
    opened.push("events");
  });
  const stop = installNavigation();
  await userEvent.keyboard("{ArrowDown}{Enter}{ArrowDown}{Enter}");
  stop();
  expect(opened).toEqual(["ride", "events"]);
});

it("offers the history in the place of missing events", () => {
  const buttons = () =>
    [...document.querySelectorAll(".features b, .home-tile b")].map(({ textContent }) => textContent);
  show(() => {});
  expect(buttons()).toEqual([
    "Strecken und freie Fahrt",
    "Gemeinsam fahren",
    "Training",
    "Gruppenfahrten",
    "Verlauf",
    "Minispiele",
    "Geräte",
    "Einstellungen",
  ]);
  show();
  expect(buttons()).toEqual([
    "Strecken und freie Fahrt",
    "Training",
    "Verlauf",
    "Gruppenfahrten",
    "Minispiele",
    "Geräte",
    "Einstellungen",
  ]);
});

it.each([
  { width: 500, rows: [1, 1, 1, 1, 1] },
  { width: 560, rows: [2, 2, 1] },
  { width: 800, rows: [3, 2] },
  { width: 1200, rows: [5] },
])(
  "at $width pixels its tiles stand in rows of $rows, each of them full, with their names whole",
  async ({ width, rows }) => {
    await page.viewport(width, 800);
    show(() => {});
    const list = document.querySelector(".home-tiles")!.getBoundingClientRect();
    const boxes = [...document.querySelectorAll(".home-tile")].map((tile) => tile.getBoundingClientRect());
    const found = [...new Set(boxes.map(({ top }) => top))].map((top) => boxes.filter((box) => box.top === top));
    expect(found.map(({ length }) => length)).toEqual(rows);
    for (const row of found) expect(row.at(-1)!.right).toBeCloseTo(list.right, 0);
    expect(document.documentElement.scrollWidth).toBe(width);
    await document.fonts.ready;
    const cut = [...document.querySelectorAll(".home-tile")].filter((tile) => tile.scrollWidth > tile.clientWidth);
    expect(cut.map(({ textContent }) => textContent)).toEqual([]);
  },
);

it("lets live values pass without adding or removing anything", async () => {
  const trainer = new FakeTrainer();
  const strap = new FakeStrap();
  trainerHub.setTrainer(trainer);
  trainerHub.setHeartRate(strap);
  show(() => {});
  await frame();
  const changes: MutationRecord[] = [];
  const watching = new MutationObserver((records) => {
    changes.push(...records);
  });
  watching.observe(document.body, { childList: true, subtree: true });
  const before = trainerHub.snapshotVersion;
  // As many readings as come in ten seconds.
  for (let i = 0; i < 40; i++) {
    trainer.report({ powerW: 150 + i, cadenceRpm: 80 + i, speedKmh: 30 + i });
    strap.onBpm.emit(120 + i);
    await frame();
  }
  expect(trainerHub.snapshotVersion).toBeGreaterThan(before + 30);
  watching.disconnect();
  expect(changes).toEqual([]);
});

it("counts the minutes until the next group ride", () => {
  vi.useFakeTimers({ toFake: ["Date", "setInterval", "clearInterval"] });
  updateGroupStore({ rides: [{ code: "RYDE22", start: Date.now() + 15 * 60_000, title: 1, route: "spiegelsee" }] });
  show();
  const text = () => page.getByRole("button", { name: /^Gruppenfahrten/ }).element().textContent;
  const before = text();
  flushSync(() => {
    vi.advanceTimersByTime(5 * 60_000);
  });
  expect([before, text()]).toEqual([15, 10].map((n) => `GruppenfahrtenFeierabendrunde startet in ${n} min`));
  flushSync(() => {
    updateGroupStore({ rides: [] });
  });
  expect(text()).toBe("GruppenfahrtenMit Freunden verabreden");
  vi.useRealTimers();
});

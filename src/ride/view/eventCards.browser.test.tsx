import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { FastRide } from "../../../tests/tools/fastRide";
import type { GroupResultRow } from "../../core/groupResults";
import { setLanguage } from "../../i18n/translate";
import { EventFinishOverlay } from "../../online/groups/event/EventFinishOverlay";
import type { EventRideInfo } from "../../online/groups/event/eventRide";
import { EventWaitCard } from "../../online/groups/event/EventWaitCard";
import { ServerClock } from "../../online/groups/live/serverClock";
import { badgeCatalog } from "../../training/progress/badges";
import { levelInfo } from "../../training/progress/points";
import type { RideRecord } from "../../training/records";
import type { FinishRecord } from "../session/finishRecord";
import { FinishCard } from "./FinishCard";
import { RideView } from "./RideView";
import "../../ui/styles/index.css";

const names = ["Mira", "Jonas K.", "Ødegård", "Anna-Lena", "Tom"];
const event: EventRideInfo = {
  id: "gr-test",
  title: "Feierabendrunde",
  kind: "group",
  startAt: 0,
  wkg: [1.8, 2.3],
  together: false,
  token: "test",
};
const sizes = [
  [960, 540],
  [1366, 768],
  [1920, 1080],
  [844, 390],
  [390, 844],
] as const;

let root: Root;
beforeEach(() => {
  setLanguage("de");
  root = createRoot(document.body.appendChild(document.createElement("div")));
});
afterEach(async () => {
  root.unmount();
  document.body.replaceChildren();
  setLanguage("system");
  await page.viewport(414, 896);
});

/**
 * Returns which elements of `by` overlap those of `parts`. The countdown is cut to its digits, which are lower than its
 * box.
 */
function covered(parts: string, by: string): string[] {
  const boxes = (selector: string) =>
    [...document.querySelectorAll(selector)].map((part) => ({
      name: part.className || part.textContent,
      box: part.getBoundingClientRect(),
    }));
  const hides = (a: DOMRect, b: DOMRect) =>
    a.left < b.right - 2 && a.right > b.left + 2 && a.top < b.bottom - 2 && a.bottom > b.top + 2;
  return boxes(parts).flatMap((part) =>
    boxes(by).flatMap((other) => {
      const inset = other.name === "w-countdown" ? 0.15 * other.box.height : 0;
      const box = new DOMRect(other.box.x, other.box.y + inset, other.box.width, other.box.height - 2 * inset);
      return hides(part.box, box) ? [`${innerWidth} × ${innerHeight}: ${other.name} on ${part.name}`] : [];
    }),
  );
}

/** Opens a group ride and waits at its start line, among friends. */
async function waitAtLine(onLeave = () => {}) {
  const ride = new FastRide();
  const { ports, page: clocks } = ride.parts;
  let refuse = () => {};
  ports.joinRoom = (_, _name, handlers) => {
    names.forEach((name, i) => handlers.onJoin?.(`f${i}`, name, "road"));
    refuse = () => handlers.onRefused?.();
    return {
      state: "online",
      social: true,
      ownIds: new Set(["own"]),
      clock: new ServerClock(clocks.wallMs),
      send() {},
      greet: () => true,
      say: () => true,
      close() {},
      finish() {},
    };
  };
  const sel = { routeId: "spiegelsee", laps: 1, bots: 2, ghost: false, rings: false, quality: "auto" } as const;
  const own = { ...event, startAt: clocks.wallMs() + 40_000 };
  flushSync(() => root.render(<RideView sel={sel} event={own} parts={ride.parts} onLeave={onLeave} />));
  await expect
    .poll(() => {
      ride.pass(0.5);
      return ride.view?.frames ?? 0;
    })
    .toBeGreaterThan(0);
  return { ride, refuse: () => refuse() };
}

it("keeps what somebody without a trainer can press clear of the card before a common start, and of its last numbers", async () => {
  const { ride } = await waitAtLine();
  ride.trainer.become("idle");
  const offer = ".w-safe, .trainer-offer button";
  const seen: string[] = [];
  const look = async (parts: string, by: string) => {
    await expect
      .poll(() => {
        ride.pass(0.5);
        return document.querySelector(by) && document.querySelector(".trainer-offer");
      })
      .toBeTruthy();
    for (const [width, height] of sizes) {
      await page.viewport(width, height);
      // The HUD learns of the new size with the next frame.
      await new Promise(requestAnimationFrame);
      seen.push(...covered(parts, by));
    }
  };
  await look(`${offer}, .rx-actions > *, .w-chart, .w-map`, ".ev-wait");
  await look(offer, ".w-countdown");
  expect(seen).toEqual([]);
});

it("says for good that a ride is cancelled, and lets everybody at its line leave or ride alone, also on a small phone on its side", async () => {
  const onLeave = vi.fn();
  const { ride, refuse } = await waitAtLine(onLeave);
  await page.viewport(568, 320);
  refuse();
  ride.pass(60);
  const card = page.getByRole("dialog", { name: event.title });
  await expect.element(card).toHaveTextContent("Event ist nicht mehr offen");
  const [back, alone] = ["Zurück", "Allein fahren"].map((name) => card.getByRole("button", { name }));
  expect([back, alone].filter((button) => button.element().getBoundingClientRect().bottom > innerHeight)).toEqual([]);
  await expect.element(back).toHaveFocus();
  await back.click();
  expect(onLeave).toHaveBeenCalledOnce();
  await alone.click();
  await expect.element(card).not.toBeInTheDocument();
  // The waiting card must not come back, not even until the next HUD update.
  expect(document.querySelector(".ev-wait")).toBeNull();
});

it("keeps the title, the clock and the first friends at the line in sight, however many wait there with a phone of any kind", async () => {
  const riders = Array.from({ length: 20 }, (_, i) => `Annemarie ${i + 1}`);
  flushSync(() =>
    root.render(
      <main className="rx-stage">
        <EventWaitCard event={event} hud={{ waitS: 95, riders, companions: [], online: true }} />
      </main>,
    ),
  );
  const outside: string[] = [];
  for (const [width, height] of [
    [568, 320],
    [667, 375],
    [844, 390],
    [360, 640],
    [390, 844],
  ]) {
    await page.viewport(width, height);
    for (const part of document.querySelectorAll(".ev-wait :is(h1, .ev-left, li:first-child)")) {
      const { left, top, right, bottom } = part.getBoundingClientRect();
      if (left < 0 || top < 0 || right > width || bottom > height)
        outside.push(`${width} × ${height}: ${part.textContent}`);
    }
  }
  expect(outside).toEqual([]);
});

it("leaves the button below the results of a common ride in sight, however many there are", async () => {
  const results = Array.from({ length: 10 }, (_, i): GroupResultRow => [`f${i}`, `Fahrer ${i + 1}`, 1800 + i, 0]);
  const finish = { timeS: 1803, event: { late: false, offline: false }, award: null };
  flushSync(() =>
    root.render(
      <EventFinishOverlay
        event={event}
        finish={finish}
        results={results}
        bots={[]}
        companions={0}
        ownIds={new Set(["f3"])}
        fellows={[]}
        onDone={() => {}}
      />,
    ),
  );
  for (const [width, height] of sizes) {
    await page.viewport(width, height);
    const { top, bottom } = page.getByRole("button", { name: "Fertig" }).element().getBoundingClientRect();
    expect([width, top > 0 && bottom <= innerHeight]).toEqual([width, true]);
  }
});

it("leaves no empty place in the results of a common ride for a picture that doesn't come", () => {
  const finish = { timeS: 1803, event: { late: false, offline: true }, award: null };
  flushSync(() =>
    root.render(
      <EventFinishOverlay
        event={event}
        finish={finish}
        results={[]}
        bots={[]}
        companions={0}
        ownIds={new Set()}
        fellows={[]}
        onDone={() => {}}
      />,
    ),
  );
  const banner = document.querySelector(".ev-banner")!;
  const heights = ["load", "error"].map((happened) => {
    banner.dispatchEvent(new Event(happened));
    return banner.getBoundingClientRect().height;
  });
  expect(heights).toEqual([expect.toSatisfy((height: number) => height > 50), 0]);
});

it.each([
  { who: "a friend is on the way", hint: "Die anderen sind noch unterwegs." },
  { who: "a companion is on the way", fellows: [], companions: 2, hint: "Die anderen sind noch unterwegs." },
  {
    who: "everybody else has left or arrived",
    fellows: [{ id: "f2", name: "Mira", isHere: false }],
    companions: 1,
    hint: undefined,
  },
  { who: "there was no connection", offline: true, hint: "Ohne Verbindung gibt es nur deine Zeit." },
  { who: "the connection has come back", offline: true, ownId: "f1", hint: "Die anderen sind noch unterwegs." },
  { who: "the rider came late", late: true, fellows: [], hint: "Später eingestiegen" },
])(
  "tells after the award what the list of results lacks, when $who",
  ({
    hint,
    late = false,
    offline = false,
    ownId = "self",
    companions = 1,
    fellows = [{ id: "f2", name: "Mira", isHere: true }],
  }) => {
    const award = {
      points: 12,
      parts: [],
      before: levelInfo(0),
      after: levelInfo(12),
      holders: [],
      segs: [],
      badges: [],
    };
    const bots = [{ id: "bot0", name: "Kim", timeS: 600, late: false }];
    flushSync(() =>
      root.render(
        <EventFinishOverlay
          event={event}
          finish={{ timeS: 600, event: { late, offline }, award }}
          results={[[ownId, "Ada", 600, 0]]}
          bots={bots}
          companions={companions}
          ownIds={new Set(["self", "f1"])}
          fellows={fellows}
          onDone={() => {}}
        />,
      ),
    );
    const after = document.querySelector(".progress-summary")!.nextElementSibling!;
    expect(after.textContent).toContain(hint ?? "Fertig");
  },
);

it("shows whole what the first press after a ride does, also in low windows: phones on their side, and laptops at 200 %", async () => {
  const award = {
    points: 12,
    parts: [{ key: "km", points: 12 }],
    before: levelInfo(0),
    after: levelInfo(12),
    holders: [],
    segs: [],
    badges: badgeCatalog.slice(0, 1),
  } as const;
  const finish: FinishRecord = {
    timeS: 157,
    distM: 1280,
    avgPowerW: 168,
    ascentM: 1,
    collect: false,
    points: 0,
    rings: 0,
    ringsTotal: 0,
    ghostDeltaS: null,
    prevBestS: null,
    newBest: false,
    saved: true,
    stored: Promise.resolve(true),
    event: null,
    early: true,
    ride: { id: "1" } as RideRecord,
    award,
  };
  const below: string[] = [];
  for (const onRestart of [undefined, () => {}]) {
    flushSync(() =>
      root.render(
        <main className="rx-stage">
          <FinishCard
            finish={finish}
            isLost={false}
            onStored={() => {}}
            onDetail={() => {}}
            onRestart={onRestart}
            isEvent={!onRestart}
            others={null}
            onLeave={() => {}}
          />
        </main>,
      ),
    );
    for (const [width, height] of [...sizes, [640, 360], [683, 384]] as const) {
      await page.viewport(width, height);
      const { bottom } = document.querySelector(".rx-card .btn.primary")!.getBoundingClientRect();
      if (bottom > innerHeight) below.push(`${width} × ${height}: ${Math.round(bottom)}`);
    }
  }
  expect(below).toEqual([]);
});

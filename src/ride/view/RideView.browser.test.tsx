import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { FakeController } from "../../../tests/tools/fakeDrivers";
import { FastRide } from "../../../tests/tools/fastRide";
import { watchLeftovers } from "../../../tests/tools/leftovers";
import { trainerHub } from "../../core/trainerHub";
import { KeyboardController } from "../../devices/controllers/keyboardController";
import { setLanguage } from "../../i18n/translate";
import { installNavigation } from "../../ui/navigation/navigation";
import type { WorldSelection } from "../session/worldSelection";
import { clearArea } from "./clearArea";
import { RideView } from "./RideView";
import "../../ui/styles/index.css";

const sel: WorldSelection = { routeId: "spiegelsee", laps: 1, bots: 2, ghost: false, rings: false, quality: "auto" };

let root: Root;
let ride: FastRide;
let left: number;
let stopNavigation: () => void;

beforeEach(() => {
  setLanguage("de");
  const host = document.body.appendChild(document.createElement("div"));
  host.id = "root";
  root = createRoot(host);
  left = 0;
  stopNavigation = installNavigation();
});

afterEach(async () => {
  root.unmount();
  stopNavigation();
  document.body.replaceChildren();
  for (const one of trainerHub.controllers) await trainerHub.removeController(one);
  setLanguage("system");
});

const show = (more: Partial<WorldSelection> = {}) =>
  flushSync(() =>
    root.render(
      <RideView
        sel={{ ...sel, ...more }}
        parts={ride.parts}
        onLeave={() => {
          left++;
        }}
        onRestart={() => {}}
      />,
    ),
  );

const button = (name: string) => page.getByRole("button", { name, exact: true });

/** Rides for some seconds, and lets the page catch up. */
async function pass(seconds: number): Promise<void> {
  ride.pass(seconds);
  await new Promise((next) => {
    setTimeout(next, 20);
  });
}

async function open(
  options: ConstructorParameters<typeof FastRide>[0] = {},
  more: Partial<WorldSelection> = {},
): Promise<void> {
  ride = new FastRide(options);
  await start(more);
}

async function start(more: Partial<WorldSelection>): Promise<void> {
  show(more);
  await expect
    .poll(() => {
      ride.pass(0.5);
      return ride.view?.frames ?? 0;
    })
    .toBeGreaterThan(0);
}

async function rideToFork(): Promise<void> {
  await open();
  await pass(5);
  for (let i = 0; i < 900 && !document.querySelector(".w-fork"); i++) await pass(5);
}

const pickedWay = () => document.querySelector(".w-fork-card[aria-pressed='true'] b")?.textContent;

describe("a press", () => {
  it("on the controller's B pauses, and the next one goes on; the button that shows it does the same", async () => {
    const controller = new FakeController();
    trainerHub.addController(controller);
    await open();
    await pass(10);
    const press = () => {
      controller.press("b");
      controller.press("b", false);
    };
    press();
    await expect.element(button("Weiter")).toBeVisible();
    press();
    await expect.element(button("Weiter")).not.toBeInTheDocument();
    await pass(3);
    expect(ride.parts.hub.target.kind).toBe("ride");
    await page.getByTitle("Pause (Esc)").click();
    await expect.element(button("Weiter")).toBeVisible();
  });

  it("on Escape does the same, however long, and leaves the keyboard's focus to the cards", async () => {
    await open();
    await pass(10);
    await userEvent.keyboard("{Escape>4/}");
    await expect.element(button("Weiter")).toHaveFocus();
    await userEvent.keyboard("{ArrowDown}");
    await expect.element(button("Ansicht wechseln")).toHaveFocus();
    await userEvent.keyboard("{Escape}");
    await expect.element(button("Weiter")).not.toBeInTheDocument();
  });

  it("on Escape closes the list of keys first, and ends the pause with the next one", async () => {
    await open();
    await pass(10);
    await userEvent.keyboard("{Escape}");
    await button("Steuerung").click();
    await expect.element(page.getByRole("table")).toBeVisible();
    await userEvent.keyboard("{Escape}");
    await expect.element(page.getByRole("table")).not.toBeInTheDocument();
    await expect.element(button("Weiter")).toBeVisible();
    await userEvent.keyboard("{Escape}");
    await expect.element(button("Weiter")).not.toBeInTheDocument();
  });

  it("on an arrow key takes one step at a fork, with simulated controllers or without", async () => {
    await rideToFork();
    const ways = [...document.querySelectorAll(".w-fork-card b")].map(({ textContent }) => textContent);
    const straight = ways.indexOf("Hauptstrecke");
    expect(pickedWay()).toBe("Hauptstrecke");
    const [key, back] = straight > 0 ? ["{ArrowLeft}", "{ArrowRight}"] : ["{ArrowRight}", "{ArrowLeft}"];
    const side = ways[straight > 0 ? straight - 1 : straight + 1];

    await userEvent.keyboard(key);
    await expect.poll(pickedWay).toBe(side);
    await userEvent.keyboard("{ArrowUp}");
    await expect.poll(pickedWay).toBe("Hauptstrecke");

    for (const hand of ["left", "right"] as const) {
      const controller = new KeyboardController(hand);
      for (const hub of [trainerHub, ride.parts.hub]) hub.addController(controller);
      await controller.connect();
    }
    await userEvent.keyboard(key);
    await expect.poll(pickedWay).toBe(side);
    await userEvent.keyboard(back);
    await expect.poll(pickedWay).toBe("Hauptstrecke");
  });
});

describe("the end of a ride", () => {
  const endAfter = async (seconds: number) => {
    await pass(3.7 + seconds);
    await userEvent.keyboard("{Escape}");
    await button("Beenden und speichern").click();
  };

  it.each([
    { seconds: 30, stores: true, says: "Fahrten unter einer Minute werden nicht gespeichert.", saved: 0 },
    { seconds: 90, stores: true, says: null, saved: 1 },
    { seconds: 90, stores: false, says: "Fahrt konnte nicht gespeichert werden.", saved: 0 },
  ])("after $seconds s says: $says", async ({ seconds, stores, says, saved }) => {
    await open({ stores });
    await endAfter(seconds);
    await expect
      .element(button(seconds < 60 ? "Nochmal" : stores ? "Auswertung und Strava" : "Erneut versuchen"))
      .toHaveFocus();
    expect(ride.saved.length).toBe(saved);
    const notes = () =>
      [...document.querySelectorAll(".rx-card .rx-quiet, .rx-card [role=alert]")].map(({ textContent }) => textContent);
    await expect.poll(notes).toEqual(says ? [says] : []);
  });
});

it("shows the evaluation of a finished ride, and comes back from it", async () => {
  await open();
  await pass(80);
  await userEvent.keyboard("{Escape}");
  let shownIn: unknown;
  ride.view!.showIn = (area) => {
    shownIn = area;
  };
  await button("Beenden und speichern").click();
  await expect.element(button("Auswertung und Strava")).toHaveFocus();
  // The free part of the picture is reported a little after a card has opened.
  const besideCard = clearArea(document.querySelector<HTMLElement>(".rx-host")!.parentElement!);
  await expect.poll(() => shownIn).toEqual(besideCard);
  await button("Auswertung und Strava").click();
  await expect.element(page.getByRole("heading", { name: "Auswertung", exact: true })).toBeVisible();
  await expect.element(button("Zurück")).toHaveFocus();
  const { frames } = ride.view!;
  await pass(1);
  expect(ride.view!.frames, "drawn where nobody sees it").toBe(frames);
  await userEvent.keyboard("{Escape}");
  await expect.element(button("Auswertung und Strava")).toHaveFocus();
  await pass(1);
  expect(ride.view!.frames).toBeGreaterThan(frames);
  await expect.poll(() => shownIn).toEqual(besideCard);
  expect(left).toBe(0);
});

it("leaves the celebration at the line in sight until a press opens the card", async () => {
  const controller = new FakeController();
  trainerHub.addController(controller);
  await open({ powerW: 900, frameMs: 250 });
  const atLine = () => document.querySelector(".rx-line");
  for (let i = 0; i < 400 && !atLine() && !document.querySelector(".rx-card"); i++) await pass(20);
  expect(atLine()?.textContent).toMatch(/^Im Ziel! \d+:\d\d/);
  controller.press("a");
  await expect.element(button("Auswertung und Strava")).toBeVisible();
});

it("goes on when the same choice arrives in a new record, and begins anew with another one", async () => {
  await open();
  await pass(10);
  const { view } = ride;
  show();
  await pass(1);
  expect([ride.view, view!.disposed]).toEqual([view, false]);
  show({ bots: 4 });
  await expect.poll(() => ride.view !== view).toBe(true);
  expect(view!.disposed).toBe(true);
});

it("says why a world can't start, and leads back", async () => {
  ride = new FastRide();
  ride.parts.ports.createView = () => {
    throw new Error("WebGL fehlt");
  };
  show();
  await expect.element(page.getByText("WebGL fehlt")).toBeVisible();
  await button("Zurück").click();
  expect(left).toBe(1);
});

it("asks before a ride is discarded that would have been kept", async () => {
  await open();
  await pass(80);
  await userEvent.keyboard("{Escape}");
  const discard = button("Verwerfen").element() as HTMLElement;
  const press = (atMs: number) =>
    flushSync(() =>
      discard.dispatchEvent(
        Object.defineProperty(new MouseEvent("click", { bubbles: true }), "timeStamp", { value: atMs }),
      ),
    );
  await expect.element(button("Weiter")).toHaveFocus();
  discard.focus();
  // Quick taps of a finger come as single clicks, not as double clicks.
  for (const atMs of [1000, 1250, 1500, 1750]) press(atMs);
  await expect.element(button("Wirklich verwerfen?")).toBeVisible();
  expect(left).toBe(0);
  // However long it is held, a key is one press.
  await userEvent.keyboard("{ArrowUp}{ArrowDown}{Enter>4/}");
  await expect.element(button("Wirklich verwerfen?")).toHaveFocus();
  expect(left).toBe(0);
  press(performance.now() + 1000);
  expect([left, ride.saved]).toEqual([1, []]);
});

it("says what is wrong with the trainer, while there is something", async () => {
  await open();
  for (const [state, note] of [
    ["connected", undefined],
    ["reconnecting", "Sicherheitsmodus: Trainer verbindet neu"],
    ["connected", undefined],
    ["idle", "Kein Trainer verbunden"],
  ] as const) {
    ride.trainer.become(state);
    await expect
      .poll(async () => {
        await pass(1);
        return document.querySelector(".w-safe")?.textContent;
      })
      .toBe(note);
  }
  // Riders without a trainer are offered a simulated one: on the road, and on the pause card, where controllers reach
  // it.
  await expect.element(button("Ohne Rad testen")).toBeVisible();
  await userEvent.keyboard("{Escape}");
  await expect.element(button("Weiter")).toBeVisible();
  await button("Ohne Rad testen").click();
  await expect.element(button("Ohne Rad testen")).not.toBeInTheDocument();
  trainerHub.setTrainer(null);
});

it("holds fixed watts by key and button, in steps", async () => {
  await open();
  await pass(20);
  await userEvent.keyboard("f");
  await expect.element(page.getByRole("group", { name: "Feste Leistung" })).toBeVisible();
  const { target } = ride.parts.hub;
  const watts = target.kind === "erg" ? target.watts : 0;
  await userEvent.keyboard("+");
  await button("5 W mehr").click();
  expect(ride.parts.hub.target).toMatchObject({ kind: "erg", watts: watts + 10 });
  await userEvent.keyboard("{PageDown}f");
  expect(ride.parts.hub.target.kind).toBe("ride");
});

it("celebrates what its effects tell, but neither on the pause card nor during the countdown after it", async () => {
  ride = new FastRide();
  let tell: (title: string) => void = () => {};
  const { createEffects } = ride.parts.ports;
  ride.parts.ports.createEffects = (parts) => {
    let id = 0;
    tell = (title) => parts.onMoment({ id: ++id, kind: "kom", title, sub: "4:12,3" });
    return createEffects(parts);
  };
  await start({});
  await pass(5);
  const seen = () => [...document.querySelectorAll(".moment-title")].map(({ textContent }) => textContent);
  tell("Erste Bergwertung");
  tell("Zweite Bergwertung");
  await expect.poll(seen).toEqual(["Erste Bergwertung"]);
  await userEvent.keyboard("{Escape}");
  await expect.element(button("Weiter")).toBeVisible();
  expect(seen()).toEqual([]);
  expect(
    [...document.querySelectorAll(".w-toast")].filter((toast) => toast.checkVisibility({ visibilityProperty: true })),
  ).toEqual([]);
  await userEvent.keyboard("{Escape}");
  await pass(1);
  expect(seen()).toEqual([]);
  await pass(3);
  await expect.poll(seen).not.toEqual([]);
});

it("goes through how much is celebrated, one press after the other", async () => {
  await open();
  await pass(5);
  await userEvent.keyboard("{Escape}");
  for (const name of ["Feiern: voll", "Feiern: dezent", "Feiern: aus"]) await button(name).click();
  await expect.element(button("Feiern: voll")).toBeVisible();
});

it("leaves no listener, timer or frame behind", async () => {
  ride = new FastRide({ ghostMs: 8 });
  const leftovers = watchLeftovers();
  try {
    await start({ ghost: true });
    await pass(70);
    await userEvent.keyboard("{Escape}");
    flushSync(() => root.render(null));
    expect(ride.view!.disposed).toBe(true);
    // The loading keeps one timer for a moment, which ends by itself.
    await expect.poll(() => leftovers.count()).toBe(0);
  } finally {
    leftovers.dispose();
  }
});

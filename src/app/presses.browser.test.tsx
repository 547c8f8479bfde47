import type { ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { FakeController, FakeTrainer } from "../../tests/tools/fakeDrivers";
import { FastRide } from "../../tests/tools/fastRide";
import { SignInScreen } from "../account/screens/SignInScreen";
import { simKeyMap, type ControllerButton } from "../core/records";
import { trainerHub } from "../core/trainerHub";
import { KeyboardController } from "../devices/controllers/keyboardController";
import { setLanguage } from "../i18n/translate";
import { WorldRideScreen } from "../ride/screens/WorldRideScreen";
import { installNavigation } from "../ui/navigation/navigation";
import { NavHintBar } from "../ui/popups/NavHintBar";
import "../ui/styles/index.css";

let root: Root;
let ride: FastRide;
let controller: FakeController;
let stops: (() => void)[];

beforeEach(async () => {
  setLanguage("de");
  localStorage.clear();
  await page.viewport(1280, 800);
  const host = document.body.appendChild(document.createElement("div"));
  host.id = "root";
  root = createRoot(host);
  ride = new FastRide();
  controller = new FakeController();
  trainerHub.addController(controller);
  // Without a trainer, the pause would also offer to connect one.
  trainerHub.setTrainer(new FakeTrainer());
  // The highest gear, so that a press that shifts up by mistake makes the controller vibrate.
  trainerHub.setGear(23);
  // `FastRide` has a trainer hub of its own, which has to hear the buttons, too.
  stops = [installNavigation(), trainerHub.onButton.on((event) => ride.parts.hub.onButton.emit(event))];
});

afterEach(async () => {
  root.unmount();
  for (const stop of stops) stop();
  document.body.replaceChildren();
  for (const one of trainerHub.controllers) await trainerHub.removeController(one);
  trainerHub.setTrainer(null);
  trainerHub.setGear(9);
  localStorage.clear();
  setLanguage("system");
  await page.viewport(414, 896);
});

const show = (screen: ReactNode) =>
  flushSync(() =>
    root.render(
      <>
        {screen}
        <NavHintBar />
      </>,
    ),
  );
const focus = (element: Element) => (element as HTMLElement).focus();
const focusButton = async (name: string) => focus(await page.getByRole("button", { name, exact: true }).findElement());

/** Lets a moment of the ride pass, and the page catch up. */
async function pass(seconds = 0.25): Promise<void> {
  ride.pass(seconds);
  await new Promise((next) => {
    setTimeout(next, 40);
  });
}

const text = (selector: string) => document.querySelector(selector)?.textContent ?? null;
const nameOf = (element: Element | null) =>
  element === document.body
    ? null
    : (element?.getAttribute("aria-label") ??
      (element as HTMLInputElement).labels?.[0]?.textContent ??
      element?.querySelector("b")?.textContent ??
      element?.textContent);

/** Everything that a press might change. */
const seen = () => ({
  screen: text("[role=dialog] :is(h1, h2)") ?? text(".topbar .title") ?? text("main h1"),
  focus: nameOf(document.activeElement),
  chart: text(".w-chart [aria-pressed=true]"),
  view: localStorage.getItem("quenmark.world.view.v1"),
  way: text(".w-fork-card[aria-pressed=true] b"),
  typed: text(".nav-osk-text"),
  watts: Number.parseInt(text(".rx-erg b") ?? "0", 10),
  gear: trainerHub.gear + ride.parts.hub.gear,
  vibrations: controller.vibrations.length,
});
type Seen = ReturnType<typeof seen>;

/** What has changed since `before`: the new texts, and by how much numbers differ. */
const changesSince = (before: Seen): Partial<Seen> =>
  Object.fromEntries(
    Object.entries(seen()).flatMap(([name, now]) => {
      const then = before[name as keyof Seen];
      return now === then ? [] : [[name, typeof now === "number" ? now - Number(then) : now]];
    }),
  );

interface Press {
  button?: ControllerButton;
  key?: string;
  does: Partial<Seen>;
}

const journey: { place: string; come: () => unknown; isTyped?: boolean; presses: Press[] }[] = [
  {
    place: "menu",
    come: async () => {
      show(<WorldRideScreen parts={ride.parts} onExit={() => {}} />);
      await focusButton("Losfahren");
    },
    presses: [
      { button: "shiftUpR", key: "{PageDown}", does: { focus: "Weitblickrunde" } },
      { button: "up", key: "{ArrowUp}", does: { focus: "Falkenjoch" } },
    ],
  },
  {
    place: "start",
    come: () => focusButton("Losfahren"),
    presses: [{ button: "a", key: "{Enter}", does: { screen: null, focus: null, chart: "5 min" } }],
  },
  {
    place: "ride",
    come: () => pass(4),
    presses: [
      { button: "shiftUpL", key: ",", does: { gear: -1 } },
      { button: "z", key: "v", does: { view: "close" } },
      { button: "up", key: "d", does: { chart: null } },
      { button: "y", key: "d", does: { chart: "5 min" } },
      { button: "down", does: { chart: "10 min" } },
    ],
  },
  {
    place: "fixed watts",
    come: () => page.getByRole("button", { name: "Feste Watt" }).click(),
    presses: [
      { button: "up", key: "+", does: { watts: 5 } },
      { button: "down", key: "-", does: { watts: -5 } },
    ],
  },
  {
    place: "pause",
    come: () => page.getByRole("button", { name: "Feste Watt" }).click(),
    presses: [
      { button: "b", key: "{Escape}", does: { screen: "Pause", focus: "Weiter" } },
      { button: "shiftUpR", key: "{PageDown}", does: { focus: "Verwerfen" } },
      { button: "shiftUpL", key: "{PageUp}", does: { focus: "Weiter" } },
      { button: "down", key: "{ArrowDown}", does: { focus: "Ansicht wechseln" } },
      { button: "a", key: "{Enter}", does: { view: "ego" } },
      { button: "b", key: "{Escape}", does: { screen: null, focus: null } },
    ],
  },
  {
    place: "fork",
    come: async () => {
      while (!document.querySelector(".w-fork")) await pass(2);
    },
    presses: [
      { button: "left", key: "{ArrowLeft}", does: { way: "Schleife" } },
      { button: "up", key: "{ArrowUp}", does: { way: "Hauptstrecke" } },
    ],
  },
  {
    place: "second ride",
    come: async () => {
      await userEvent.keyboard("{Escape}");
      for (const name of ["Beenden und speichern", "Nochmal"]) await page.getByRole("button", { name }).click();
      while (!document.querySelector(".w-chart")) await pass();
      await pass(4);
    },
    presses: [
      { button: "onL", key: "{Escape}", does: { screen: "Pause", focus: "Weiter" } },
      { button: "a", key: "{Enter}", does: { screen: null, focus: null } },
      { button: "up", key: "d", does: { chart: null } },
    ],
  },
  {
    place: "ride after one that was left",
    come: async () => {
      await userEvent.keyboard("{Escape}");
      for (const name of ["Verwerfen", "Losfahren"]) await page.getByRole("button", { name }).click();
      while (!document.querySelector(".w-hud")) await pass();
      await pass(4);
    },
    presses: [
      { button: "down", key: "{ArrowDown}", does: {} },
      { button: "z", key: "v", does: { view: "high" } },
    ],
  },
  {
    // While the rider writes a text, letter keys write letters, even those that play a simulated controller.
    place: "keyboard on the screen",
    isTyped: true,
    come: async () => {
      show(<SignInScreen reason="none" />);
      focus(page.getByLabelText("E-Mail", { exact: true }).element());
      controller.press("a");
    },
    presses: [
      { button: "right", key: "{ArrowRight}", does: { focus: "w" } },
      { button: "a", key: "{Enter}", does: { typed: "w" } },
      { button: "y", key: "{Backspace}", does: { typed: "" } },
      { key: "l", does: { typed: "l" } },
      { button: "b", key: "{Escape}", does: { screen: "Willkommen bei Tarnwell", focus: "E-Mail", typed: null } },
    ],
  },
  {
    place: "registration",
    isTyped: true,
    come: () => page.getByRole("button", { name: "Neues Konto" }).click(),
    presses: [{ button: "b", key: "{Escape}", does: { screen: "Willkommen bei Tarnwell", focus: "E-Mail" } }],
  },
];

async function connectSimulated(): Promise<void> {
  for (const hand of ["left", "right"] as const) {
    const one = new KeyboardController(hand);
    trainerHub.addController(one);
    await one.connect();
  }
}

type Device = "controller" | "simulated controller" | "keyboard";

/** Returns a function that presses the button or key on the device, or nothing if the device has none for it. */
function pressOn(device: Device, { button, key }: Press, isTyped = false): (() => unknown) | undefined {
  if (device === "controller")
    return (
      button &&
      (() => {
        for (const down of [true, false]) controller.press(button, down);
      })
    );
  const code = Object.keys(simKeyMap).find((one) => simKeyMap[one] === button);
  const keys = device === "keyboard" || isTyped ? key : code && `[${code}]`;
  return keys ? () => userEvent.keyboard(keys) : undefined;
}

it.each<Device>(["controller", "simulated controller", "keyboard"])(
  "each press on a %s does one thing, wherever the rider is",
  async (device) => {
    if (device === "simulated controller") await connectSimulated();
    for (const { place, come, isTyped, presses } of journey) {
      await come();
      await pass();
      for (const one of presses) {
        const press = pressOn(device, one, isTyped);
        if (!press) continue;
        const before = seen();
        await press();
        await pass();
        // On a busy machine, the first world takes half a minute to load.
        while (document.querySelector(".rx-loading")) await pass();
        const what = `${place}: ${one.button ?? one.key}`;
        await expect
          .poll(
            async () => {
              await pass();
              return changesSince(before);
            },
            { message: what },
          )
          .toEqual(one.does);
        // Anything else that the press did would show by the next frame.
        await pass();
        expect(changesSince(before), what).toEqual(one.does);
      }
    }
  },
);

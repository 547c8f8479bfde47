import { useState } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { FakeController } from "../../../tests/tools/fakeDrivers";
import type { ButtonEvent } from "../../core/records";
import { trainerHub } from "../../core/trainerHub";
import { runBackHandlers } from "../../ui/navigation/backStack";
import { pageFocus } from "../../ui/navigation/focus";
import { installNavigation } from "../../ui/navigation/navigation";
import { RecordedRide } from "./recordedRide";
import { useRecordedRide } from "./useRecordedRide";

let root: Root;
let controller: FakeController;
let stopNavigation: () => void;
let ride: RecordedRide;
let heard: string[];

/** A game with only what these tests need. */
function Game({ pausesHidden }: { pausesHidden: boolean }) {
  const [, redraw] = useState({});
  const resume = () => {
    ride.ride();
    redraw({});
  };
  useRecordedRide({
    state: () => ride.state,
    pause() {
      ride.pause();
      redraw({});
    },
    resume,
    pausesHidden,
    leave: () => heard.push("leave"),
    onAction(action) {
      heard.push(action);
      return action === "confirm";
    },
  });
  return (
    <main className="recorded-game">
      {ride.state === "paused" && (
        <button type="button" onClick={resume}>
          Weiter
        </button>
      )}
    </main>
  );
}

const show = (pausesHidden = true) => flushSync(() => root.render(<Game pausesHidden={pausesHidden} />));
const press = (button: ButtonEvent["button"]) => {
  controller.press(button);
  controller.press(button, false);
};

beforeEach(() => {
  stopNavigation = installNavigation();
  trainerHub.addController((controller = new FakeController()));
  // The navigation recognises screens by what is inside of the element "root".
  root = createRoot(document.body.appendChild(Object.assign(document.createElement("div"), { id: "root" })));
  ride = new RecordedRide({ kind: "game", title: "Duell" });
  heard = [];
});
afterEach(async () => {
  root.unmount();
  ride.dispose();
  stopNavigation();
  pageFocus.setMenuNavigation(true);
  document.body.replaceChildren();
  vi.restoreAllMocks();
  await trainerHub.removeController(controller);
});

it.each<{ by: string; toggle: () => unknown }>([
  { by: "the menu button", toggle: () => trainerHub.handleAction("menu") },
  { by: "the back button", toggle: () => press("b") },
  {
    by: "the back button, where controllers don't move through menus",
    toggle() {
      pageFocus.setMenuNavigation(false);
      press("b");
    },
  },
  { by: "Escape", toggle: () => userEvent.keyboard("{Escape}") },
  { by: "a phone's way back", toggle: () => runBackHandlers() },
])("pauses by $by, goes on by it, and hears nothing of either", async ({ toggle }) => {
  ride.ride();
  show();
  for (const state of ["paused", "riding", "paused", "riding"]) {
    trainerHub.setTarget({ kind: "erg", watts: 200 });
    await toggle();
    expect([ride.state, pageFocus.state.enabled, trainerHub.target.kind]).toEqual([
      state,
      state === "paused",
      state === "paused" ? "free" : "erg",
    ]);
  }
  expect(heard).toEqual([]);
});

it("gives each press to the ride or to the menu over it, and leaves the gears to the hub", async () => {
  ride.ride();
  show();
  trainerHub.setGear(9);
  press("a");
  trainerHub.handleAction("gearUp");
  expect([heard, trainerHub.gear]).toEqual([["confirm", "gearUp"], 10]);

  press("b");
  await expect.element(page.getByRole("button", { name: "Weiter" })).toHaveFocus();
  press("a");
  expect([ride.state, heard.length]).toEqual(["riding", 2]);

  // The key that ended the pause doesn't pause again while it is held down.
  await userEvent.keyboard("{Escape}");
  await userEvent.keyboard("{Escape>3/}");
  expect(ride.state).toBe("riding");

  ride.end();
  show();
  press("b");
  expect([heard.at(-1), pageFocus.state.enabled]).toEqual(["leave", true]);
});

it.each([
  { pausesHidden: true, state: "paused" },
  { pausesHidden: false, state: "riding" },
])("is $state on a hidden page, when told so: $pausesHidden", ({ pausesHidden, state }) => {
  ride.ride();
  show(pausesHidden);
  vi.spyOn(document, "visibilityState", "get").mockReturnValue("hidden");
  document.dispatchEvent(new Event("visibilitychange"));
  expect(ride.state).toBe(state);
});

import { useState } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { FakeController } from "../../../tests/tools/fakeDrivers";
import { watchLeftovers } from "../../../tests/tools/leftovers";
import type { Unsubscribe } from "../../core/emitter";
import type { ControllerButton } from "../../core/records";
import { TrainerHub, trainerHub } from "../../core/trainerHub";
import { setLanguage } from "../../i18n/language";
import { NavHintBar } from "../popups/NavHintBar";
import { SegmentedControl } from "../SegmentedControl";
import "../styles/index.css";
import { pushBackHandler } from "./backStack";
import { PageFocus, pageFocus } from "./focus";
import { FocusNavigation, installNavigation } from "./navigation";
import { PageScroll } from "./scrolling";

let root: Root;
let uninstall: Unsubscribe;
const controller = new FakeController();

beforeEach(async () => {
  const host = document.body.appendChild(document.createElement("div"));
  host.id = "root";
  root = createRoot(host);
  setLanguage("de");
  uninstall = installNavigation();
  // Starts as a rider does: with nothing focused, and a pointer last used.
  document.body.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true }));
});

afterEach(async () => {
  await trainerHub.removeController(controller);
  root.unmount();
  document.querySelector("#root")?.remove();
  uninstall();
  setLanguage("system");
});

const show = (screen: React.ReactNode) =>
  flushSync(() =>
    root.render(
      <>
        {screen}
        <NavHintBar />
      </>,
    ),
  );
const keys = (text: string) => userEvent.keyboard(text);
const focused = () => document.activeElement?.getAttribute("aria-label") ?? document.activeElement?.textContent;
const marked = () => [...document.querySelectorAll(".nav-focus")].map((element) => element.textContent);
const settled = (label: string) => expect.poll(focused).toBe(label);

/** Presses a button of the controller, and connects it first if that hasn't happened. */
function press(button: ControllerButton): void {
  trainerHub.addController(controller);
  controller.become("connected");
  for (const down of [true, false]) controller.press(button, down);
}

function Screen({ name, buttons, children }: { name: string; buttons: string[]; children?: React.ReactNode }) {
  return (
    <main className={name}>
      <header className="topbar">
        <button type="button">Zurück</button>
        <span className="title">{name}</span>
      </header>
      {buttons.map((label) => (
        <p key={label}>
          <button type="button" className={label === "Los" ? "btn primary" : "btn"}>
            {label}
          </button>
        </p>
      ))}
      {children}
    </main>
  );
}

it("begins with what a screen is for, and comes back to where the rider was", async () => {
  show(<Screen name="home" buttons={["A", "Los", "B"]} />);
  await keys("{ArrowDown}");
  expect(focused()).toBe("Los");
  await keys("{ArrowDown}");
  expect(marked()).toEqual(["B"]);
  show(<Screen name="other" buttons={["X", "Y"]} />);
  await settled("X");
  show(<Screen name="home" buttons={[]} />);
  await new Promise((resolve) => {
    setTimeout(resolve, 120);
  });
  show(<Screen name="home" buttons={["A", "Neu", "Los", "B"]} />);
  await settled("B");
  // A screen with only a back button doesn't make the navigation forget where the rider was.
  show(<Screen name="empty" buttons={[]} />);
  await new Promise((resolve) => {
    setTimeout(resolve, 120);
  });
  show(<Screen name="home" buttons={["Neuer", "A", "Neu", "Los", "B"]} />);
  await settled("B");
  // Where the rider was is gone, and nothing changes any more.
  show(<Screen name="other" buttons={["X"]} />);
  await settled("X");
  show(<Screen name="home" buttons={["A", "Neu"]} />);
  await expect.poll(focused).toBe("Neu");
});

it("comes back to where the rider was also when a slow disk fills the screen seconds later", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => {
    vi.useRealTimers();
  });
  const showFor5s = async (name: string, buttons: string[]) => {
    show(<Screen key={name + buttons.length} name={name} buttons={buttons} />);
    await vi.advanceTimersByTimeAsync(5000);
  };
  await showFor5s("rides", ["A", "B"]);
  await keys("{ArrowDown}{ArrowDown}");
  expect(focused()).toBe("B");
  await showFor5s("other", ["X"]);
  await showFor5s("rides", []);
  await showFor5s("rides", ["A", "B", "C"]);
  expect(focused()).toBe("B");
});

it("keeps focus inside a dialog and returns it afterwards, whether Tab or arrows move it", async () => {
  const screen = (open: boolean) => (
    <Screen name="dialogs" buttons={["A", "B"]}>
      {open && (
        <div aria-modal="true">
          <button type="button">Ja</button>
          <button type="button">Nein</button>
        </div>
      )}
    </Screen>
  );
  show(screen(false));
  await keys("{ArrowDown}{ArrowDown}");
  expect(focused()).toBe("B");
  show(screen(true));
  await settled("Ja");
  await keys("{Tab}{Tab}");
  expect(focused()).toBe("Ja");
  await keys("{ArrowUp}{Shift>}{Tab}{/Shift}");
  expect(focused()).toBe("Nein");
  show(screen(false));
  await settled("B");
});

it("changes a number only between two confirms, and back undoes it", async () => {
  function Fields() {
    const [kg, setKg] = useState("72");
    return (
      <input
        type="number"
        aria-label="Gewicht"
        value={kg}
        min={40}
        max={200}
        step={5}
        onChange={(event) => setKg(event.target.value)}
      />
    );
  }
  show(
    <Screen name="form" buttons={["A"]}>
      <Fields />
    </Screen>,
  );
  const field = document.querySelector("input")!;
  await keys("{ArrowDown}{ArrowDown}");
  expect([focused(), pageFocus.state.hintMode]).toEqual(["Gewicht", "field"]);
  await keys("{Enter}{ArrowUp}{ArrowUp}");
  expect([field.value, pageFocus.state.hintMode]).toEqual(["80", "edit"]);
  await keys("{Escape}");
  expect(field.value).toBe("72");
  await keys("{Enter}{ArrowDown}{Enter}{ArrowUp}");
  expect([field.value, focused()]).toEqual(["70", "A"]);
});

it("pages with the gear buttons and leaves the gear, but shifts where a gear is on display", async () => {
  const many = Array.from({ length: 60 }, (_, i) => `Zeile ${i}`);
  show(<Screen name="long" buttons={many} />);
  press("down");
  expect(focused()).toBe("Zeile 0");
  const { gear } = trainerHub;
  press("shiftUpR");
  expect(trainerHub.gear).toBe(gear);
  expect(Number(focused()?.split(" ")[1])).toBeGreaterThan(5);
  show(
    <Screen name="long" buttons={many}>
      <output data-nav-gears="" />
    </Screen>,
  );
  press("shiftUpR");
  expect(trainerHub.gear).toBe(gear + 1);
  trainerHub.setGear(gear);
});

it("pages through a long text instead of leaping to the button behind it", async () => {
  show(
    <Screen name="text" buttons={["Los"]}>
      <p style={{ height: 5 * innerHeight }} />
      <button type="button">Ende</button>
    </Screen>,
  );
  press("down");
  let presses = 0;
  while (focused() !== "Ende") {
    const fromPx = scrollY;
    press("shiftUpR");
    presses++;
    await expect.poll(() => focused() === "Ende" || scrollY > fromPx).toBe(true);
  }
  expect(presses).toBeGreaterThan(3);
});

it("keeps up with quick presses, and enters a row of options at the one that is set", async () => {
  const rows = Array.from({ length: 12 }, (_, row) => ({ label: `Reihe ${row}`, value: row % 3 }));
  show(
    <Screen name="rows" buttons={["Oben"]}>
      {rows.map(({ label, value }) => (
        <div key={label} style={{ margin: "260px 0" }}>
          <SegmentedControl
            label={label}
            value={value}
            onChange={() => {}}
            options={[0, 1, 2].map((option) => ({ value: option, label: `${label}, ${option}` }))}
          />
        </div>
      ))}
    </Screen>,
  );
  await keys("{ArrowDown}");
  const seen = new Set<string>();
  // For the page, the next press is always a quick one, however busy the machine is.
  let nowMs = performance.now();
  const clock = vi.spyOn(performance, "now").mockImplementation(() => nowMs);
  onTestFinished(() => clock.mockRestore());
  for (let i = 0; i < 24; i++) {
    nowMs += 10;
    await keys("{ArrowDown}");
    for (let frame = 0; frame < 3; frame++)
      await new Promise((next) => {
        requestAnimationFrame(next);
      });
    const { top, bottom } = document.activeElement!.getBoundingClientRect();
    if (i > 0) expect([top >= 0, bottom <= innerHeight]).toEqual([true, true]);
    seen.add(focused()!);
  }
  expect([...seen].filter((label) => label.startsWith("Reihe"))).toEqual(
    rows.map(({ label, value }) => `${label}, ${value}`),
  );
});

it("opens lists and texts that a controller can work, and types with a real keyboard too", async () => {
  function Fields() {
    const [{ route, name }, set] = useState({ route: "b", name: "" });
    return (
      <>
        <select aria-label="Strecke" value={route} onChange={(event) => set({ name, route: event.target.value })}>
          <option value="a">Alpen</option>
          <option value="b">Berge</option>
          <option value="c">Küste</option>
        </select>
        <p>
          <input
            aria-label="Name"
            value={name}
            maxLength={5}
            onChange={(event) => set({ route, name: event.target.value })}
          />
        </p>
        <p>
          <input aria-label="Passwort" type="password" defaultValue="geheim" />
        </p>
      </>
    );
  }
  show(
    <Screen name="popups" buttons={[]}>
      <Fields />
    </Screen>,
  );
  document.querySelector("select")!.focus();
  press("a");
  await settled("Berge");
  expect([pageFocus.state.hintMode, document.querySelector(".nav-hints")?.textContent]).toEqual([
    "list",
    "▲▼BewegenAÜbernehmenBAbbrechen",
  ]);
  press("down");
  press("a");
  await settled("Strecke");
  expect(document.querySelector("select")!.value).toBe("c");

  press("down");
  press("a");
  await settled("Q");
  press("a");
  await keys("e x");
  expect([
    document.querySelector(".nav-osk-text")!.textContent,
    document.querySelector(".nav-osk-count")!.textContent,
  ]).toEqual(["Qe x", "4/5"]);
  press("y");
  await userEvent.click(document.querySelector(".nav-osk .primary")!);
  await settled("Name");
  expect(document.querySelector("input")!.value).toBe("Qe ");

  press("down");
  press("a");
  await expect.poll(() => document.querySelector(".nav-osk-text")!.textContent).toBe("••••••");
  press("b");
  await settled("Passwort");

  // As a finger does it: the click goes to whatever lies on top by then.
  press("a");
  await expect.poll(() => document.querySelector(".nav-pop-bg")).not.toBeNull();
  const beside = document.querySelector(".nav-pop-bg")!;
  flushSync(() => beside.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true })));
  expect(document.elementFromPoint(2, 2)).toBe(beside);
  flushSync(() => beside.dispatchEvent(new MouseEvent("click", { bubbles: true })));
  expect(beside.isConnected).toBe(false);
});

it("knows where the page is going for as long as a slow machine takes to get there", async () => {
  const scroll = new PageScroll();
  show(
    <div style={{ height: 9000 }}>
      <h2 style={{ marginTop: 5000 }}>Klang</h2>
    </div>,
  );
  const arrived = new Promise((resolve) => {
    document.addEventListener("scrollend", resolve, { once: true });
  });
  scroll.toSection(document.querySelector("h2")!);
  const now = vi.spyOn(performance, "now").mockReturnValue(performance.now() + 3000);
  onTestFinished(() => {
    now.mockRestore();
    scrollTo(0, 0);
  });
  expect(scroll.restPx).toBeGreaterThan(4000);
  await arrived;
  expect(scroll.restPx).toBe(0);
});

it("asks the newest handler first when the rider goes back", async () => {
  const calls: string[] = [];
  const removers = ["old", "new"].map((name) => pushBackHandler(() => calls.push(name) > 0));
  await keys("{Escape}");
  removers[1]();
  removers[1]();
  await keys("{Escape}");
  removers[0]();
  await keys("{Escape}");
  expect(calls).toEqual(["new", "old"]);
});

it("reads each candidate once for a press, before it writes anything", async () => {
  show(<Screen name="reads" buttons={["A", "B", "C"]} />);
  await keys("{ArrowDown}");
  // Let the navigation deal with the new screen first.
  await new Promise((resolve) => {
    setTimeout(resolve, 120);
  });
  const read = vi.spyOn(HTMLButtonElement.prototype, "getBoundingClientRect");
  const marks = vi.spyOn(DOMTokenList.prototype, "add");
  await keys("{ArrowDown}");
  const first = Math.min(...marks.mock.invocationCallOrder);
  const before = read.mock.contexts.filter((_, i) => read.mock.invocationCallOrder[i] < first);
  expect(before).toHaveLength(new Set(before).size);
  // After the first write, only the element that now has the focus is read, to know where it ended up.
  expect(new Set(read.mock.contexts.filter((_, i) => read.mock.invocationCallOrder[i] > first))).toEqual(
    new Set([document.activeElement]),
  );
  read.mockRestore();
  marks.mockRestore();
});

it("shares nothing with another one on the same page, and leaves nothing behind", async () => {
  uninstall();
  show(
    <Screen name="two" buttons={["A", "B", "C"]}>
      <select aria-label="Strecke">
        <option>Alpen</option>
      </select>
    </Screen>,
  );
  const riders = [1, 2].map(() => ({ focus: new PageFocus(), hub: new TrainerHub(), pad: new FakeController() }));
  const [one, other] = riders;
  for (const { hub, pad } of riders) hub.addController(pad);
  const leftovers = watchLeftovers();
  try {
    const navigations = riders.map(({ focus, hub }) => new FocusNavigation(focus, hub));
    one.pad.press("down");
    one.pad.press("down");
    expect([focused(), one.focus.isVisible, other.focus.isVisible]).toEqual(["B", true, false]);
    document.querySelector("select")!.focus();
    one.pad.press("a");
    expect(riders.map(({ focus }) => focus.state.hintMode)).toEqual(["list", "select"]);
    one.focus.setNavigationEnabled(false);
    one.pad.press("up");
    other.pad.press("up");
    expect(focused()).toBe("C");
    one.focus.setNavigationEnabled(true);
    // Only one of the two navigations may react to a key.
    await keys("{ArrowUp}");
    expect(focused()).toBe("B");
    for (const navigation of navigations) navigation.dispose();
    for (const { pad } of riders) pad.press("down");
    await keys("{ArrowDown}");
    expect([focused(), leftovers.count()]).toEqual(["B", 0]);
  } finally {
    leftovers.dispose();
  }
});

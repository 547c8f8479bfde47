import { BleClient } from "@capacitor-community/bluetooth-le";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, onTestFinished } from "vitest";
import { commands as ble, page } from "vitest/browser";
import type { SimulatedDevice } from "../../../tests/tools/bleRadio";
import { FakeController, FakeTrainer } from "../../../tests/tools/fakeDrivers";
import { bikeData } from "../../../tests/tools/fakeSmartTrainer";
import "../../../tests/tools/blePage";
import { deviceLogEntries, logDevice } from "../../core/deviceLog";
import type { ControllerButton } from "../../core/records";
import { trainerHub } from "../../core/trainerHub";
import { setLanguage } from "../../i18n/translate";
import { pushBackHandler } from "../../ui/navigation/backStack";
import { installNavigation } from "../../ui/navigation/navigation";
import { ftmsUuids, heartRateUuids } from "../bluetooth/uuids";
import { controllerUuids } from "../controllers/protocol";
import { forgetSavedDevices } from "../savedDevices";
import { DevicesScreen } from "./DevicesScreen";
import "../../ui/styles/index.css";

const trainer: SimulatedDevice = {
  address: "AA:00:00:00:00:01",
  name: "Trainer 7",
  services: {
    [ftmsUuids.service]: {
      [ftmsUuids.indoorBikeData]: { props: { notify: true } },
      [ftmsUuids.controlPoint]: {
        props: { write: true, indicate: true },
        answers: Object.fromEntries([0, 4, 5, 7, 0x11].map((op) => [op, [0x80, op, 1]])),
      },
    },
  },
};
const strap: SimulatedDevice = {
  address: "AA:00:00:00:00:02",
  name: "Gurt",
  services: { [heartRateUuids.service]: { [heartRateUuids.measurement]: { props: { notify: true } } } },
};
const controller: SimulatedDevice = {
  address: "AA:00:00:00:00:03",
  name: "Zwift Play",
  services: {
    [controllerUuids.service]: {
      [controllerUuids.async]: { props: { notify: true } },
      [controllerUuids.syncRx]: { props: { writeWithoutResponse: true } },
      [controllerUuids.syncTx]: { props: { indicate: true } },
    },
  },
};

/** Messages of the left controller: one while its shift button is held, one while no button is. */
const shiftHeld = [7, 8, 1, 0x30, 0];
const noneHeld = [7, 8, 1];

let root: Root;
const tile = (name: string) => page.getByRole("group", { name, exact: true });
const button = (name: string) => page.getByRole("button", { name, exact: true });
const commandsSent = async () =>
  (await ble.bleWrites()).filter(({ address }) => address === trainer.address).map(({ bytes }) => bytes);

/** The rider presses "Verbinden" and picks this device; null closes the chooser. */
async function connect(name: string, device: SimulatedDevice | null): Promise<void> {
  await ble.blePick(device?.address ?? null);
  await tile(name).getByRole("button").click();
}

beforeEach(async () => {
  setLanguage("de");
  await ble.bleStart();
  for (const device of [trainer, strap, controller]) await ble.bleAdd(device);
  root = createRoot(document.body.appendChild(document.createElement("div")));
  flushSync(() => root.render(<DevicesScreen onExit={() => {}} />));
  trainerHub.start();
});
afterEach(async () => {
  root.unmount();
  document.body.replaceChildren();
  trainerHub.stop();
  trainerHub.setTrainer(null);
  trainerHub.setHeartRate(null);
  for (const one of trainerHub.controllers) await trainerHub.removeController(one);
  trainerHub.setGear(9);
  await ble.bleStop();
  BleClient.enableQueue();
  forgetSavedDevices();
  setLanguage("system");
});

it("a trainer's watts move, it climbs by 1 %, and climbs again after a lost link", async () => {
  await connect("Trainer", trainer);
  await expect.element(tile("Trainer")).toHaveTextContent("Verbunden");
  await ble.bleNotify(trainer.address, ftmsUuids.indoorBikeData, bikeData({ powerW: 187 }));
  await expect.element(tile("Trainer")).toHaveTextContent("187 W");

  await button("Steigung").click();
  await page.getByRole("slider", { name: "Steigung 2,0 %" }).fill("1");
  const climb = [0x11, 0, 0, 100, 0, 40, 51];
  await expect.poll(async () => (await commandsSent()).at(-1)).toEqual(climb);
  expect(
    deviceLogEntries().some(({ dir, text }) => dir === "out" && text === "Steigung 1.00 % 11 00 00 64 00 28 33"),
  ).toBe(true);

  const before = (await commandsSent()).length;
  // Looks for the text while the link is being cut: on a busy machine, the trainer may be connected again before
  // `bleDrop` returns.
  await Promise.all([
    expect.element(tile("Trainer")).toHaveTextContent("Verbinde neu ..."),
    ble.bleDrop(trainer.address),
  ]);
  await expect.element(tile("Trainer")).toHaveTextContent("Verbunden");
  await expect.poll(async () => (await commandsSent()).slice(before).at(-1)).toEqual(climb);

  flushSync(() => root.render(null));
  expect(trainerHub.target).toEqual({ kind: "free" });
});

it("a closed chooser is no failure, a refused connect is one", async () => {
  await connect("Trainer", null);
  await expect.element(tile("Trainer").getByRole("button")).toHaveTextContent("Verbinden");
  await expect.element(tile("Trainer").getByRole("button")).toBeEnabled();
  expect(page.getByRole("alert").query()).toBeNull();

  await ble.bleMood(trainer.address, "refuses");
  await connect("Trainer", trainer);
  await expect
    .element(page.getByRole("alert"))
    .toHaveTextContent("Gerät antwortet nicht. Näher herangehen und erneut versuchen.");
  await button("OK").click();
  expect(page.getByRole("alert").query()).toBeNull();
});

it("a strap beats beside the trainer, and a controller found by its name shifts", async () => {
  await connect("Trainer", trainer);
  await expect.element(tile("Trainer")).toHaveTextContent("Verbunden");
  await connect("Pulsgurt", strap);
  await expect.element(tile("Pulsgurt")).toHaveTextContent("Verbunden");
  await connect("Controller", controller);
  await expect
    .poll(async () => (await ble.bleWrites()).filter(({ address }) => address === controller.address))
    .toHaveLength(1);
  await ble.bleNotify(controller.address, controllerUuids.async, [...new TextEncoder().encode("RideOn")]);
  await expect.element(tile("Controller")).toHaveTextContent("1 von 2 verbunden");
  await expect.element(tile("Controller").getByRole("button")).toHaveTextContent("Zweiten verbinden");

  await ble.bleNotify(strap.address, heartRateUuids.measurement, [0, 141]);
  await expect.element(tile("Pulsgurt")).toHaveTextContent("141 bpm");
  await button("Gänge").click();
  await ble.bleNotify(controller.address, controllerUuids.async, shiftHeld);
  await expect.element(page.getByText("Gang 9 / 24")).toBeVisible();
  await expect.element(page.getByText("1 von 3 geprüft")).toBeVisible();
  await ble.bleNotify(controller.address, controllerUuids.async, noneHeld);
});

it("without hardware the simulators answer, and the card remembers the watts", async () => {
  await button("Simulierter Trainer").click();
  await button("Simulierte Controller").click();
  await expect.element(tile("Controller").getByRole("button")).toHaveTextContent("Vibrieren");
  await button("ERG").click();
  await page.getByRole("slider", { name: "Zielleistung 150 W" }).fill("210");
  await button("Steigung").click();
  expect(trainerHub.target).toEqual({ kind: "grade", pct: 2 });
  await button("ERG").click();
  expect(trainerHub.target).toEqual({ kind: "erg", watts: 210 });
  trainerHub.setTarget({ kind: "erg", watts: 35 });
  await expect.element(page.getByRole("slider", { name: "Zielleistung 210 W" })).toHaveValue("210");
  const { settings } = trainerHub;
  onTestFinished(() => trainerHub.applySettings(settings));
  trainerHub.applySettings({ ...settings, limits: { ...settings.limits, maxWatt: 180 } });
  await expect.element(page.getByRole("slider", { name: "Zielleistung 180 W" })).toHaveValue("180");

  const shift = page.getByTitle("shiftUpR").element();
  const press = (type: string) => shift.dispatchEvent(new PointerEvent(type, { bubbles: true }));
  press("pointerdown");
  await expect.element(page.getByTitle("shiftUpR")).toHaveClass("lit");
  // React makes its `onPointerLeave` of this event.
  press("pointerout");
  await expect.element(page.getByTitle("shiftUpR")).not.toHaveClass("lit");
  expect(trainerHub.gear).toBe(10);
  // A finger's click is suppressed: the press may have moved another button below it.
  expect(shift.dispatchEvent(new Event("touchend", { bubbles: true, cancelable: true }))).toBe(false);
});

it("what the simulated trainer brings along appears above its button, which stays where it was pressed", async () => {
  const pressed = button("Simulierter Trainer").element() as HTMLButtonElement;
  pressed.scrollIntoView({ block: "center", behavior: "instant" });
  const topPx = () => pressed.getBoundingClientRect().top;
  const beforePx = topPx();
  pressed.focus({ preventScroll: true });
  pressed.click();
  await expect.element(page.getByRole("heading", { name: "Testen" })).toBeInTheDocument();
  // Pages scroll by whole pixels.
  await expect.poll(() => Math.abs(topPx() - beforePx)).toBeLessThanOrEqual(1);
});

it("the log stands still on demand, and then shows what came meanwhile", async () => {
  await page.getByText("Protokoll", { exact: true }).click();
  logDevice("info", "Probe", "davor");
  await expect.element(page.getByText("Probe: davor")).toBeVisible();
  await button("Anhalten").click();
  logDevice("info", "Probe", "dazwischen");
  await button("Weiter").click();
  await expect.element(page.getByText("Probe: dazwischen")).toBeVisible();
});

it.each(["Frei", "Gänge"])(
  "in mode %s, a button that is tried in front of the test only lights up, and leads back when it is pressed again",
  async (mode) => {
    let backs = 0;
    const stops = [
      installNavigation(),
      pushBackHandler(() => {
        backs++;
        return true;
      }),
    ];
    const pad = new FakeController();
    trainerHub.addController(pad);
    trainerHub.setTrainer(new FakeTrainer());
    await button(mode).click();
    const press = (name: ControllerButton) => {
      for (const down of [true, false]) pad.press(name, down);
    };
    const task = await page
      .getByText("Drück die Tasten: Jede Taste leuchtet auf und bekommt einen Haken.")
      .findElement();
    scrollTo({ top: 0, behavior: "instant" });
    press("b");
    expect(backs).toBe(1);
    task.scrollIntoView({ block: "center", behavior: "instant" });
    press("b");
    expect(backs).toBe(1);
    press("b");
    expect(backs).toBe(2);
    // Where a gear is on display, even the first press shifts.
    const { gear } = trainerHub;
    press("shiftUpR");
    expect(trainerHub.gear).toBe(mode === "Gänge" ? gear + 1 : gear);
    for (const stop of stops) stop();
  },
);

import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { watchLeftovers } from "../../../tests/tools/leftovers";
import { currentSoundSettings, soundSettingsStore } from "../../audio/soundSettings";
import { fxLevelStore } from "../../core/feedback/fxLevel";
import { defaultSettings, loadSettings } from "../../core/settings";
import { trainerHub } from "../../core/trainerHub";
import { loadSavedDevices, saveSavedDevices } from "../../devices/savedDevices";
import { setLanguage } from "../../i18n/translate";
import { cosmeticItems, cosmeticSlotNames } from "../../training/progress/cosmetics";
import { levelFloor } from "../../training/progress/points";
import { progressStore } from "../../training/progress/progressStore";
import { runBackHandlers } from "../../ui/navigation/backStack";
import { installNavigation } from "../../ui/navigation/navigation";
import { BikeRow } from "./BikeRow";
import { SettingsScreen } from "./SettingsScreen";
import "../../ui/styles/index.css";

let root: Root;
const show = (screen: React.ReactNode) => flushSync(() => root.render(screen));
const option = (control: string, name: string) =>
  page.getByRole("group", { name: control, exact: true }).getByRole("button", { name, exact: true });
const section = (name: string) =>
  page.getByRole("navigation", { name: "Bereiche" }).getByRole("button", { name, exact: true });
const advanced = page.getByText("Erweitert").first();

beforeEach(async () => {
  setLanguage("de");
  trainerHub.applySettings({ ...defaultSettings });
  root = createRoot(document.body.appendChild(document.createElement("div")));
  show(<SettingsScreen onExit={() => {}} />);
  // This row comes last, once the bikes are known, and pushes down what lies below.
  await expect.element(page.getByRole("group", { name: "Radtyp" })).toBeInTheDocument();
});

afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
  document.documentElement.style.fontSize = "";
  scrollTo({ top: 0, behavior: "instant" });
  trainerHub.applySettings({ ...defaultSettings });
  fxLevelStore.set("full");
  soundSettingsStore.set({ ambient: 0.7, cues: true });
  localStorage.clear();
  progressStore.reload();
  setLanguage("system");
});

it("stores every kind of control at once", async () => {
  await option("Design", "Hell").click();
  await option("Feiern", "Dezent").click();
  await option("Lenkhilfe", "Aus").click();
  await option("Umgebung", "Leise").click();
  await page.getByLabelText("Höchste Steigung (%)").fill("15");
  await userEvent.tab();
  await expect.element(option("Design", "Hell")).toHaveAttribute("aria-pressed", "true");
  expect(loadSettings()).toEqual({
    ...defaultSettings,
    theme: "light",
    steerAssist: false,
    limits: { ...defaultSettings.limits, maxGradePct: 15 },
  });
  expect([fxLevelStore.level, currentSoundSettings().ambient]).toEqual(["calm", 0.4]);
});

it("tunes the gears: harder to the right, the usual 75 kg in the middle", async () => {
  await advanced.click();
  const slider = page.getByRole("slider", { name: "Feinabstimmung Gänge" });
  const reset = page.getByRole("button", { name: "Zurücksetzen" });
  await expect.element(slider).toHaveValue("75");
  expect(reset.query()).toBeNull();
  await slider.fill("95");
  expect(trainerHub.settings.trainerMassKg).toBe(55);
  await reset.click();
  expect(trainerHub.settings.trainerMassKg).toBe(75);
  await expect.element(reset).not.toBeInTheDocument();
  trainerHub.applySettings({ ...defaultSettings, trainerMassKg: 130 });
  await expect.element(slider).toHaveValue("40");

  await option("Fahrgefühl", "Gleichmäßig").click();
  await expect.element(slider).not.toBeInTheDocument();
  await option("Fahrgefühl", "Natürlich").click();
  await expect.element(advanced).toBeVisible();
  expect(slider.query()).toBeNull();
});

it("keeps the volume of the menu music in sight while it is off", async () => {
  await option("Musik", "Aus").click();
  await expect.element(page.getByRole("slider", { name: "Musiklautstärke" })).toBeDisabled();
  await expect.element(page.getByText("Musiklautstärke 20 %")).toBeVisible();
});

it("shows a road bike while the chosen one can't be loaded, and remembers the choice", async () => {
  trainerHub.applySettings({ ...defaultSettings, bikeType: "gravel" });
  const findTypes = async () => ["road", "aero"] as const;
  show(<BikeRow findTypes={findTypes} />);
  await expect.element(option("Radtyp", "Rennrad")).toHaveAttribute("aria-pressed", "true");
  expect(trainerHub.settings.bikeType).toBe("gravel");
});

it("offers what a level has just unlocked, and lets it be worn", async () => {
  const [{ slot, level, name }] = cosmeticItems;
  const item = page
    .getByRole("group", { name: cosmeticSlotNames[slot], exact: true })
    .getByRole("button", { name: new RegExp(`^${name}`) });
  for (const [id, points] of [levelFloor(level) - 1, 1].entries()) {
    flushSync(() => {
      progressStore.award({
        id: `${id}`,
        at: id,
        kind: "free",
        title: "",
        durationS: 3600,
        distM: 100 * points,
        ascentM: 0,
        done: {},
      });
    });
    expect((item.element() as HTMLButtonElement).disabled).toBe(id === 0);
  }
  await item.click();
  await expect.element(item).toHaveAttribute("aria-pressed", "true");
});

it("forgets devices, as often as it is asked to", async () => {
  saveSavedDevices({ hr: { id: "1", name: "Gurt" } });
  await page.getByRole("button", { name: "Geräte vergessen" }).click();
  expect(loadSavedDevices()).toEqual({});
  await page.getByRole("button", { name: "Vergessen", exact: true }).click();
});

/**
 * Waits until the page has scrolled to a section. If it were sent elsewhere before that, Chromium would add the rest of
 * the first scroll to the second.
 */
const arrival = (id: string) =>
  expect
    .poll(() => {
      const element = document.querySelector(`#s-${id}`)!;
      return element.getBoundingClientRect().top - Number.parseFloat(getComputedStyle(element).scrollMarginTop);
    })
    .toBeCloseTo(0, 0);

it.each(["100%", "150%"])(
  "leads to each section and marks the one being read, the last one at the page's end, with text of %s",
  async (size) => {
    document.documentElement.style.fontSize = size;
    await expect.element(section("Konto")).toHaveAttribute("aria-current", "true");
    await section("Klang").click();
    await arrival("klang");
    await expect.element(section("Klang")).toHaveAttribute("aria-current", "true");
    scrollTo({ top: document.documentElement.scrollHeight, behavior: "instant" });
    await expect.element(section("Info")).toHaveAttribute("aria-current", "true");
    // The focus was in the bar, so it follows the mark.
    expect(document.activeElement).toBe(section("Info").element());
  },
);

it.each([
  {
    place: "in the section that a key has led to",
    key: "{ArrowDown}",
    isThere: (focused: Element) => document.querySelector("#s-klang")!.contains(focused),
  },
  { place: "in the bar", key: "{ArrowRight}", isThere: (focused: Element) => focused === section("Online").element() },
])("goes on $place, however soon the next one is pressed", async ({ key, isThere }) => {
  const stopNavigation = installNavigation();
  // Stops the clock, so that the second key comes soon after the first, however busy this machine is.
  vi.useFakeTimers({ toFake: ["performance"] });
  try {
    section("Klang").element().focus();
    await userEvent.keyboard(`{Enter}${key}`);
    const focused = document.activeElement!;
    expect(isThere(focused)).toBe(true);
    await arrival("klang");
    await expect.element(section("Klang")).toHaveAttribute("aria-current", "true");
    expect(document.activeElement).toBe(focused);
    expect(focused.getBoundingClientRect()).toSatisfy(({ top, bottom }: DOMRect) => top > 0 && bottom < innerHeight);
  } finally {
    vi.useRealTimers();
    stopNavigation();
  }
});

it("lets Tab pass along the bar, but enter the section that a key has led to", async () => {
  section("Fahrer").element().focus();
  await userEvent.keyboard("{Tab}");
  expect(document.activeElement).toBe(section("Fahren").element());
  section("Anzeige").element().focus();
  await userEvent.keyboard("{Enter}{Tab}");
  expect(document.activeElement).toBe(document.querySelector("#s-anzeige button"));
  await arrival("anzeige");
});

it("leaves nothing behind when it was open fifty times", async () => {
  show(null);
  const watch = watchLeftovers();
  try {
    const open = async () => {
      show(<SettingsScreen onExit={() => {}} />);
      scrollTo({ top: 400 });
      await new Promise((next) => {
        requestAnimationFrame(next);
      });
      const whileOpen = watch.count();
      show(null);
      return whileOpen;
    };
    await open();
    await expect.poll(() => watch.count()).toBeLessThan(3);
    const before = watch.count();
    for (let i = 0; i < 50; i++) expect(await open()).toBeGreaterThan(before);
    await expect.poll(() => watch.count()).toBe(before);
    expect(runBackHandlers()).toBe(false);
  } finally {
    watch.dispose();
  }
});

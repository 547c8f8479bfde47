import type { Browser, Page } from "playwright";
import { afterAll, beforeAll, expect, it } from "vitest";
import { goodPassword } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { startProgram, type Program } from "./tools/program";
import { wcagFaults } from "./tools/wcagFaults";

let program: Program;
let browser: Browser;
beforeAll(async () => {
  [program, browser] = await Promise.all([startProgram(), launchBrowser()]);
});
afterAll(() => Promise.all([browser.close(), program.stop()]));

const press = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true }).first().click();

/**
 * Where the focus is, and whether a bar covers any of it. What is taller than the room between the bars has to fill it.
 * Where nothing can be pressed, the page just scrolls on, and the focus stays behind.
 */
const readFocus = (page: Page) =>
  page.evaluate(() => {
    const focused = document.activeElement as HTMLElement;
    if (focused === document.body) return null;
    const { top, bottom, left, right } = focused.getBoundingClientRect();
    const bars = [...document.querySelectorAll(".topbar, .settings-header, [data-nav-cover], .nav-hints")]
      .filter((bar) => !bar.contains(focused))
      .map((bar) => bar.getBoundingClientRect())
      .filter((bar) => bar.left < right && bar.right > left);
    const from = Math.max(0, ...bars.filter((bar) => bar.top <= 0).map((bar) => bar.bottom));
    const to = Math.min(innerHeight, ...bars.filter((bar) => bar.top > 0).map((bar) => bar.top));
    const isSeen =
      bottom - top > to - from
        ? Math.min(bottom, to) - Math.max(top, from) > 0.9 * (to - from)
        : top >= from - 1 && bottom <= to + 1;
    const isNew = !focused.dataset.walked;
    for (const other of document.querySelectorAll<HTMLElement>("[data-walked]")) delete other.dataset.walked;
    focused.dataset.walked = "yes";
    const name = (focused.getAttribute("aria-label") ?? focused.textContent).slice(0, 40);
    // In a text field, the keys first move through its lines.
    const caret = focused instanceof HTMLTextAreaElement ? focused.selectionStart : "";
    return {
      place: `${name} ${Math.round(top + scrollY)} ${Math.round(scrollY)} ${caret}`,
      hidden:
        isSeen || !isNew
          ? []
          : [`${name}: ${Math.round(top)} to ${Math.round(bottom)}, free are ${Math.round(from)} to ${Math.round(to)}`],
    };
  });

/** Some parts of a screen arrive late, and push others on. */
async function settle(page: Page): Promise<void> {
  await page.locator(".app[aria-busy=true]").waitFor({ state: "detached" });
  for (let [before, now] = [-1, 0]; before !== now;) {
    before = now;
    await page.waitForTimeout(250);
    now = await page.evaluate(() => document.documentElement.scrollHeight);
  }
}

/**
 * Presses the key until it leads no further, which has to be the end of the page. Returns what was wrong on the way.
 */
async function walk(page: Page, key: "ArrowDown" | "ArrowUp"): Promise<string[]> {
  const faults: string[] = [];
  for (let before = ""; ;) {
    await page.keyboard.press(key);
    const focus = await readFocus(page);
    if (!focus) return [...faults, `${key} leads nowhere`];
    if (focus.place === before) break;
    before = focus.place;
    faults.push(...focus.hidden.map((text) => `${key} ${text}`));
  }
  const leftPx = await page.evaluate(
    (down) => (down ? document.documentElement.scrollHeight - innerHeight - scrollY : scrollY),
    key === "ArrowDown",
  );
  return leftPx > 1 ? [...faults, `${key} ends ${leftPx} px too early`] : faults;
}

const screens: { name: string; ways: (string | RegExp)[] }[] = [
  { name: "home", ways: [] },
  { name: "training", ways: [/^Training/] },
  { name: "workouts", ways: [/^Training/, /Workouts/] },
  { name: "a workout", ways: [/^Training/, /Workouts/, /^Funkenflug/] },
  { name: "a zone", ways: [/^Training/, /Workouts/, /Wähle eine Leistungszone/] },
  { name: "pulse", ways: [/^Training/, /Pulstraining/] },
  { name: "history", ways: [/^Verlauf/] },
  { name: "a ride", ways: [/^Verlauf/, /^Freie Fahrt/] },
  { name: "progress", ways: [/Level 1/] },
  { name: "devices", ways: [/^Geräte:/] },
  { name: "settings", ways: ["Einstellungen"] },
  { name: "games", ways: [/^Minispiele/] },
  { name: "routes", ways: [/Strecken und freie Fahrt/] },
];

it.concurrent.each([
  { device: "laptop", width: 1366, height: 768, colorScheme: "dark" },
  { device: "phone", width: 390, height: 844, colorScheme: "light" },
  { device: "phone on its side", width: 844, height: 390, colorScheme: "dark" },
] as const)(
  "a walk by keys through every screen of a $device finds each focused thing between the bars, and all of it fit for everybody",
  async ({ width, height, colorScheme }) => {
    const context = await browser.newContext({
      locale: "de-AT",
      baseURL: program.url,
      reducedMotion: "reduce",
      viewport: { width, height },
      colorScheme,
    });
    await context.request.post("/konto/v1/register", {
      data: { email: `rider${width}@tarnwell.test`, password: goodPassword, name: "Mira" },
    });
    const page = await context.newPage();
    await page.clock.install();
    await page.goto("/app/");
    // With controllers, there are hints at the bottom; with a ride, there is a history.
    await press(page, /^Training/);
    await press(page, "Ohne Rad testen");
    await press(page, /Freie Fahrt/);
    await page
      .getByText(/^0:\d[1-9]$/)
      .first()
      .waitFor();
    await page.clock.fastForward(65_000);
    await page.keyboard.press("Escape");
    await press(page, "Fahrt beenden");
    await press(page, "Fertig");
    await press(page, "Zurück");

    const faults: Record<string, string[]> = {};
    for (const { name, ways } of screens) {
      for (const way of ways) await press(page, way);
      await settle(page);
      const found = [...(await wcagFaults(page)), ...(await walk(page, "ArrowDown")), ...(await walk(page, "ArrowUp"))];
      if (found.length > 0) faults[name] = found;
      for (const _ of ways) await press(page, "Zurück");
      await page.getByRole("button", { name: /Strecken und freie Fahrt/ }).waitFor();
    }
    expect(faults).toEqual({});
    await context.close();
  },
);

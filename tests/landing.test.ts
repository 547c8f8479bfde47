import type { Browser, BrowserContextOptions, Page } from "playwright";
import { afterAll, afterEach, beforeAll, expect, it } from "vitest";
import { goodPassword } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { startProgram, type Program } from "./tools/program";
import { wcagFaults } from "./tools/wcagFaults";

let program: Program;
let browser: Browser;
// Chromium would take a busy machine for a slow line, on which it fetches pictures long before they come near.
beforeAll(async () => {
  [program, browser] = await Promise.all([startProgram(), launchBrowser(["--force-effective-connection-type=4G"])]);
});
// Films of open pages would play on beside all other tests.
afterEach(() => Promise.all(browser.contexts().map((context) => context.close())));
afterAll(() => Promise.all([browser.close(), program.stop()]));

async function open(path: string, options: BrowserContextOptions = {}): Promise<Page> {
  const context = await browser.newContext({
    baseURL: program.url,
    viewport: { width: 1366, height: 768 },
    ...options,
  });
  const page = await context.newPage();
  await page.goto(path);
  return page;
}

it.each([
  { width: 390, height: 844, deviceScaleFactor: 3 },
  { width: 1366, height: 768, deviceScaleFactor: 1 },
  { width: 2560, height: 1440, deviceScaleFactor: 1 },
])("stands after 300 kB and shifts nothing at $width pixels", async ({ deviceScaleFactor, ...viewport }) => {
  const page = await open("/404", { viewport, deviceScaleFactor });
  await page.route("**/*.woff2", async (route) => {
    // The font comes after the first picture, and after the tenth of a second for which browsers then still wait for
    // it.
    await page.waitForFunction(() => performance.getEntriesByName("first-contentful-paint").length > 0);
    await page.evaluate(
      () =>
        new Promise((late) => {
          setTimeout(late, 300);
        }),
    );
    await route.continue();
  });
  await page.goto("/");
  await page.waitForTimeout(500);
  const { bytes, shift, moved } = await page.evaluate(async () => {
    const [document] = performance.getEntriesByType("navigation") as PerformanceNavigationTiming[];
    const files = performance.getEntriesByType("resource") as PerformanceResourceTiming[];
    type Shift = PerformanceEntry & { value: number; sources: { node: Node | null }[] };
    const shifts = (await new Promise<PerformanceEntryList>((seen) => {
      new PerformanceObserver((list) => seen(list.getEntries())).observe({ type: "layout-shift", buffered: true });
      setTimeout(() => seen([]), 300);
    })) as Shift[];
    return {
      bytes: [document, ...files.filter(({ startTime }) => startTime < document.loadEventStart)].reduce(
        (sum, { encodedBodySize }) => sum + encodedBodySize,
        0,
      ),
      shift: shifts.reduce((sum, { value }) => sum + value, 0),
      moved: shifts.flatMap(({ sources }) => sources.map(({ node }) => node?.textContent?.trim().slice(0, 40))).join(),
    };
  });
  expect(bytes).toBeGreaterThan(50_000);
  expect(bytes).toBeLessThanOrEqual(300_000);
  expect(shift, moved).toBeLessThan(0.001);
});

it.each(["/", "/en/", "/impressum", "/datenschutz", "/nutzungsbedingungen", "/en/terms"])(
  "%s is for everybody, and complains about nothing",
  async (path) => {
    const page = await open("/404", { reducedMotion: "reduce" });
    const complaints: string[] = [];
    page.on("console", (message) => {
      if (["error", "warning"].includes(message.type())) complaints.push(message.text());
    });
    page.on("pageerror", (error) => {
      complaints.push(error.message);
    });
    await page.goto(path);
    expect(await wcagFaults(page)).toEqual([]);
    expect(complaints).toEqual([]);
    expect(await page.evaluate(() => document.documentElement.scrollWidth - innerWidth)).toBeLessThanOrEqual(0);
    expect(await page.content()).not.toMatch(/\{\{|<!--#/);
  },
);

it("registers a rider without leaving the page, and later leads straight to the program", async () => {
  const page = await open("/");
  const calls: string[] = [];
  page.on("request", (request) => {
    if (request.url().includes("/register")) calls.push(request.url());
  });
  await page.locator(".hero [data-konto]").click();
  const dialog = page.getByRole("dialog");
  const submit = dialog.getByRole("button", { name: "Konto erstellen" });
  const tryWith = async (name: string, email: string, password: string) => {
    await dialog.getByLabel("Name").fill(name);
    await dialog.getByLabel("E-Mail").fill(email);
    await dialog.getByLabel("Passwort", { exact: true }).fill(password);
    await submit.click();
    return [await page.getByRole("alert").textContent(), await page.evaluate(() => document.activeElement?.id)];
  };
  expect(await tryWith("A", "ada@tarnwell.test", goodPassword)).toEqual(["Der Name braucht 2 bis 24 Zeichen.", "name"]);
  expect(await tryWith("Ada", "ada@tarnwell.test", "ada@tarnwell.test")).toEqual([
    expect.stringContaining("darf nicht die E-Mail sein"),
    "password",
  ]);
  expect(calls).toEqual([]);
  await dialog.getByLabel("Passwort", { exact: true }).fill(goodPassword);
  // An answer without content leaves the page as browsers keep it for whoever goes back.
  await page.route("**/app/", (route) => route.fulfill({ status: 204 }));
  const left = page.waitForRequest("**/app/");
  await page.evaluate(() => {
    for (let i = 0; i < 2; i++) document.getElementById("konto-los")!.click();
  });
  await left;
  expect(calls).toHaveLength(1);
  await page.evaluate(() => dispatchEvent(new PageTransitionEvent("pageshow", { persisted: true })));
  expect(await dialog.count()).toBe(0);
  const signOut = () =>
    page.evaluate(() => {
      localStorage.clear();
    });
  await signOut();
  await page.locator(".hero [data-konto]").click();
  expect([await submit.isEnabled(), await dialog.getByLabel("Passwort", { exact: true }).inputValue()]).toEqual([
    true,
    "",
  ]);
  await page.unroute("**/app/");
  await page.goto("/app/");
  await page.getByRole("heading", { level: 1 }).first().waitFor();

  await page.goto("/en/");
  await page.locator(".hero [data-konto]").click();
  await page.waitForURL("**/app/");
  await page.goto("/en/");
  await signOut();
  await page.locator(".hero [data-konto]").click();
  await page.getByRole("dialog").getByLabel("Name").fill("Ada");
  await page.getByRole("dialog").getByLabel("Email").fill("ada@tarnwell.test");
  await page.getByRole("dialog").getByLabel("Password", { exact: true }).fill(goodPassword);
  await page.keyboard.press("Enter");
  await page.getByText("There is already an account for this email.").waitFor();
  expect(await page.evaluate(() => document.activeElement?.id)).toBe("email");

  // Marking the address beyond the dialog's edge leaves it open; a press beside it doesn't.
  const field = (await page.getByRole("dialog").getByLabel("Email").boundingBox())!;
  await page.mouse.move(field.x + 100, field.y + 20);
  await page.mouse.down();
  await page.mouse.move(20, field.y + 20, { steps: 3 });
  await page.mouse.up();
  expect(await page.getByRole("dialog").count()).toBe(1);
  await page.mouse.click(20, field.y + 20);
  expect(await page.getByRole("dialog").count()).toBe(0);
});

it("moves through the features by keys, and through the menu of a phone", async () => {
  const page = await open("/", { viewport: { width: 390, height: 844 } });
  await page.getByRole("tab").first().focus();
  const shown = async (key: string) => {
    await page.keyboard.press(key);
    return [await page.evaluate(() => document.activeElement?.textContent), await page.getByRole("tabpanel").count()];
  };
  expect([await shown("ArrowLeft"), await shown("ArrowRight"), await shown("End"), await shown("Home")]).toEqual([
    ["Spiele", 1],
    ["Freie Fahrt", 1],
    ["Spiele", 1],
    ["Freie Fahrt", 1],
  ]);
  const menu = page.getByRole("button", { name: "Menü" });
  await menu.click();
  await page.getByRole("link", { name: "Strecken" }).focus();
  await page.keyboard.press("Escape");
  expect(
    await menu.evaluate((button) => [button === document.activeElement, button.getAttribute("aria-expanded")]),
  ).toEqual([true, "false"]);
});

it("moves the routes by buttons in small windows too, but for fingers", async () => {
  const buttons: number[] = [];
  for (const isMobile of [false, true]) {
    const page = await open("/", { viewport: { width: 390, height: 844 }, isMobile, hasTouch: isMobile });
    buttons.push(await page.locator("[data-schritt]:visible").count());
  }
  expect(buttons).toEqual([2, 0]);
});

it("shows whole what a key leads to above the bar that small windows have at their bottom", async () => {
  // A laptop's window at 200 %.
  const page = await open("/en/", { viewport: { width: 683, height: 384 }, reducedMotion: "reduce" });
  await page.locator("summary").first().focus();
  await page.locator("#leiste.an").waitFor();
  const covered: string[] = [];
  for (const question of (await page.locator("summary").all()).slice(1)) {
    await page.keyboard.press("Tab");
    const hiddenPx = await question.evaluate(async (summary) => {
      // Browsers scroll there with the next frame.
      for (let i = 0; i < 2; i++) await new Promise(requestAnimationFrame);
      return summary.getBoundingClientRect().bottom - document.getElementById("leiste")!.getBoundingClientRect().top;
    });
    if (hiddenPx > 0) covered.push(await question.innerText());
  }
  expect(covered).toEqual([]);
});

it("is whole without scripts, and leads to the program's own registration", async () => {
  const page = await open("/", { javaScriptEnabled: false });
  for (const text of ["Einfach losfahren", "Zehn Minuten", "Eine Welt, die"])
    expect(await page.getByRole("heading", { name: text }).isVisible()).toBe(true);
  expect(await page.locator(".hero [data-konto]").getAttribute("href")).toBe("/app/#registrieren");
});

it("hides nothing when its script breaks off on the way", async () => {
  const page = await open("/404");
  await page.route("**/bundle/*.js", (route) => route.abort());
  await page.goto("/");
  await expect
    .poll(() =>
      page
        .locator(".zeig")
        .last()
        .evaluate((element) => getComputedStyle(element).opacity),
    )
    .toBe("1");
});

it("keeps its menu on phones when a virus scanner adds a script that the page refuses", async () => {
  const page = await open("/", { viewport: { width: 390, height: 844 } });
  await page.evaluate(
    () =>
      new Promise((refused) => {
        const script = Object.assign(document.createElement("script"), {
          src: "https://scanner.example/main.js",
          onerror: refused,
        });
        document.body.append(script);
      }),
  );
  expect(await page.locator("#menu-knopf").isVisible()).toBe(true);
});

it("hands invitations over to the program, from the German page only", async () => {
  const addresses: string[] = [];
  const page = await open("/en/#g=ABC234");
  expect(page.url()).toMatch(/\/en\/#g=ABC234$/);
  page.on("framenavigated", (frame) => addresses.push(frame.url().replace(program.url, "")));
  await page.goto("/#g=ABC234").catch(() => {});
  await page.waitForURL("**/app/**");
  expect(addresses).toContain("/app/#g=ABC234");
});

it("opens the program's registration beside the page when a rider asks for a new tab", async () => {
  const page = await open("/");
  const [tab] = await Promise.all([
    page.context().waitForEvent("page"),
    page.locator(".hero [data-konto]").click({ modifiers: ["Control"] }),
  ]);
  await tab.waitForURL(({ pathname }) => pathname === "/app/");
  expect(await page.getByRole("dialog").count()).toBe(0);
});

/** Notes the films that the page asks for. */
async function openWithFilms(options: BrowserContextOptions, areMissing = false) {
  const page = await open("/404", options);
  const films: string[] = [];
  page.on("request", (request) => {
    if (request.url().endsWith(".mp4")) films.push(new URL(request.url()).pathname);
  });
  if (areMissing) await page.route("**/*.mp4", (route) => route.fulfill({ status: 404 }));
  await page.goto("/");
  return { page, films };
}

it.each([
  { width: 390, reducedMotion: "no-preference", film: "/assets/site/hero-960.mp4" },
  { width: 1366, reducedMotion: "no-preference", film: "/assets/site/hero.mp4" },
  { width: 2560, reducedMotion: "no-preference", film: "/assets/site/hero-1920.mp4" },
  { width: 1366, reducedMotion: "reduce", film: undefined },
] as const)(
  "at $width pixels and with motion $reducedMotion, the first picture becomes $film",
  async ({ width, film, reducedMotion }) => {
    const { page, films } = await openWithFilms({ viewport: { width, height: 800 }, reducedMotion }, true);
    if (!film) await page.waitForTimeout(1000);
    await expect.poll(() => films[0]).toBe(film);
    if (reducedMotion === "reduce") expect(await page.locator(".zeig:not(.da)").count()).toBe(0);
    // None of them plays: there is nothing to stop.
    expect(await page.locator("#film-pause").isVisible()).toBe(false);
  },
);

it.each([
  { width: 320, height: 568 },
  { width: 1366, height: 768 },
])("stops the first film by key until the rider wants it again, at $width pixels", async (viewport) => {
  const { page } = await openWithFilms({ viewport });
  const hero = page.locator("#hero-film");
  const isPaused = () => hero.evaluate((video: HTMLVideoElement) => video.paused);
  const button = page.getByRole("button", { name: "Film anhalten" });
  await button.waitFor();
  const [box, ...words] = await Promise.all(
    [button, page.locator("h1"), page.locator(".more")].map(async (part) => (await part.boundingBox())!),
  );
  expect(Math.min(box.width, box.height)).toBeGreaterThanOrEqual(44);
  expect(
    words.filter(
      ({ x, y, width, height }) =>
        box.x < x + width && box.x + box.width > x && box.y < y + height && box.y + box.height > y,
    ),
  ).toEqual([]);

  await page.locator(".more").focus();
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  expect([await isPaused(), await button.getAttribute("aria-pressed")]).toEqual([true, "true"]);
  for (const selector of ["footer", ".hero"]) {
    await page.locator(selector).evaluate((element) => {
      element.scrollIntoView({ behavior: "instant" });
    });
    await page.waitForTimeout(300);
  }
  expect([await isPaused(), await button.isVisible()]).toEqual([true, true]);
  await page.keyboard.press("Enter");
  expect([await isPaused(), await button.getAttribute("aria-pressed")]).toEqual([false, "false"]);
});

it("fetches the second film when it comes near, and leaves it to whoever has stopped it", async () => {
  const { page, films } = await openWithFilms({});
  const cinema = page.locator("#kino-film");
  const plays = () => cinema.evaluate((video: HTMLVideoElement) => !video.paused && video.currentTime > 0);
  const scrollTo = async (selector: string) => {
    await page.locator(selector).evaluate((element) => {
      element.scrollIntoView({ block: "center", behavior: "instant" });
    });
    await page.waitForTimeout(300);
  };
  await page.waitForTimeout(300);
  expect(films).not.toContain("/assets/site/film.mp4");
  await scrollTo("#kino-film");
  await expect.poll(plays).toBe(true);
  expect(await cinema.getAttribute("poster")).toBe("/assets/site/film.avif");
  await scrollTo("footer");
  await expect.poll(plays).toBe(false);
  await scrollTo("#kino-film");
  await expect.poll(plays).toBe(true);
  await cinema.evaluate((video: HTMLVideoElement) => {
    video.pause();
  });
  await scrollTo("footer");
  await scrollTo("#kino-film");
  expect(await plays()).toBe(false);

  const calm = await openWithFilms({ reducedMotion: "reduce" });
  const calmCinema = calm.page.locator("#kino-film");
  await calmCinema.scrollIntoViewIfNeeded();
  await expect.poll(() => calmCinema.getAttribute("src")).toBe("/assets/site/film.mp4");
  await calm.page.waitForTimeout(500);
  expect(await calmCinema.evaluate((video: HTMLVideoElement) => video.paused)).toBe(true);
});

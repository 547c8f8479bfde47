import type { Browser, Page } from "playwright";
import { afterAll, afterEach, beforeAll, expect, it, onTestFinished } from "vitest";
import { WebSocket } from "ws";
import { groupRoomId } from "../src/online/groups/protocol/rides";
import { pageArgs } from "../tools/chromium.mjs";
import { goodPassword } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { startProgram, type Program } from "./tools/program";
import { wcagFaults } from "./tools/wcagFaults";

let program: Program;
let browser: Browser;
beforeAll(async () => {
  [program, browser] = await Promise.all([startProgram(), launchBrowser()]);
});
afterEach(() => Promise.all(browser.contexts().map((context) => context.close())));
afterAll(() => Promise.all([browser.close(), program.stop()]));

async function visitor(own = browser): Promise<Page> {
  const context = await own.newContext({
    locale: "de-DE",
    baseURL: program.url,
    reducedMotion: "reduce",
    viewport: { width: 1280, height: 800 },
  });
  await context.grantPermissions(["clipboard-read", "clipboard-write"]);
  // No test here needs to see the land.
  await context.route("**/world/models/**", (route) => route.abort());
  return context.newPage();
}

async function rider(name: string, own = browser): Promise<Page> {
  const page = await visitor(own);
  const joined = await page.request.post("/konto/v1/register", {
    data: { email: `${name}@tarnwell.test`, password: goodPassword, name },
  });
  expect(joined.status()).toBe(201);
  return page;
}

const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true });

it("brings somebody without an account from an invitation to their friend's waiting room", async () => {
  const [ada, ben] = await Promise.all([rider("Ada"), visitor()]);
  const pictures = process.env.GROUP_PICTURES;
  const picture = async (page: Page, name: string) => {
    if (pictures) await page.screenshot({ path: `${pictures}/${name}.png`, fullPage: true });
  };
  await ada.goto("/app/");
  await button(ada, /^Gruppenfahrten/).click();
  await ada.getByText("Noch keine Fahrten").waitFor();
  await picture(ada, "empty");
  await button(ada, "Neue Fahrt").click();
  await picture(ada, "create");
  await ada.getByLabel("Titel").selectOption("Morgenrunde");
  const start = await ada.evaluate(() => {
    const time = new Date(Date.now() + 9 * 60_000);
    return new Date(time.getTime() - time.getTimezoneOffset() * 60_000).toISOString().slice(0, 16);
  });
  await ada.getByLabel("Start", { exact: true }).fill("2020-01-01T10:00");
  expect(await button(ada, "Anlegen").isDisabled()).toBe(true);
  await ada.getByLabel("Start", { exact: true }).fill(start);
  await button(ada, "Anlegen").click();
  // This note is only shown for a moment.
  await Promise.all([ada.getByText(/^(Link kopiert|Geteilt)$/).waitFor(), button(ada, "Einladen").click()]);
  const code = await ada.locator(".gr-code strong").innerText();
  expect(code).toMatch(/^[A-Z2-9]{6}$/);
  expect(await ada.evaluate(() => navigator.clipboard.readText())).toContain(`${program.url}/g/${code}`);

  await ben.goto(`/g/${code.toLowerCase()}`);
  await ben.getByText("Ada lädt dich ein").waitFor();
  await ben.getByText("Morgenrunde").waitFor();
  await picture(ben, "invited");
  await button(ben, "Neues Konto").click();
  for (const [label, text] of [
    ["Name", "Ben"],
    ["E-Mail", "ben@tarnwell.test"],
    ["Passwort", goodPassword],
  ])
    await ben.getByLabel(label, { exact: true }).fill(text);
  await button(ben, "Konto anlegen").click();
  await button(ben, "Beitreten").click();
  await button(ben, "Bin dabei").click();
  await ben.getByRole("listitem").filter({ hasText: "Bin dabei" }).waitFor();
  expect(await button(ben, "Losfahren").isEnabled()).toBe(true);
  expect(new URL(ben.url()).pathname).toBe("/app/");
  expect(await wcagFaults(ben)).toEqual([]);
  await picture(ben, "room");
  // A page that is loaded anew comes back to the ride, and home knows of it too.
  await ben.reload();
  // While the screen itself is still loading, "Zurück" leads home at once.
  await ben.getByText("Dabei (2)").waitFor();
  await button(ben, "Zurück").click();
  await button(ben, "Zurück").click();
  await picture(ben, "home");
  await button(ben, /^Gruppenfahrten.*Morgenrunde startet in \d min/).click();
  await button(ben, /Morgenrunde/).click();
  await ben.getByText("Dabei (2)").waitFor();

  await button(ada, "Zurück").click();
  await button(ada, /Morgenrunde/).click();
  await ada.getByText("Dabei (2)").waitFor();
  await button(ada, "Absagen").click();
  await button(ada, "Ja, absagen").click();
  await ada.getByText("Noch keine Fahrten").waitFor();
  await button(ben, "Bin bereit").click();
  await ben.getByText("Fahrt nicht gefunden oder abgesagt").waitFor();

  await button(ben, "Zurück").click();
  const friendCode = await ben
    .locator(".gr-profile")
    .getByText(/^[A-Z2-9]{6}$/)
    .innerText();
  await button(ben, "Code teilen").click();
  await expect.poll(() => ben.evaluate(() => navigator.clipboard.readText())).toContain(friendCode);
  await button(ada, "Hinzufügen").click();
  await ada.getByLabel("Freundescode").fill(friendCode);
  await button(ada, "Suchen").click();
  await button(ada, "Hinzufügen").click();
  await ada.getByRole("listitem").filter({ hasText: "Ben" }).waitFor();
  expect(await wcagFaults(ada)).toEqual([]);
  await ada.setViewportSize({ width: 390, height: 844 });
  await picture(ada, "phone");
});

it("lets an organiser cancel a ride that has begun only when nobody rides it any more", async () => {
  const ida = await rider("Ida");
  await ida.goto("/app/");
  await button(ida, /^Gruppenfahrten/).click();
  await ida.getByText("Noch keine Fahrten").waitFor();
  const key = await ida.evaluate(() =>
    Object.values(localStorage)
      .map((text: string) => /"key":"([0-9a-f]{32})"/.exec(text)?.[1])
      .find(Boolean),
  );
  const planned = await ida.request.post("/api/groups/create", {
    data: {
      key,
      name: "Ida",
      ride: { title: 1, route: "rebenhang", start: Date.now() - 30_000, laps: 1, pace: { m: "t" }, bots: 0 },
    },
  });
  const {
    ride: { code },
  } = (await planned.json()) as { ride: { code: string } };
  const ben = new WebSocket(`${program.url.replace("http", "ws")}/api/groups/live`);
  onTestFinished(() => ben.close());
  ben.on("open", () => ben.send(JSON.stringify({ t: "hi", v: 1, room: groupRoomId(code), name: "Ben", f: 1 })));
  await new Promise((next) => {
    ben.once("message", next);
  });

  const isOffered = async () => {
    await ida.goto(`/g/${code}`);
    await ida.getByText("Läuft, Einsteigen noch möglich").waitFor();
    return button(ida, "Absagen").isVisible();
  };
  expect(await isOffered()).toBe(false);
  ben.close();
  // Each look loads the program anew.
  await expect.poll(isOffered, { timeout: 60_000 }).toBe(true);
});

it("counts who means to come to an event, also from two tabs, and forgets who doesn't any more", async () => {
  const cora = await rider("Cora");
  await cora.goto("/app/");
  await button(cora, /^Ausfahrten/)
    .first()
    .click();
  const events = cora.getByRole("article");
  await events.first().getByText("0 angemeldet, 0 da").waitFor();
  // Found by its name, since the last place changes: when the first event is over, another one is added.
  const event = cora.getByRole("article", { name: (await events.last().getAttribute("aria-label"))!, exact: true });
  const otherTab = await cora.context().newPage();
  await otherTab.goto("/app/");
  await button(otherTab, /^Ausfahrten/)
    .first()
    .click();
  const inOtherTab = otherTab.getByRole("article").nth(5).getByRole("button", { name: "Anmelden" });
  await inOtherTab.waitFor();
  await event.getByRole("button", { name: "Anmelden" }).click();
  await event.getByText("1 angemeldet, 0 da").waitFor();
  await inOtherTab.click();
  await otherTab.close();

  let connect = () => {};
  const withdrawn = new Promise<void>((next) => {
    connect = next;
  });
  await cora.routeWebSocket(/groups/, async (socket) => {
    await withdrawn;
    socket.connectToServer();
  });
  await cora.reload();
  await button(cora, /^Ausfahrten/)
    .first()
    .click();
  await event.getByRole("button", { name: "Angemeldet" }).click();
  connect();
  await event.getByText("0 angemeldet, 0 da").waitFor();
  expect(await wcagFaults(cora)).toEqual([]);
});

/** Without a graphics card, a frame of three worlds at once may take seconds. */
const patienceMs = 240_000;

it("takes three programs into one ride, whose riders see and hear each other until one leaves", async () => {
  // Each program has a browser of its own. One process draws all pages of a browser, and the first rider's world would
  // keep the others from loading theirs.
  const browsers = await Promise.all(["Dora", "Emil", "Finn"].map(() => launchBrowser(pageArgs)));
  onTestFinished(() => Promise.all(browsers.map((own) => own.close())).then(() => {}));
  const pages = await Promise.all(
    ["Dora", "Emil", "Finn"].map(async (name, i) => {
      const page = await rider(name, browsers[i]);
      page.setDefaultTimeout(patienceMs);
      // Nobody looks at this ride or listens to it: without a graphics card, drawing would take most of the time.
      await page.addInitScript(() => {
        localStorage["quenmark.settings.v1"] ??= JSON.stringify({ graphics: "low", music: false, fxVolume: 0 });
        for (const draw of ["drawArrays", "drawElements", "drawArraysInstanced", "drawElementsInstanced"] as const)
          WebGL2RenderingContext.prototype[draw] = () => {};
      });
      return page;
    }),
  );
  const [dora, emil, finn] = pages;
  // Planned by a request, since the form knows whole minutes only and the start would be later.
  const planned = await dora.request.post("/api/groups/create", {
    data: {
      key: "d".repeat(32),
      name: "Dora",
      ride: { title: 0, route: "rebenhang", start: Date.now() + 12_000, laps: 1, pace: { m: "t" }, bots: 0 },
    },
  });
  const {
    ride: { code },
  } = (await planned.json()) as { ride: { code: string } };
  await Promise.all([dora, emil].map((page) => page.goto(`/g/${code}`)));
  await finn.goto("/app/");
  await button(finn, /^Gruppenfahrten/).click();
  await button(finn, "Code eingeben").click();
  await finn.getByLabel("Code der Fahrt").fill(code);
  await button(finn, "Öffnen").click();
  await Promise.all(
    pages.map(async (page) => {
      await button(page, "Beitreten").click();
      await button(page, "Ohne Rad testen").click();
      await button(page, "Ohne Rad testen").waitFor({ state: "detached" });
      await button(page, "Losfahren").click();
      // Small, but high enough to tell who is near by.
      await page.setViewportSize({ width: 320, height: 400 });
    }),
  );
  await Promise.all(pages.map((page) => page.getByText("2 online").waitFor()));
  await Promise.all(
    pages.map((page) =>
      page
        .locator(".w-hud")
        .getByText(/^\d+:(?!00)\d\d$/)
        .first()
        .waitFor(),
    ),
  );
  await expect
    .poll(() => dora.locator(".w-nearby").textContent(), { timeout: patienceMs })
    .toMatch(/^(?=.*Emil)(?=.*Finn)/);
  // What is said is only shown for a few seconds, in which a busy machine may draw nothing.
  const hears = (page: Page) =>
    page
      .getByRole("log")
      .getByText("Gutes Tempo")
      .waitFor({ timeout: 5000 })
      .then(
        () => true,
        () => false,
      );
  await expect
    .poll(
      async () => {
        await emil.keyboard.press("2");
        return Promise.all([dora, finn].map(hears));
      },
      { timeout: patienceMs },
    )
    .toEqual([true, true]);
  await emil.keyboard.press("Escape");
  await button(emil, "Beenden und speichern").click();
  await button(emil, "Fertig").click();
  await button(emil, "Losfahren").waitFor();
  await Promise.all([dora, finn].map((page) => page.getByText("1 online").waitFor()));
});

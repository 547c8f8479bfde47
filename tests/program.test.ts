import type { Browser, BrowserContext, Page } from "playwright";
import { afterAll, beforeAll, expect, it } from "vitest";
import { goodPassword, newestMail } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { startProgram, type Program } from "./tools/program";
import { wcagFaults } from "./tools/wcagFaults";

let program: Program;
let browser: Browser;
beforeAll(async () => {
  [program, browser] = await Promise.all([startProgram(), launchBrowser()]);
});
afterAll(() => Promise.all([browser.close(), program.stop()]));

const email = "ada@tarnwell.test";

/** Another browser, and the errors and warnings in its console that aren't expected. */
async function openBrowser(locale = "de-AT"): Promise<{ context: BrowserContext; page: Page; complaints: string[] }> {
  const context = await browser.newContext({ locale, baseURL: program.url, reducedMotion: "reduce" });
  const page = await context.newPage();
  const complaints: string[] = [];
  page.on("pageerror", (error) => {
    complaints.push(error.message);
  });
  page.on("console", (message) => {
    // Browsers also report answers that are no success, sound that no press has allowed yet, and connections that are
    // closed before they stand.
    const isUsual =
      /Failed to load resource|AudioContext was not allowed|closed before the connection is established/.test(
        message.text(),
      );
    if (["error", "warning"].includes(message.type()) && !isUsual) complaints.push(message.text());
  });
  return { context, page, complaints };
}

const home = (page: Page) => page.getByRole("button", { name: /Strecken und freie Fahrt/ });
const field = (page: Page, label: string) => page.getByLabel(label, { exact: true });
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).first().click();

async function signIn(page: Page, password = goodPassword): Promise<void> {
  await page.goto("/app/");
  await field(page, "E-Mail").fill(email);
  await field(page, "Passwort").fill(password);
  await press(page, "Jetzt anmelden");
}

it("takes a rider from the landing site to a confirmed account, and along to a second browser", async () => {
  const first = await openBrowser();
  const { page } = first;
  const { complaints } = first;
  await page.goto("/");
  complaints.push(...(await wcagFaults(page)));
  await page.getByRole("main").getByRole("link", { name: "Jetzt starten" }).first().click();
  complaints.push(...(await wcagFaults(page)));
  await field(page, "Name").fill("Ada");
  await field(page, "E-Mail").fill(email);
  await field(page, "Passwort").fill(goodPassword);
  await press(page, "Konto erstellen");
  await home(page).waitFor();

  const confirmation = await first.context.newPage();
  await confirmation.goto((await newestMail(program.mailFolder, email)).link.href);
  complaints.push(...(await wcagFaults(confirmation)));
  await confirmation.getByRole("button").click();
  await confirmation.getByText("Gute Fahrt!").waitFor();
  await page.reload();
  await press(page, "Einstellungen");
  await page.getByText(email).waitFor();
  expect(await page.getByText("E-Mail noch nicht bestätigt").count()).toBe(0);
  // Changes are sent together, some seconds later.
  const sent = page.waitForResponse(
    (response) =>
      response.ok() && response.request().method() === "PUT" && !!response.request().postData()?.includes("light"),
  );
  await press(page, "Hell");
  await expect.poll(() => page.getAttribute("html", "data-theme")).toBe("light");
  await sent;

  const second = await openBrowser();
  await signIn(second.page);
  await home(second.page).waitFor();
  await expect.poll(() => second.page.getAttribute("html", "data-theme")).toBe("light");
  expect([...complaints, ...second.complaints]).toEqual([]);
  await Promise.all([first.context.close(), second.context.close()]);
});

it("leads home from every screen, and from there out of the program", async () => {
  const { context, page, complaints } = await openBrowser();
  await page.goto("/");
  await signIn(page);
  await home(page).waitFor();
  // What the tab says: the browser keeps a title for each entry of its history.
  const session = await context.newCDPSession(page);
  const tab = async () => {
    const { currentIndex, entries } = await session.send("Page.getNavigationHistory");
    return { currentIndex, title: entries[currentIndex]?.title };
  };
  const tabAtHome = await tab();
  const screens = [
    "Strecken und freie Fahrt",
    "Gemeinsam fahren",
    "Training",
    "Gruppenfahrten",
    "Verlauf",
    "Minispiele",
    "Geräte",
    "Einstellungen",
  ];
  for (const name of screens) {
    await page
      .getByRole("button", { name: new RegExp(name) })
      .first()
      .click();
    await page.locator(".topbar").waitFor();
    await page.goBack();
    await home(page).waitFor();
    await expect.poll(tab).toEqual(tabAtHome);
  }
  // A page that is still scrolling leads home, too.
  await page.emulateMedia({ reducedMotion: "no-preference" });
  await press(page, "Einstellungen");
  await press(page, "Info");
  await page.waitForFunction(() => scrollY > 300);
  await page.goBack();
  await home(page).waitFor();
  expect(
    await page.evaluate(async () => {
      for (let i = 0; i < 10; i++) await new Promise(requestAnimationFrame);
      return scrollY;
    }),
  ).toBe(0);
  await press(page, "Einstellungen");
  await page.locator(".topbar").waitFor();
  await page.keyboard.press("Escape");
  await home(page).waitFor();
  await page.goBack();
  await page.getByRole("main").getByRole("link", { name: "Jetzt starten" }).first().waitFor();
  expect(complaints).toEqual([]);
  await context.close();
});

it("stays signed in while the account service is away, and signs out for good", async () => {
  const { context, page } = await openBrowser();
  await signIn(page);
  await home(page).waitFor();
  await page.route("**/konto/**", (route) => route.abort());
  await page.reload();
  await home(page).waitFor();
  await press(page, "Einstellungen");
  await page.getByText("Offline", { exact: true }).waitFor();
  await press(page, "Dunkel");
  // Listens before the service is back: the program may then store the change by itself, without the event below.
  const stored = page.waitForResponse((response) => response.request().method() === "PUT" && response.ok());
  await page.unroute("**/konto/**");
  await page.evaluate(() => dispatchEvent(new Event("online")));
  await stored;
  await page.route("**/konto/**", (route) => route.abort());
  // The cookie still holds the session, but nobody who signed out wants to be back.
  await press(page, "Abmelden");
  await press(page, "Jetzt anmelden");
  await page.unroute("**/konto/**");
  await page.reload();
  await field(page, "E-Mail").waitFor();
  // The first step back leads out, also for those who signed out on another screen than home.
  await expect.poll(() => page.evaluate(() => history.state)).toBeNull();
  await context.close();
});

it("lets a forgotten password go, with everybody who knew it", async () => {
  const [known, forgetful] = [await openBrowser(), await openBrowser()];
  await signIn(known.page);
  await home(known.page).waitFor();
  const { page } = forgetful;
  await page.goto("/app/");
  await press(page, "Passwort vergessen?");
  await field(page, "E-Mail").fill(email);
  await press(page, "Mail senden");
  const { link } = await newestMail(program.mailFolder, email, { after: 1 });
  await page.goto(link.href);
  await page
    .getByLabel(/Passwort/)
    .first()
    .fill("dreizehn Kurbeln");
  await page.getByRole("button").last().click();
  await page.locator('[data-answer="done"]').waitFor();
  await signIn(page, "dreizehn Kurbeln");
  await home(page).waitFor();
  await known.page.reload();
  await field(known.page, "E-Mail").waitFor();
  await Promise.all([known.context.close(), forgetful.context.close()]);
});

it("speaks English where the browser does, and opens an invitation's address", async () => {
  const { context, page, complaints } = await openBrowser("en-GB");
  await page.goto("/g/ABC234");
  await page.getByRole("heading", { name: "Welcome to Tarnwell" }).waitFor();
  await page.getByText("Ride not found or cancelled").waitFor();
  complaints.push(...(await wcagFaults(page)));
  expect(await page.getAttribute("html", "lang")).toBe("en");
  expect(complaints).toEqual([]);
  await context.close();
});

import type { Browser, Page } from "playwright";
import { afterAll, beforeAll, expect, it } from "vitest";
import { goodPassword } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { startProgram, type Program } from "./tools/program";
import { wcagFaults } from "./tools/wcagFaults";

let program: Program;
let browser: Browser;
beforeAll(async () => { [program, browser] = await Promise.all([startProgram(), launchBrowser()]); });
afterAll(() => Promise.all([browser.close(), program.stop()]));

async function rider(name: string): Promise<Page> {
  const context = await browser.newContext({ locale: "de-DE", baseURL: program.url, reducedMotion: "reduce", viewport: { width: 1280, height: 800 } });
  context.setDefaultTimeout(60_000);
  await context.grantPermissions(["clipboard-read", "clipboard-write"]);
  const joined = await context.request.post("/konto/v1/register", { data: { email: `${name}@tarnwell.test`, password: goodPassword, name } });
  expect(joined.status()).toBe(201);
  return context.newPage();
}

const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true });

it("brings two riders from an invitation to the same waiting room", async () => {
  const [ada, ben] = await Promise.all([rider("Ada"), rider("Ben")]);
  const pictures = process.env.GROUP_PICTURES;
  const picture = async (page: Page, name: string) => { if (pictures) await page.screenshot({ path: `${pictures}/${name}.png`, fullPage: true }); };
  await ada.goto("/app/");
  await button(ada, /^Gruppenfahrten/).click();
  await ada.getByText("Noch keine Fahrten").waitFor();
  await picture(ada, "empty");
  await button(ada, "Neue Fahrt").click();
  await picture(ada, "create");
  await ada.getByLabel("Titel").selectOption("Morgenrunde");
  const start = await ada.evaluate(() => {
    const time = new Date(Date.now() + 3 * 60_000);
    return new Date(time.getTime() - time.getTimezoneOffset() * 60_000).toISOString().slice(0, 16);
  });
  await ada.getByLabel("Start", { exact: true }).fill("2020-01-01T10:00");
  expect(await button(ada, "Anlegen").isDisabled()).toBe(true);
  await ada.getByLabel("Start", { exact: true }).fill(start);
  await button(ada, "Anlegen").click();
  await button(ada, "Einladen").click();
  await ada.getByText(/^(Link kopiert|Geteilt)$/).waitFor();
  const code = await ada.locator(".gr-code strong").innerText();
  expect(code).toMatch(/^[A-Z2-9]{6}$/);
  expect(await ada.evaluate(() => navigator.clipboard.readText())).toContain(`${program.url}/g/${code}`);

  await ben.goto(`/g/${code.toLowerCase()}`);
  await button(ben, "Beitreten").click();
  await button(ben, "Bin dabei").click();
  await ben.getByRole("listitem").filter({ hasText: "Bin dabei" }).waitFor();
  expect(await button(ben, "Losfahren").isEnabled()).toBe(true);
  expect(new URL(ben.url()).pathname).toBe("/app/");
  expect(await wcagFaults(ben)).toEqual([]);
  await picture(ben, "room");
  // A page that is loaded anew comes back to the ride, and home knows of it too.
  await ben.reload();
  await button(ben, "Zurück").click();
  await button(ben, "Zurück").click();
  await picture(ben, "home");
  await button(ben, /^Morgenrunde startet in \d min/).click();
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
  const friendCode = await ben.locator(".gr-profile").getByText(/^[A-Z2-9]{6}$/).innerText();
  await button(ada, "Hinzufügen").click();
  await ada.getByLabel("Freundescode").fill(friendCode);
  await button(ada, "Suchen").click();
  await button(ada, "Hinzufügen").click();
  await ada.getByRole("listitem").filter({ hasText: "Ben" }).waitFor();
  expect(await wcagFaults(ada)).toEqual([]);
  await ada.setViewportSize({ width: 390, height: 844 });
  await picture(ada, "phone");
});

it("counts who means to come to an event, and forgets who doesn't any more", async () => {
  const cora = await rider("Cora");
  await cora.goto("/app/");
  await button(cora, /^Ausfahrten/).first().click();
  const events = cora.getByRole("article");
  await events.first().getByText("0 angemeldet, 0 da").waitFor();
  await events.last().getByRole("button", { name: "Anmelden" }).click();
  await events.last().getByText("1 angemeldet, 0 da").waitFor();
  await cora.reload();
  await button(cora, /^Ausfahrten/).first().click();
  await events.last().getByRole("button", { name: "Angemeldet" }).click();
  await events.last().getByText("0 angemeldet, 0 da").waitFor();
  expect(await wcagFaults(cora)).toEqual([]);
});

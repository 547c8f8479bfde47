import { chromium, type Browser } from "playwright";
import { afterAll, beforeAll, expect, it } from "vitest";
import { findChromium } from "../tools/chromium.mjs";
import { startProgram, type Program } from "./tools/program";

let program: Program;
let browser: Browser;
beforeAll(async () => {
  [program, browser] = await Promise.all([startProgram(), chromium.launch({ executablePath: findChromium() })]);
});
afterAll(() => Promise.all([browser.close(), program.stop()]));

/** A rider's browser, and all that its console complains about. */
async function openBrowser(locale: string) {
  const page = await browser.newPage({ locale, baseURL: program.url });
  const complaints: string[] = [];
  page.on("console", (message) => { if (["error", "warning"].includes(message.type())) complaints.push(message.text()); });
  page.on("pageerror", (error) => { complaints.push(error.message); });
  return { page, complaints };
}

it("leads from the landing site into the program, in the browser's language", async () => {
  const { page, complaints } = await openBrowser("de-AT");
  await page.goto("/");
  await page.getByRole("link", { name: "Jetzt starten" }).click();
  await page.getByText("Der lokale Dienst antwortet.").waitFor();
  expect(new URL(page.url()).pathname).toBe("/app/");
  expect(await page.getByRole("heading").textContent()).toBe("Tarnwell");
  expect(complaints).toEqual([]);
});

it("comes up from an invitation's address too, and notices when the service is gone", async () => {
  const { page, complaints } = await openBrowser("en-GB");
  await page.goto("/g/ABC234");
  await page.getByText("The local service answers.").waitFor();
  expect(await page.getAttribute("html", "lang")).toBe("en");
  expect(complaints).toEqual([]);
  await program.stop();
  await page.getByText("The local service does not answer.").waitFor();
});

import type { Browser } from "playwright";
import { afterAll, beforeAll, expect, it } from "vitest";
import { accountCalls, newestMail, newRider } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { startProgram, type Program } from "./tools/program";

let program: Program;
let browser: Browser;
beforeAll(async () => {
  [program, browser] = await Promise.all([startProgram(), launchBrowser()]);
});
afterAll(() => Promise.all([browser.close(), program.stop()]));

it("lets a rider confirm the address and choose a new password from the pages that mails lead to", async () => {
  const call = accountCalls(program.url);
  const email = "ada@tarnwell.test";
  const { accessToken: token } = await newRider(call, email);
  const page = await browser.newPage();
  const complaints: string[] = [];
  page.on("console", (message) => {
    if (["error", "warning"].includes(message.type())) complaints.push(message.text());
  });
  page.on("pageerror", (error) => {
    complaints.push(error.message);
  });
  const isConfirmed = async () =>
    ((await call("GET", "/me", { token })).data as { emailVerified: boolean }).emailVerified;

  await page.goto((await newestMail(program.mailFolder, email)).link.href);
  const confirm = page.getByRole("button", { name: "Bestätigen" });
  await confirm.waitFor();
  expect(await isConfirmed()).toBe(false);
  await page.route(
    "**/verify/confirm",
    (route) => route.fulfill({ body: "A network's sign-in page", contentType: "text/html" }),
    { times: 1 },
  );
  await confirm.click();
  await page.getByText("Das hat nicht geklappt.").waitFor();
  await confirm.click();
  await page.getByText("Deine E-Mail ist bestätigt.").waitFor();
  expect(await isConfirmed()).toBe(true);

  await call("POST", "/password/forgot", { body: { email } });
  // A newer link often comes into the tab that has just refused an old one.
  await page.goto(`${program.url}/passwort#old`);
  await page.goto((await newestMail(program.mailFolder, email, { after: 1 })).link.href);
  const [field, save] = [page.getByLabel("Neues Passwort"), page.getByRole("button", { name: "Passwort speichern" })];
  await field.fill("zu kurz");
  await save.click();
  await page.getByText("Das Passwort braucht").waitFor();
  expect(complaints).toEqual([]);
  await field.fill("Kettenblatt & Ritzel");
  await save.click();
  await page.getByText("Dein Passwort ist geändert.").waitFor();
  expect((await call("POST", "/login", { body: { email, password: "Kettenblatt & Ritzel" } })).status).toBe(200);
  expect(complaints).toEqual([]);
});

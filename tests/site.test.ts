import { afterAll, beforeAll, expect, it } from "vitest";
import { goodPassword } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { startProgram, type Program } from "./tools/program";

let program: Program;
beforeAll(async () => {
  program = await startProgram();
});
afterAll(() => program.stop());

it("sends all scripts that the program starts with in 165 kB", async () => {
  const page = await (await fetch(`${program.url}/app/`)).text();
  const scripts = [...page.matchAll(/(?:src|href)="([^"]+\.js)"/g)].map(([, address]) => address);
  const sizes = await Promise.all(
    scripts.map(async (address) => {
      const reply = await fetch(program.url + address, { headers: { "Accept-Encoding": "br" } });
      const size = Number(reply.headers.get("content-length"));
      expect((await reply.text()).length).toBeGreaterThan(size);
      return size;
    }),
  );
  expect(sizes).not.toEqual([]);
  expect(sizes.reduce((sum, size) => sum + size, 0)).toBeLessThanOrEqual(165_000);
});

it("hands out the licences of packages and typeface", async () => {
  const licences = await (await fetch(`${program.url}/app/licences.txt`)).text();
  for (const name of ["react-dom", "three", "meshoptimizer", "Archivo"])
    expect(licences).toMatch(new RegExp(`^## ${name} .+\\n\\n.*(License|Copyright)`, "m"));
});

it("shows home on a phone with 140 kB of pictures", async () => {
  const browser = await launchBrowser();
  const context = await browser.newContext({
    baseURL: program.url,
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 3,
    reducedMotion: "reduce",
  });
  await context.request.post("/konto/v1/register", {
    data: { email: "ada@tarnwell.test", password: goodPassword, name: "Ada" },
  });
  const page = await context.newPage();
  await page.goto("/app/");
  await page.locator(".home-tile").last().scrollIntoViewIfNeeded();
  // The sign that the program starts with has pictures of its own.
  await page.waitForFunction(
    () => [...document.images].every(({ naturalWidth }) => naturalWidth > 0) && !document.querySelector(".tni"),
  );
  const sizes = await page.evaluate(() =>
    [...document.images].map(
      ({ currentSrc }) => (performance.getEntriesByName(currentSrc)[0] as PerformanceResourceTiming).encodedBodySize,
    ),
  );
  expect(sizes.length).toBeGreaterThan(8);
  expect(sizes.reduce((sum, size) => sum + size, 0)).toBeLessThanOrEqual(140_000);
  await browser.close();
});

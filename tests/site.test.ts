import { afterAll, beforeAll, expect, it } from "vitest";
import { startProgram, type Program } from "./tools/program";

let program: Program;
beforeAll(async () => { program = await startProgram(); });
afterAll(() => program.stop());

it("sends all scripts that the program starts with in 165 kB", async () => {
  const page = await (await fetch(`${program.url}/app/`)).text();
  const scripts = [...page.matchAll(/(?:src|href)="([^"]+\.js)"/g)].map(([, address]) => address);
  const sizes = await Promise.all(scripts.map(async (address) => {
    const reply = await fetch(program.url + address, { headers: { "Accept-Encoding": "br" } });
    const size = Number(reply.headers.get("content-length"));
    expect((await reply.text()).length).toBeGreaterThan(size);
    return size;
  }));
  expect(sizes).not.toEqual([]);
  expect(sizes.reduce((sum, size) => sum + size, 0)).toBeLessThanOrEqual(165_000);
});

it("hands out the licences of packages and typeface", async () => {
  const licences = await (await fetch(`${program.url}/app/licences.txt`)).text();
  for (const name of ["react-dom", "three", "meshoptimizer", "Archivo"]) expect(licences).toMatch(new RegExp(`^## ${name} .+\\n\\n.*(License|Copyright)`, "m"));
});

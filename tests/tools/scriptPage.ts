import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { Page } from "playwright";
import { build, type Rolldown } from "vite";

const root = join(import.meta.dirname, "../..");
const address = "http://ride.test";

const built = new Map<string, Promise<string>>();

async function buildScript(name: string): Promise<string> {
  const [
    {
      output: [{ code }],
    },
  ] = (await build({
    root,
    configFile: false,
    logLevel: "error",
    publicDir: false,
    build: {
      write: false,
      minify: false,
      chunkSizeWarningLimit: Infinity,
      lib: { entry: `tests/tools/${name}.ts`, formats: ["iife"], name },
    },
  })) as Rolldown.RolldownOutput[];
  return code;
}

/**
 * Opens a page in which the exports of a script of this folder are found under the script's name. The page can load the
 * project's files, such as models of the worlds.
 */
export async function openScript(page: Page, name: string): Promise<void> {
  const script = built.get(name) ?? buildScript(name);
  built.set(name, script);
  await page.route(`${address}/**`, async (route) => {
    const { pathname } = new URL(route.request().url());
    if (pathname === "/")
      return route.fulfill({
        contentType: "text/html",
        body: '<!doctype html><main style="position: fixed; inset: 0"></main>',
      });
    const body = await readFile(join(root, pathname)).catch(() => undefined);
    return route.fulfill(body ? { body } : { status: 404 });
  });
  await page.goto(address);
  await page.addScriptTag({ content: await script });
}

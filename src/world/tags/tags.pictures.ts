import type { Page } from "playwright";
import { desktop, type Picture } from "../../../tests/tools/pictures";
import type { AppSettings } from "../../core/settings";

interface Wish { view?: string; settings?: Partial<AppSettings>; sizes?: Picture["sizes"] }

/** A ride among eight others, two of whom wear jerseys. */
const names = (name: string, query: string, { settings, sizes = [desktop] }: Wish = {}): Picture => ({
  name: `names-${name}`, address: `/app/src/ride/preview/?world&bots=8&ghost=8&${query}`, sizes, languages: ["de"],
  prepare: (page: Page) => page.addInitScript((text) => { localStorage.setItem("quenmark.settings.v1", text); }, JSON.stringify({ graphics: "medium", worldWeather: "sun", ...settings })),
  show: (page) => page.locator("body[data-ready]").waitFor({ state: "attached", timeout: 300_000 }),
});

export default [
  names("noon", "route=spiegelsee&seconds=60", { settings: { worldTime: "noon" } }),
  names("night", "route=spiegelsee&seconds=60", { settings: { worldTime: "night" } }),
  names("snow", "route=raureif&seconds=60", { settings: { worldTime: "noon" } }),
] satisfies Picture[];

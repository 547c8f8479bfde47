import type { Page } from "playwright";
import { desktop, type Picture } from "../../../tests/tools/pictures";
import type { FastRide } from "../../../tests/tools/fastRide";
import type { AppSettings } from "../../core/settings";
import type { WorldView } from "../view/worldView";

declare const ride: Pick<FastRide, "pass"> & { view: WorldView };

/** A ride behind eight others and the ghost, on which two have won a jersey. */
const names = (name: string, route: string, settings: Partial<AppSettings>, sizes = [desktop]): Picture => ({
  name: `names-${name}`,
  address: `/app/src/ride/preview/?world&bots=8&ghost=8&power=150&seconds=45&route=${route}`,
  sizes,
  languages: ["de"],
  prepare: (page: Page) =>
    page.addInitScript(
      (text) => {
        localStorage.setItem("quenmark.settings.v1", text);
      },
      JSON.stringify({ graphics: "medium", worldWeather: "sun", worldTime: "noon", ...settings }),
    ),
  async show(page) {
    await page.locator("body[data-ready]").waitFor({ state: "attached", timeout: 300_000 });
    await page.evaluate(() => {
      const { view } = ride;
      view.setNameMarks(
        new Map([
          ["bot6", ["sprint"]],
          ["bot7", ["kom"]],
        ]),
      );
      // Keeps the marks: the ride itself knows of no winner yet.
      view.setNameMarks = () => {};
      ride.pass(0.1);
    });
  },
});

export default [
  names("noon", "spiegelsee", {}, [desktop, { width: 2560, height: 1440 }]),
  names("night", "spiegelsee", { worldTime: "night" }),
  names("snow", "raureif", {}),
] satisfies Picture[];

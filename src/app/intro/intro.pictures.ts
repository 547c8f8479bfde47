import type { Picture } from "../../../tests/tools/pictures";

/**
 * The intro, stopped at three moments (in ms): the halves of the logo come in, then the wordmark, then the light that
 * sweeps over the finished logo.
 */
export default [300, 1150, 1700].map((atMs): Picture => ({
  name: `intro-${atMs}`,
  address: "/app/src/app/preview/?intro",
  languages: ["de"],
  async prepare(page) {
    await page.emulateMedia({ reducedMotion: "no-preference" });
    await page.clock.install();
    await page.clock.pauseAt(Date.now() + 1000);
  },
  async show(page) {
    await page.locator(".tni").waitFor();
    await page.clock.runFor(100);
    await page.evaluate((currentTime) => {
      for (const one of document.getAnimations()) Object.assign(one, { currentTime }).pause();
    }, atMs);
  },
}));

import type { Picture } from "../../../tests/tools/pictures";

/** Held at these moments: the halves come in, the wordmark, the light over the finished sign. */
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

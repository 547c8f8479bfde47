import type { Picture } from "../../../../../tests/tools/pictures";

export default ["close", "clips", "spectators"].map((sheet): Picture => ({
  name: `riders-people-${sheet}`,
  address: `/app/src/world/riders/crowd/preview/index.html?sheet=${sheet}`,
  sizes: [{ width: 1400, height: 300 }],
  languages: ["en"],
  async show(page) {
    await page.waitForFunction(() => document.title === "ready", undefined, { timeout: 300_000 });
    await page.setViewportSize({
      width: 1400,
      height: await page.evaluate(() => document.documentElement.scrollHeight),
    });
  },
}));
